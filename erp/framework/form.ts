import type { CallbackRecord, PageDocument } from '../../src/shell/page-document.ts';
import { call, callback, done, type Form, form, run, saveButton } from './answers.ts';
import { type Page, type PageRequest, refuse } from './page.ts';

/** What a step comes to: nothing, what changes in the form, another form, or any document. */
type Outcome = void | CallbackRecord | Form | PageDocument;
type Step<Held, More = never> = (request: PageRequest, held: Held) => Outcome | More;

interface FormPage<Held> {
  /** The form. One that can be saved has a button for it, unless it names its own. */
  open(request: PageRequest): Form | PageDocument;
  /** What the form holds whenever it asks for something, such as its lines. All other steps get it. */
  held?(request: PageRequest): Held;
  /** A field has changed that tells it, or lines have come. */
  changed?: Step<Held>;
  /** A cell of a line has. */
  cellChanged?: Step<Held>;
  /** The user opens a line on a page of its own. */
  openLine?: Step<Held>;
  /** A line was deleted, which has left the form already. */
  deleteLine?: Step<Held>;
  /** A button over the lines was tapped, such as the one that clears them. */
  lineButton?: Step<Held>;
  /** A code was scanned. */
  scan?: Step<Held>;
  /** The form closes when this comes to a text, which tells the user of success. */
  save?: Step<Held, string>;
  /** What else the form asks for, by the commands that it posts. */
  others?: Record<string, Step<Held>>;
}

const commands = {
  SYSBillFieldCallBack: 'changed',
  'sys.listview.cellcallback': 'cellChanged',
  SysBillMobileShowMoreEditPage: 'openLine',
  'sys.listview.handlebtnclick': 'deleteLine',
  SysBillCallBack: 'lineButton',
  'sys.global.pagescanfcallback': 'scan',
  SysBillSave: 'save',
} as const;

const isDocument = (answer: object): answer is PageDocument => 'header' in answer;
const isForm = (answer: object): answer is Form => 'title' in answer;

/** A form, with all that it asks for while it is open. */
export function formPage<Held = undefined>({ open, held, others, ...steps }: FormPage<Held>): Page {
  const known: Record<string, Step<Held, string> | undefined> = {
    'sys.listview.handlebtnclick': () => {},
    ...others,
  };
  for (const [command, name] of Object.entries(commands)) known[command] = steps[name] ?? known[command];

  return (request) => {
    if (!request.command) {
      const opened = open(request);
      if (isDocument(opened)) return opened;
      const isSaved = steps.save && !opened.cmdbuttons;
      return form(request, { ...(isSaved && { tools: [saveButton()] }), ...opened });
    }
    const step = known[request.command] ?? refuse('不支持该操作');
    const outcome = step(request, held?.(request) as Held) ?? { scripttext: '' };
    if (typeof outcome === 'string') return done(request, outcome);
    if (isDocument(outcome)) return outcome;
    return isForm(outcome) ? form(request, outcome) : callback(request, outcome);
  };
}

/** Opens the line that the user has tapped on a page in the folder of the form. */
export const openLineOn = (request: PageRequest, page: string, query = ''): PageDocument =>
  run(
    request,
    call(
      'app.OpenUrl',
      `${request.path.replace(/[^/]*$/, page)}?line=${request.text('__selectlistid')}${query}`,
    ),
  );

/** A page over the camera, which tells the form below it what a code stands for: by a message, with a record. */
export const codePage = (
  title: string,
  find: (request: PageRequest, code: string) => [message: string, found: object] | undefined,
): Page =>
  formPage({
    open: () => ({ title, groups: [] }),
    scan(request) {
      const [message, found] = find(request, request.text('__currcodetext')) ?? refuse('没有登记的条码');
      return run(request, call('app.sendMessage', message, found));
    },
  });
