import type { Company } from './company/company.ts';
import { priceFor } from './company/prices.ts';
import { categories, type Product } from './company/products.ts';
import type { Warehouse } from './company/warehouses.ts';
import { places } from './framework/answers.ts';
import { choices } from './framework/fields.ts';
import { listPage } from './framework/list.ts';
import type { Pages } from './framework/page.ts';
import { leaf, treePage } from './framework/tree.ts';

const productList = listPage<Product>({
  title: '产品列表',
  rows: ({ company }) => company.products,
  search: ({ title, code, model, barcode, category }) => [title, code, model, barcode, category],
  columns: [
    { dbname: 'title', caption: '主题', value: ({ title }) => title },
    {
      dbname: 'productPhoto',
      caption: '产品图片',
      value: ({ shape }, request) => request.address(`pictures/${shape}.svg`),
    },
    { dbname: 'order1', caption: '产品编号', value: ({ code }) => code },
    { dbname: 'type1', caption: '产品型号', value: ({ model }) => model },
    {
      dbname: 'price1',
      caption: '含税单价',
      value: (product) => priceFor(product, 1).price,
      places: places.money,
      front: 'sign',
    },
    { dbname: 'stock', caption: '库存数量', value: ({ stock }) => stock, places: places.number },
    { dbname: 'unitname', caption: '单位', value: ({ unit }) => unit },
    { dbname: 'sign', value: () => '￥' },
    { dbname: 'ord', value: ({ id }) => id },
  ],
  sort: ['order1', 'price1', 'stock'],
  filters: [
    {
      dbname: 'category',
      title: '产品分类',
      value: ({ category }) => categories.indexOf(category) + 1,
      options: choices(categories),
    },
  ],
});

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

/** Branches get negative values, so that none is taken for a warehouse. */
const warehouseTree = ({ warehouses }: Company) =>
  [...new Set(warehouses.map(({ group }) => group))].map((group, index) => ({
    text: group,
    value: -1 - index,
    nodes: warehouses.filter((one) => one.group === group).map(({ id, title }) => leaf(id, title)),
  }));

export const pages: Pages = {
  'sysn/view/store/product/ProductList.ashx': productList,
  'sysn/view/store/warehouse/WarehouseList.ashx': warehouseList,
  'sysn/view/store/warehouse/WarehouseTree.ashx': treePage('仓库选择', warehouseTree),
};
