/** What the manager home shows: the `chome` member of a page document's body. */
export interface HomeRecord {
  title?: string;
  /** Stands in the title bar when there is no title. */
  caption?: string;
  header?: {
    /** "icos" or "text". */
    uitype?: string;
    icos?: HomeEntry[];
    textitem?: HomeText[];
  } | null;
  areas?: HomeArea[] | null;
  footer?: { icos?: HomeEntry[] } | null;
}

/** A block of tiles ("icos") or the list of rows ("list"). */
export interface HomeArea {
  uitype?: string;
  icos?: HomeEntry[];
  rowitem?: HomeEntry[];
}

/** An icon, tile, row or bottom-bar item that leads on. */
export interface HomeEntry {
  title: string;
  /** The picture's name below `assets/img/icos/manager/`. */
  ico?: string;
  /** "comico", the icon above the title, or "longico", the icon beside it. */
  icotype?: string;
  number?: number | string;
  /** Stands after the number of a row. */
  unit?: string;
  /** A server page relative to the application root, or "script:" and a command of the page. */
  url?: string;
  /** "_board" for the production tracking of a contract or an order. */
  action?: string;
}

/** A piece of a header of key figures. The server may format text and unit. */
export interface HomeText {
  text: string | number;
  unit?: string;
  /** "small", a small line, or "big", a large figure. */
  texttype?: string;
}
