/** Which page shows a document that is no bill: a list, a chart, a tree to choose from, or a home page. */
import { t } from './language';
import type { PageDocument } from './page-document';
import { always, findRoute, id, type Rows, url } from './routes';

interface Facts {
  model: string;
  action: string;
  title: string;
  caption: string;
  /** The list's identifier in lower case. */
  id: string;
  url: string;
  isMulti: boolean;
  source: { type?: string; uitype?: string };
  /** The field that the choice is for. */
  fieldName: string;
}

type Test = (facts: Facts) => boolean;

const model =
  (name: string): Test =>
  (facts) =>
    facts.model === name;

const action =
  (name: string): Test =>
  (facts) =>
    facts.action === name;

const title =
  (...words: string[]): Test =>
  (facts) =>
    words.some((word) => facts.title === t(word));

const trees: Rows<Facts> = [
  [({ source }) => source.uitype === 'radio', 'view/subpage/checkPage', 'list'],
  [
    ({ fieldName }) => ['AreaId', 'area', 'Area', 'fd_area'].includes(fieldName),
    'view/subpage/checkPage',
    'list',
  ],
  [always, 'view/subpage/checkTreePage', 'list'],
];

const lists: Rows<Facts> = [
  [title('文档列表', '文档审批'), 'document/document_manager', 'plain', 'as text'],
  [title('申请记录', '申诉记录', '待审批事项', '待处理申诉', '申请审批'), 'view/attendance-list'],
  [url('ApplyManagement.ashx'), 'view/attendance-list'],
  [({ caption }) => caption === t('产品明细'), 'view/listdetail'],
  [title('库存预警'), 'view/list-warning'],
  [title('行动轨迹列表'), 'view/list-track'],
  [title('已有包装', '待打包明细'), 'view/list-pack-chooseProduct'],
  [title('车辆管理', '选用车辆'), 'view/list-car-manager', 'plain', 'as text'],
  [(facts) => title('首页')(facts) && facts.url.includes('ConstructionMobileTaskList'), 'view/list-labor'],
  [url('Pages/WareHouse/MobileWareHousePositionChoose.ashx'), 'view/checkLocationPage'],
  [url('/Expenses/Reimbursement/InvoiceSelect.ashx'), 'view/list-invoice-select', 'list'],
  [id('mobilephoneofficemanagenoticelist_list'), 'Notice/Notice'],
  [id('mobilephoneofficemanageinteractionlist_list'), 'xml/index2'],
  [id('mobilephoneofficemanagebusinesscardlist_list'), 'businesscard/index'],
  [
    id(
      'mobilephonefinancemanagebanklist_list',
      'mobilephonefinancemanagebankadd_list',
      'mobilephonefinancemanagemoneybacklist_list',
      'mobilephonefinancemanageinvoicebacklist_list',
      'mobilephonefinancemanageemploylist_list',
    ),
    'view/list-finance',
  ],
  [
    id(
      'mobilephonefinancemanageexpendituremxlist_show_list',
      'mobilephonefinancemanageemploymxlist_show_list',
      'mobilephonefinancemanageapplymxlist_show_list',
      'mobilephonesalesmanagechancemorechancelist_list',
      'mobilephonesystemmanagereplylist_list',
    ),
    'view/listdetail',
  ],
  [
    id(
      'mobilephonefinancemanageexpenditurelist_list',
      'mobilephonefinancemanageborrowlist_list',
      'mobilephonefinancemanagereimburselist_list',
      'mobilephonefinancemanageapplylist_list',
    ),
    'view/financial-expenses-list',
    'list',
  ],
  [
    id(
      'mobilephonefinancemanageapplymxlist_list',
      'mobilephonefinancemanageemploymxlist_list',
      'mobilephonefinancemanageexpendituremxlist_list',
    ),
    'view/listedit-finance-apply',
    'list',
  ],
  [id('mobilephonesalesmanagerepairdealprolist_list'), 'view/listedit-repair-dealwith', 'list'],
  [id('mobilephonesalesmanagecontractcontractlist_list'), 'view/productlist-edit'],
  [({ isMulti }) => isMulti, 'view/list-machine-select', 'list', 'as text'],
  [
    url('Payback/PaybackSure/MobilePayBackSureAcceptanceList.ashx'),
    'view/list-pay-select',
    'list',
    'as text',
  ],
  [title('我的票夹'), 'view/list-ticket-folder', 'list', 'as text'],
  [always, 'view/list', 'list', 'as text'],
];

const reports: Rows<Facts> = [
  [action('init'), lists],
  [action('chart.pie'), 'view/sta-pies'],
  [action('chart.list'), 'view/sta-modList'],
  [action('chart.hopper'), 'view/sta-modVer'],
  [action('chart.bar'), 'view/sta-modHorList'],
  [action('chart.barlist'), 'view/sta-modHorList'],
];

const documents: Rows<Facts> = [
  [model('chome'), 'view/manager-center'],
  [model('home'), 'schedule/schedule-management'],
  [model('report'), reports],
  [(facts) => facts.model === 'source' && facts.source.type === 'trees', trees],
];

export const otherRoute = ({ body, url, ismulti }: PageDocument, fieldName = '') =>
  findRoute(documents, {
    model: body.model ?? '',
    action: body.action ?? '',
    title: body.report?.title ?? '',
    caption: body.report?.caption ?? '',
    id: (body.report?.id ?? '').toLowerCase(),
    url: url ?? '',
    isMulti: Boolean(ismulti),
    source: body.source ?? {},
    fieldName,
  });
