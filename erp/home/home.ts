import type { Company } from '../company/company.ts';
import type { OrderState } from '../company/orders.ts';
import { answer } from '../framework/answers.ts';
import type { Pages } from '../framework/page.ts';
import { managed } from '../purchase/management.ts';
import { warnings } from '../stock/warnings.ts';

interface Entry {
  title: string;
  /** A picture of the client, by its name. */
  ico: string;
  /** A server page below the application's root, or a command of the page after "script:". */
  url: string;
  icotype?: 'comico' | 'longico';
  number?: number;
  unit?: string;
}

const tile = (title: string, ico: string, url: string, number = 0): Entry => ({
  title,
  ico,
  url,
  number,
  icotype: 'comico',
});

function home(company: Company) {
  const list = 'sysn/view/store/caigou/CaiGouList.ashx';
  /** The orders in some states, with their number. */
  const orders = (title: string, ico: string, ...states: OrderState[]) =>
    tile(
      title,
      ico,
      `${list}?state=${encodeURIComponent(states.join())}`,
      company.orders.filter(({ state }) => states.includes(state)).length,
    );
  const addOrder = 'sysn/view/store/caigou/caigoubill.ashx';
  const addCustomer = 'sysn/view/sales/customer/CustomerAdd.ashx';

  return {
    title: company.title,
    caption: company.title,
    tools: [],
    header: {
      uitype: 'icos',
      // A scanned business card fills the first entry for a company, and the second for a person.
      icos: [
        tile('单位客户', 'customer-add', addCustomer),
        tile('个人客户', 'person-add', `${addCustomer}?kind=person`),
        tile('名片扫描', 'card-scan', 'script:App_Sys'),
        orders('待审批', 'approval', '待审批'),
      ],
    },
    areas: [
      {
        uitype: 'icos',
        icos: [
          { ...tile('采购单', 'purchase-order', list), icotype: 'longico' },
          { ...tile('采购添加', 'purchase-add', addOrder), icotype: 'longico' },
        ],
      },
      {
        uitype: 'icos',
        icos: [
          orders('采购草稿', 'draft', '草稿'),
          orders('审批退回', 'returned', '审批退回'),
          orders('待收货', 'receiving', '审批通过', '部分入库'),
          tile('供应商', 'supplier', 'sysn/view/store/supplier/supplierlist.ashx'),
          tile('客户', 'customer', 'sysn/view/sales/customer/CustomerList.ashx'),
          tile('产品', 'product', 'sysa/mobilephone/salesManage/product/billlist.asp'),
        ],
      },
      {
        uitype: 'list',
        rowitem: [
          {
            title: '采购收货',
            ico: 'receiving',
            url: 'SYSN/uview/buy/shouhuo/MobileGoodsAdd.ashx',
          },
          {
            title: '收货管理',
            ico: 'receiving',
            url: 'SYSN/uview/buy/shouhuo/MobileGoodsList.ashx',
            number: company.receipts.length,
            unit: '单',
          },
          {
            title: '来料质检',
            ico: 'receiving',
            url: 'SYSN/view/store/caigouQC/caigouQCMobileSingleSummaryAdd.ashx',
          },
          {
            title: '批量质检',
            ico: 'receiving',
            url: 'SYSN/view/store/caigouQC/caigouQCMobileBatchAdd.ashx',
          },
          {
            title: '质检任务',
            ico: 'receiving',
            url: 'SYSN/view/store/caigouQC/CaigouQCMobileTaskList.ashx',
          },
          {
            title: '来料质检单',
            ico: 'receiving',
            url: 'SYSN/view/store/caigouQC/CaigouQCMobileList.ashx',
            number: company.inspections.length,
            unit: '单',
          },
          ...[
            ['工序质检任务', 'Procedure/MobileQCTaskList'],
            ['工序质检单', 'Procedure/MobileQCList'],
            ['派工质检任务', 'WorkOrder/MobileOneSelfQualityTestingTaskList'],
            ['派工质检单', 'WorkOrder/MobileQualityWorkOrderList'],
          ].map(([title, page]) => ({
            title,
            ico: 'receiving',
            url: `sysn/view/produceV2/QualityControl/${page}.ashx`,
          })),
          {
            title: '预购申请',
            ico: 'purchase',
            url: 'sysn/view/store/yugou/Yugoulist.ashx',
            number: company.requests.length,
            unit: '单',
          },
          {
            title: '采购管理',
            ico: 'purchase',
            url: 'sysa/mobilephone/storemanage/caigou/list.asp?stype=0',
            number: company.orders.filter(({ state }) => managed[0]!.includes(state)).length,
            unit: '单',
          },
          {
            title: '合同',
            ico: 'contract',
            url: 'sysa/mobilephone/salesManage/contract/billlist.asp',
            number: company.sales.contracts.length,
            unit: '份',
          },
          {
            title: '客户池',
            ico: 'customer',
            url: 'sysa/mobilephone/salesManage/custom/list.asp?stype=pool',
            number: company.sales.pool.size,
            unit: '家',
          },
          {
            title: '库存调拨',
            ico: 'receiving',
            url: 'sysn/view/stock/Pages/KuMoveManage/KuMoveList.ashx',
            number: company.moves.length,
            unit: '单',
          },
          {
            title: '库存预警',
            ico: 'receiving',
            url: 'sysn/view/store/stock/StockWarningList.ashx',
            number: warnings(company, 'lower').length,
            unit: '种',
          },
          {
            title: '入库申请',
            ico: 'receiving',
            url: 'sysn/view/stock/pages/kuin/MobileKuinApply.ashx',
          },
          { title: '直接入库', ico: 'receiving', url: 'sysn/view/store/kuin/DirectKuin.ashx' },
          {
            title: '待入库',
            ico: 'receiving',
            url: 'sysn/view/store/kuin/MobileKuinList.ashx',
            number: company.applications.length,
            unit: '单',
          },
          {
            title: '入库确认',
            ico: 'receiving',
            url: 'sysa/mobilephone/storeManage/kuin/list.asp',
            number: company.arrivals.length,
            unit: '单',
          },
          { title: '出库申请', ico: 'shipping', url: 'sysn/view/stock/Pages/Kuout/MobileKuout.ashx' },
          { title: '直接出库', ico: 'shipping', url: 'sysn/view/store/kuout/DirectKuout.ashx' },
          {
            title: '待出库',
            ico: 'shipping',
            url: 'sysa/mobilephone/storeManage/kuout/list.asp',
            number: company.dispatches.length,
            unit: '单',
          },
          {
            title: '入库打包',
            ico: 'receiving',
            url: 'sysn/uview/stock/Pages/InPackManage/PackWork_Mobile.ashx',
          },
          {
            title: '出库打包',
            ico: 'shipping',
            url: 'sysn/uview/stock/Pages/OutPackManage/PackWork_Mobile.ashx',
          },
          ...['入库包装', '出库包装'].map((title, isOut) => ({
            title,
            ico: isOut ? 'shipping' : 'receiving',
            url: `sysn/uview/stock/Pages/${isOut ? 'Out' : 'In'}PackManage/PackList.ashx`,
            number: company.packages.filter((one) => Number(one.isOut) === isOut).length,
            unit: '件',
          })),
          { title: '盘点', ico: 'warehouse', url: 'sysn/view/store/kupd/StocktakingAdd.ashx' },
          {
            title: '盘点单',
            ico: 'warehouse',
            url: 'sysn/view/store/kupd/StocktakingList.ashx',
            number: company.counts.filter(({ state }) => state !== '盘点结束').length,
            unit: '单',
          },
          {
            title: '库存查看',
            ico: 'warehouse',
            url: 'sysa/mobilephone/storeManage/store/list.asp',
            number: company.products.filter((product) => company.stock.of(product) > 0).length,
            unit: '种',
          },
          {
            title: '仓库',
            ico: 'warehouse',
            url: 'sysn/view/store/warehouse/WarehouseList.ashx',
            number: company.warehouses.length,
            unit: '处',
          },
          {
            title: '最新跟进',
            ico: 'customer',
            url: 'sysa/mobilephone/systemmanage/replylist.asp',
            number: company.negotiations.length,
            unit: '条',
          },
          {
            title: '工程项目',
            ico: 'project',
            url: 'sysn/view/sales/pages/engineeringproject/project/ProjectList.ashx',
            number: company.projects.length,
            unit: '个',
          },
          {
            title: '通讯录',
            ico: 'staff',
            url: 'sysn/view/office/staff/StaffList.ashx',
            number: company.staff.length,
            unit: '人',
          },
        ],
      },
    ],
    footer: {
      icos: [
        tile('首页', 'home', 'script:Home'),
        tile('采购', 'purchase', list),
        tile('客户', 'customer', 'sysn/view/sales/customer/CustomerList.ashx'),
        tile('产品', 'product', 'sysa/mobilephone/salesManage/product/billlist.asp'),
      ],
    },
  };
}

export const pages: Pages = {
  'sysn/view/mobilephone/home.ashx': (request) =>
    answer(request, { model: 'chome', action: 'init', chome: home(request.company) }),
};

export const english = {
  处: 'sites',
  单位客户: 'New company',
  个人客户: 'New person',
  名片扫描: 'Scan card',
  采购草稿: 'Drafts',
  采购: 'Purchase',
  份: 'contracts',
  家: 'companies',
  批量质检: 'Inspect a delivery',
};
