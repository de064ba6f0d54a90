import { HtmlControl } from './composite-control';
import { field } from './field';
import { isHidden } from './field-control';
import ScanHtmlField from './ScanHtmlField.vue';

/** The composite field of the page that reports production by scanning. */
export class ScanHtmlControl extends HtmlControl {
  readonlyDisplays = ['readonly', 'disedit', 'locked'];
  isChecked = false;

  takeDefaults(): void {}

  get hidden(): boolean {
    const { nshow, dbname } = this.datas;
    return isHidden({ visible: nshow }) || dbname === 'sumArea';
  }
}

export default field(ScanHtmlControl, ScanHtmlField);
