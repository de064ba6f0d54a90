export interface Warehouse {
  id: number;
  title: string;
  /** The kind of goods that the warehouse is for. */
  group: string;
  keeper: string;
}

const groups: [group: string, warehouses: string[]][] = [
  ['原料仓', ['五金原料仓', '电气原料仓', '管阀原料仓']],
  ['成品仓', ['一号成品仓', '二号成品仓']],
  ['辅料仓', ['工具仓', '包材仓']],
];

export function createWarehouses(keepers: { name: string }[]): Warehouse[] {
  return groups
    .flatMap(([group, titles]) => titles.map((title) => ({ group, title })))
    .map((warehouse, index) => ({
      ...warehouse,
      id: index + 1,
      keeper: keepers[index % keepers.length]!.name,
    }));
}
