/**
 * The page document: the server's description of one page, and the records in it.
 *
 * A server page answers a request envelope with such a document; the page router hands it to the page that
 * shows it. The records are edited in place: what a field's `value` holds when the user saves is what is posted.
 */

/** A record out of a server document whose further members this client only carries. */
export interface Carried {
  [member: string]: unknown;
}

/** A yes or no as servers write it. */
export type Flag = boolean | 0 | 1 | '0' | '1' | '' | null;

/** The kind and the value of a node in a tree to choose from. */
export interface NodeName {
  id?: string | number;
  value: string | number;
}

export interface PageDocument {
  header: DocumentHeader;
  body: DocumentBody;
  /** The language object or its JSON text. */
  language?: LanguageObject | string;
  /** A server script that only notifies or refreshes, when the record was changed elsewhere. */
  scripttext?: string;
  /** Equipment answers carry the whole document in here. */
  data?: PageDocument;
  /** The server page that the document came from; the router writes it. */
  url?: string;
  /** A link field allows several choices: the multi-select picker opens. */
  ismulti?: boolean;
  /** What a picker preselects. */
  defaultVal?: unknown;
  /** The same for a tree whose values tell nodes apart only within their kind. */
  defaultNodes?: NodeName[];
  /** The texts of that. */
  defaultText?: unknown;
  /** The same, where the server has written it. */
  value?: unknown;
  /** The window message that carries the codes of one scan. */
  markCb?: string;
  /** The one that carries those that weren't read by the camera, to a page that takes the codes itself. */
  codeCb?: string;
  /** A scan page shows amounts, too. */
  isShowBottomCommitMoney?: boolean;
  /** The window message that the opened page sends after a successful save. */
  editCbName?: string;
  /** The window message on which the opened page refreshes the bill that opened it. */
  cbName?: string;
}

export interface DocumentHeader {
  /** 0 success; 2 logged out; anything else an error. */
  status?: number | string;
  message?: string;
  /** "net" for the current server interface. */
  version?: string;
  /** The "../" steps from the server page's folder up to the server application's root. */
  virpath?: string;
  /** The window key that the server chose for the page. */
  pagesign?: string;
  numberbit?: number;
  moneybit?: number;
  discountbit?: number;
  hlbit?: number;
  ratebit?: number;
  pricebit?: Partial<Record<'comm' | 'sale' | 'store' | 'finance', number>>;
  /** The document comes from the equipment server. */
  ismes?: Flag;
  session?: string;
  scripttext?: string;
}

export interface DocumentBody {
  model?: string;
  action?: string;
  bill?: BillRecord;
  report?: ReportRecord;
  source?: SourceRecord;
  callback?: CallbackRecord;
  message?: MessageRecord;
  panel?: Carried;
  chome?: Carried;
  home?: Carried;
  data?: unknown;
}

export interface MessageRecord {
  text?: string;
  data?: unknown;
  script?: string;
  wait?: number;
  /** "self", "close" ... */
  target?: string;
  url?: string;
}

export interface BillRecord {
  /** The server page's identifier. */
  id?: string;
  /** The record's identifier, posted back as `__billid`. */
  value?: string | number;
  ord?: string | number;
  caption?: string;
  title?: string;
  /** The layout type, such as "bill.plan.add". */
  uitype?: string;
  /** "details" for a read-only document. */
  uistate?: string;
  /** What is done with the record, in words, such as "添加". */
  uistatetext?: string;
  name?: string;
  ui?: { title?: string } & Carried;
  groups?: Group[];
  tools?: ToolButton[];
  cmdbuttons?: ToolButton[];
  commandbuttons?: ToolButton[];
  /** What the user may do; "SureSent" for one who only confirms. */
  powercheckhack?: string;
  /** Where a new record is saved: one of the two, or else the address of the page. */
  url?: string;
  openurl?: string;
}

export interface ToolButton {
  dbname?: string;
  cmdkey?: string;
  title?: string;
  caption?: string;
  url?: string;
  openurl?: string;
  action?: string;
  ico?: string;
  remark?: string;
}

