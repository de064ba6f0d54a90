/**
 * Material that is still to be taken out for projects.
 * `/?open=sysn/view/sales/pages/EngineeringProjects/Project/Mobile/GetMaterialSelect.ashx` shows it by the tasks that need it.
 */
import type { Company } from '../company/company.ts';
import type { Product } from '../company/products.ts';
import { places } from '../framework/answers.ts';
import { type Column, listPage } from '../framework/list.ts';
import type { Page, Pages } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';

/** A task, or the material that one needs. */
export interface Need {
  id: number;
  parent: number;
  title: string;
  product?: Product;
  amount: number;
  /** A task is found by its material, too, and the material by its task. */
  words: string[];
}

const tasks = ['基础施工', '设备安装', '电气接线'];
const perTask = 3;

export const needs = ({ products }: Company): Need[] =>
  tasks.flatMap((title, place) => {
    const id = (place + 1) * 100;
    const material = products.slice(place * perTask, (place + 1) * perTask);
    return [
      { id, parent: 0, title, amount: 0, words: [title, ...material.map((product) => product.title)] },
      ...material.map((product, at) => ({
        id: id + at + 1,
        parent: id,
        title: product.title,
        product,
        amount: 20 + at * 15,
        words: [product.title, title],
      })),
    ];
  });

const columns: Column<Need>[] = [
  { dbname: 'title', caption: '主题', value: ({ title }) => title },
  { dbname: 'cptitle', caption: '产品名称', value: ({ product }) => product?.code ?? '' },
  {
    dbname: 'photo',
    caption: '产品图片',
    value: ({ product }) => (product ? `pictures/${product.shape}.svg` : ''),
  },
  { dbname: 'type1', caption: '产品型号', value: ({ product }) => product?.model ?? '' },
  { dbname: 'num1', caption: '待领数量', value: ({ amount }) => amount },
  {
    dbname: 'StoreNum',
    caption: '库存数量',
    value: ({ product }, { company }) => (product ? company.stock.of(product) : ''),
    places: places.number,
  },
  { dbname: 'id', value: ({ id }) => id },
  { dbname: 'ParentId', value: ({ parent }) => parent },
];

const list = (isByTask: boolean) =>
  listPage<Need>({
    title: '选择领用材料',
    rows: ({ company }) => needs(company).filter(({ product }) => isByTask || product),
    search: ({ words }) => words,
    columns,
    tabs: () => [
      { title: '按任务领用', url: 'GetMaterialSelect.ashx' },
      { title: '项目材料', url: 'GetMaterialSelect.ashx?kind=material' },
    ],
  });

const byTask = list(true);
const byItself = list(false);
const material: Page = (request) => (request.query.has('kind') ? byItself : byTask)(request);

export const address = 'sysn/view/sales/pages/EngineeringProjects/Project/Mobile/GetMaterialSelect.ashx';

export const pages: Pages = { [address]: material };
export const entries: Entry[] = [{ title: '选择领用材料', ico: 'product', url: address }];

export const english = {
  选择领用材料: 'Choose material',
  待领数量: 'To be taken out',
  按任务领用: 'By task',
  项目材料: 'Material',
};
