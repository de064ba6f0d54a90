/*
 * Sets up a form that scans machines; the machine's page then replaces it.
 */
import { editorScript } from '@/editor/editor-script';
import { machineScan, scanButton } from '@/equipment/equipment-scan';

editorScript({
  hooks: {
    andenginsert() {},
    ...scanButton,
    ...machineScan('appEquipment/equipmentCodeScan', { givesWay: true }),
  },
});