/** One section of a form. */
export interface Group {
  id?: string;
  dbname?: string;
  title?: string;
  caption?: string;
  visible?: Flag;
  /** A group without it shows its title. */
  ui?: { titlebarvisible?: Flag } & Carried;
  /** Commands beside the title. */
  cmdbuttons?: ToolButton[];
  fields: Field[];
}

/** One field of a form, shared by the page and the component that shows and edits it. */
export interface Field {
  dbname?: string;
  id?: string;
  /** The label; `caption` takes precedence. */
  title?: string;
  /** What the rows of a numbered list are called. The number follows. */
  originaltitle?: string;
  caption?: string;
  /** Chooses the component. */
  uitype?: string;
  type?: string;
  /** The kind of value, which chooses the rules for typing and checking. */
  dbtype?: string;
  unit?: string;
  remark?: string;
  fronttext?: string;

  /** What is posted; the `text` is posted in its place when it is empty. */
  value?: string | number | null;
  /** What is shown. */
  text?: string | number | null;
  defvalue?: string | number | null;
  defaultVal?: string | number | null;
  /** The last accepted value, put back when a typed one is refused. */
  currentValue?: string | number;
  oldValue?: string | number;
  valfilled?: Flag;

  /** "editable", "readonly", "disedit", "locked", "disabled" or "hidden". */
  display?: string;
  visiblepredisplay?: string;
  edit?: Flag;
  visible?: Flag;
  nshow?: Flag;
  notnull?: Flag;
  maxl?: number | string;
  max?: number | string;
  /** More than `max` may be typed: it is cut down, and the user told, when the input is left. */
  isMaxLate?: boolean;
  min?: number | string;
  maxv?: number | string;
  numbit?: number | string;
  ratebit?: number | string;
  /** JSON text with details of the type: decimal places, price kind, callbacks. */
  typejson?: string;
  verifregexp?: string;
  /** "range" for a range of dates. */
  drformat?: string;

  source?: FieldSource;
  links?: FieldLink[];
  url?: string;
  autocomplete?: { barico?: Flag; barevent?: AutocompleteEvent; keyevent?: AutocompleteEvent } & Carried;
  callback?: FieldCallback | FieldCallback[];
  action?: string;
  discheckvalues?: string;
  /** The names of options that aren't offered for now. */
  hiddenOptions?: string[];
  formula?: string;
  formulatiggerdbnames?: string;
  noNeedEvalFormula?: Flag;

  children?: Field[];
  formathtml?: string;
  listview?: ListView;
  /** The files or pictures that the field came with. */
  files?: StoredFile[];
  /** What the field shows of them, with what has been added since. */
  shownFiles?: ShownFiles;
  /** The pictures of a design, with their whole addresses. */
  images?: { imagesrc?: string }[];
  /** Who takes the photos of a field. */
  htmlattrs?: string;
  dynattributes?: DynamicAttribute[];

  /** The window message that sets the hint line of a field in a detail card. */
  eventMsgName?: string;
  /** The hint line under the field: what the server or a check has to say, until the next check or hint. */
  hint?: string;
  /** A component has set the record up; a copy of it keeps what the user has made of it since. */
  isSetUp?: boolean;
  /** In a detail card, the place of the cell in its row. */
  index?: number;
  rowindex?: number;
}

export interface FieldCallback {
  /** The name of the event that a change posts to the server. */
  procname?: string;
  eventtype?: string;
  posttype?: string;
}

/** Where the values to choose from are asked for. */
interface AutocompleteEvent {
  callback?: string;
}

export interface StoredFile {
  filename?: string;
  /** Below the application's root, which may stand for itself as "~". */
  filepath?: string;
  size?: string | number;
  /** The file's id; `serverid` where it is empty. */
  dbhwnd?: string | number;
  serverid?: string | number;
  downurl?: string;
}

export interface ShownFiles {
  /** The `files` from which the entries were made, as JSON text. */
  from: string;
  entries: ShownFile[];
}

