import ChoiceSheet from '../components/ChoiceSheet.vue';
import { printers } from '../phone-book.ts';
import { ask, tell } from '../screens.ts';
import { plugIn } from './service.ts';

export const bluetoothPrint = plugIn('BluetoothPrint', {
  setBluetooth: () =>
    ask(ChoiceSheet, {
      title: '选择蓝牙打印机',
      options: printers.map((printer) => ({ title: printer, value: printer })),
    }),
  print: () => tell('手机现在会用蓝牙打印机打印'),
});
