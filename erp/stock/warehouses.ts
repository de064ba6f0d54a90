import type { Company } from '../company/company.ts';
import type { StorageLocation } from '../company/locations.ts';
import { categories } from '../company/products.ts';
import type { Warehouse } from '../company/warehouses.ts';
import { answer } from '../framework/answers.ts';
import { listPage } from '../framework/list.ts';
import type { Page, Pages } from '../framework/page.ts';
import { leaf, treePage } from '../framework/tree.ts';
import type { Entry } from '../home/home.ts';

const warehouseList = listPage<Warehouse>({
  title: '仓库',
  rows: ({ company }) => company.warehouses,
  search: ({ title, group, keeper }) => [title, group, keeper],
  columns: [
    { dbname: 'title', caption: '主题', value: ({ title }) => title },
    { dbname: 'type', caption: '仓库分类', value: ({ group }) => group },
    { dbname: 'keeper', caption: '库管人员', value: ({ keeper }) => keeper },
    { dbname: 'ord', value: ({ id }) => id },
  ],
});

const categoryTree: Page = (request) =>
  answer(request, {
    source: {
      type: 'trees',
      trees: { nodes: categories.map((text, place) => ({ text, value: String(place + 1), nodes: [] })) },
    },
  });

/** A place for goods, by its name or by the code on its label. */
const locationList = listPage<StorageLocation>({
  title: '库位选择',
  rows: ({ company }) => company.locations,
  search: ({ title, code }) => [title, code],
  columns: [
    { dbname: 'name', caption: '库位名称', value: ({ title }) => title },
    { dbname: 'state', caption: '状态', value: ({ room }) => room },
    {
      dbname: 'chosen',
      caption: '是否选中',
      value: ({ id }, { query }) => Number(query.get('chosen') === String(id)),
    },
    { dbname: 'id', value: ({ id }) => id },
  ],
});

/** Branches get negative values, so that none is taken for a warehouse. */
const warehouseTree = ({ warehouses }: Company) =>
  [...new Set(warehouses.map(({ group }) => group))].map((group, index) => ({
    text: group,
    value: -1 - index,
    nodes: warehouses.filter((one) => one.group === group).map(({ id, title }) => leaf(id, title)),
  }));

export const pages: Pages = {
  'sysa/mobilephone/systemManage/product_sort_list.asp': categoryTree,
  'sysn/view/stock/Pages/WareHouse/MobileWareHousePositionChoose.ashx': locationList,
  'sysn/view/store/warehouse/WarehouseList.ashx': warehouseList,
  'sysn/view/store/warehouse/WarehouseTree.ashx': treePage('仓库选择', warehouseTree),
  'sysn/view/store/warehouse/WarehouseChoice.ashx': treePage('仓库选择', warehouseTree, true),
};

export const entries: Entry[] = [
  {
    title: '仓库',
    ico: 'warehouse',
    url: 'sysn/view/store/warehouse/WarehouseList.ashx',
    count: ({ warehouses }) => warehouses.length,
    unit: '处',
  },
];

export const english = {
  仓库分类: 'Kind of warehouse',
  库位名称: 'Location',
  是否选中: 'Chosen',
};
