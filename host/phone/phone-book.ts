/** What the phone of an example employee holds: contacts, places, printers, a business card, calls and messages. */

export const contacts = [
  { userName: '陈建国', phoneNumber: '13800138001' },
  { userName: '林晓燕', phoneNumber: '13900139002' },
  { userName: '王志强', phoneNumber: '13700137003' },
];

export const places = [
  { address: '江苏省苏州市工业园区星湖街328号', lat: 31.2645, lng: 120.7316 },
  { address: '上海市嘉定区安亭镇墨玉南路888号', lat: 31.2886, lng: 121.1612 },
  { address: '浙江省宁波市北仑区明州西路211号', lat: 29.8865, lng: 121.8012 },
];

export const printers = ['便携标签打印机 HM-A300', '仓库条码打印机 GP-3120'];

export const businessCard = {
  name: ['周文斌'],
  organization: ['苏州恒达精密机械有限公司'],
  title: ['采购经理'],
  telephone: ['0512-62881234'],
  cellphone: ['13812345678'],
  fax: ['0512-62881235'],
  email: ['zhouwb@hengda.example'],
  address: ['江苏省苏州市', '工业园区星湖街328号'],
  postcode: ['215000'],
  url: ['www.hengda.example'],
  other: ['精密零件', '机械加工'],
};

const minutesAgo = (minutes: number) => Date.now() - minutes * 60_000;

export const calls = (number: string) => [
  { id: '1003', date: minutesAgo(50), type: '打入', number, duration: 126 },
  { id: '1002', date: minutesAgo(1500), type: '打出', number, duration: 48 },
  { id: '1001', date: minutesAgo(4400), type: '未接', number, duration: 0 },
];

export const messages = (number: string) => [
  {
    id: '2002',
    date: `${minutesAgo(35)}`,
    type: '1',
    number,
    protocol: '0',
    body: '合同已收到，周五前付款。',
  },
  {
    id: '2001',
    date: `${minutesAgo(90)}`,
    type: '2',
    number,
    protocol: '0',
    body: '您好，合同已寄出，请查收。',
  },
];