export interface ShownFile {
  /** What is posted for the file; one without is only shown. */
  id?: string;
  filename?: string;
  filepath?: string;
  size?: string | number;
  /** The kind of its icon, or the kind of a picture. */
  type?: string;
  /** The address and the markup of a picture. */
  src?: string;
  html?: string;
  /** Its names on the equipment server. */
  fileId?: string;
  field?: string;
  /** It came with the field. */
  isStored?: boolean;
}

export interface FieldLink {
  title?: string;
  url?: string;
}

export interface FieldSource extends Carried {
  type?: string;
  options?: FieldOption[];
  table?: SourceTable;
}

/** One choice: the text shown and the value posted. */
export interface FieldOption extends Carried {
  n: string;
  v: string | number;
}

/** An attribute that the server computes from an expression, written "code:..." or as it stands. */
export interface DynamicAttribute {
  n: string;
  v: string;
}

/** A caption of a list view, and the column that it stands over. */
export interface Caption {
  text?: string;
  colindex: number;
  vindex?: number;
}

/** A table inside a field or a report. */
export interface ListView {
  id?: string;
  dbname?: string;
  headers: ColumnHeader[];
  /** Rows of cells, in the order of the headers. */
  rows: Cell[][];
  /** The places of the columns that the phone shows. */
  showmaps?: number[];
  /** Caption rows above the headers. Cards show the columns of the first one. */
  vheaders?: (Caption[] | null)[];
  page?: Paging;
  viewstate?: string;
  clientlvwsign?: string;
  ui?: { mobileonlysavechecked?: Flag } & Carried;
  extinfos?: unknown;
}

export interface Paging {
  pagecount?: number;
  pageindex?: number;
  pagesize?: number;
  recordcount?: number;
  /** The row that is chosen. */
  selpos?: number;
}

/** A column of a list view: a field record that each of its cells starts from. */
export interface ColumnHeader extends Field {
  /** The column is posted. */
  cansave?: Flag;
  /** "@" and the column whose cells hold marks that stand behind those of this one. */
  statusformathtml?: string;
  mobileui?: { linkurl?: string; linkpower?: string | number } & Carried;
}

/** A cell: plain, a text that begins "__json:" (an encoded cell), or a record with a `val`. */
export type Cell = string | number | boolean | null | undefined | { val?: unknown };

/** The table form of the older server interface. */
export interface SourceTable extends Carried {
  cols?: Carried[];
  rows?: unknown[][];
  page?: Paging;
}

export interface SourceRecord extends Carried {
  type?: string;
  uitype?: string;
  table?: SourceTable;
}

export interface ReportRecord extends Carried {
  id?: string;
  caption?: string;
  title?: string;
  /** The sort fields; JSON text on the routes whose pages need their order kept. */
  orderfields?: unknown;
  listview?: ListView;
  commandbuttons?: ToolButton[];
}

/** What the server says a change means for the rest of the form. */
export interface CallbackRecord {
  scripttext?: string;
  /** One entry for each group of the page, by place. */
  layouts?: GroupLayout[];
  /** The groups as the server made them anew. */
  newbill?: { groups?: Group[]; layers?: BillLayer[] };
  /** New values of the cells of one row. Those without a column mean none. */
  newdatas?: { rowindex?: number; celldbname?: string | null; newvalue: string | number }[];
  procname?: string;
}

export interface GroupLayout {
  dbname?: string;
  deleted?: Flag;
  visible?: Flag;
  fields?: FieldLayout[];
}

export interface FieldLayout {
  id?: string;
  dbname?: string;
  deleted?: Flag;
  updated?: Flag;
  nshow?: Flag;
  newattributes?: { n: string; v: unknown }[];
}

/** A sheet that the server lays over a bill after a save. */
export interface BillLayer {
  title?: string;
  groups?: Group[];
  commandbuttons?: ToolButton[];
}

export interface LanguageObject {
  /** "cn" for Chinese. */
  languageType?: string;
  /** JSON text of a map from each Chinese text to its translation. */
  languageList?: string;
}
