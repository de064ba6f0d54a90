/** Where a customer wants goods. */
export interface Address {
  id: number;
  receiver: string;
  mobile: string;
  phone: string;
  zip: string;
  address: string;
  /** Goods go there unless someone says otherwise. */
  isUsual: boolean;
}

const addresses: Omit<Address, 'id'>[] = [
  {
    receiver: '陈建国',
    mobile: '13900002011',
    phone: '0574-86120011',
    zip: '315020',
    address: '宁波市江北区江北工业园3号路18号，原料仓库',
    isUsual: true,
  },
  {
    receiver: '林晓燕',
    mobile: '13900002012',
    phone: '',
    zip: '',
    address: '宁波市临港新城7号路102号，二号门',
    isUsual: false,
  },
  {
    receiver: '周文博',
    mobile: '',
    phone: '0571-88230045',
    zip: '310012',
    address: '杭州市西湖区天目山路226号3幢1201室',
    isUsual: false,
  },
];

export const createAddresses = (nextId: () => number): Address[] =>
  addresses.map((one) => ({ id: nextId(), ...one }));
