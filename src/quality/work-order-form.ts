/** The form on which a work order is inspected. What comes of the lines is also shown as shares. */
import { fieldsOf, lastNamed } from '@/document/form-fields';
import { fixedDecimals, readNumber } from '@/document/numbers';
import { isEmpty } from '@/document/values';
import { type EditorScript, form } from '@/editor/editor-script';
import { computeFormulas } from '@/editor/input-end';
import { isBusy } from '@/frame/commands';
import { t } from '@/shell/language';
import { share } from './inspection-sums';
import {
  heldNumber,
  modeOf,
  type ProductionForm,
  productionForm,
  setFields,
  sumsIn,
  type Values,
  withPlaces,
  workOrderLines,
} from './production-form';

/** The form shows the sums a second time, among the shares. */
const twice = (values: Values): Values =>
  Object.assign(
    {},
    ...Object.keys(values).map((name) => ({ [name]: values[name], [`${name}1`]: values[name] })),
  );

const kind: ProductionForm = {
  lines: workOrderLines,
  task: 'TaskName',
  limit() {
    const excess = lastNamed(fieldsOf(form().bill.groups), 'isExcess');
    return readNumber(excess?.defvalue) === 0 ? heldNumber('orgNum') : Infinity;
  },
  send: (sent) => ({
    NumTesting: sent,
    QTConform: sent,
    SerialNumber: sent,
    NumBF: 0,
    NumScrap: 0,
    QTMode: 0,
    QTResult: 0,
  }),
  test(tested, sent) {
    const taken = readNumber(tested) >= readNumber(sent) ? sent : tested;
    const none = withPlaces(0);
    const QTMode = modeOf(readNumber(tested), readNumber(sent));
    return { NumTesting: taken, QTConform: taken, QTMode, NumScrap: none, NumBF: none };
  },
  takeSums(sums) {
    const [tested = 0, sent = 0, passed = 0, rework = 0, scrap = 0, places, ratePlaces] = sumsIn(sums);
    const text = (number: number) => fixedDecimals(number, places);
    const rate = (part: number, whole = tested) => fixedDecimals(share(part, whole), ratePlaces);
    setFields({
      ...twice({
        NumTesting: text(tested),
        SerialNumber: text(sent),
        QTConform: text(passed),
        NumScrap: text(rework),
        NumBF: text(scrap),
      }),
      certRate1: rate(passed),
      ScrapRate1: rate(rework),
      NFRate1: rate(scrap),
      QTRate1: rate(tested, sent),
      QTMode1: Number(modeOf(tested, sent, text)),
    });
  },
};

export function workOrderForm(): EditorScript {
  const { hooks } = productionForm(kind);
  const runButton = window.btmToolsBtnEvent;
  return {
    hooks: {
      ...hooks,
      /** The fields leave their formulas to this script. */
      updateProduct() {
        for (const field of fieldsOf(form().bill.groups)) if (field.formula) field.noNeedEvalFormula = true;
        hooks!.updateProduct!();
      },
      /** The lines of an inspection belong to what is inspected. */
      btmToolsBtnEvent(button) {
        const lacksTask = fieldsOf(form().bill.groups).some(
          ({ dbname, value }) => dbname === 'TaskName' && isEmpty(value),
        );
        if (button.type === 'mingxi' && lacksTask && !isBusy()) {
          void ui.confirm(t('请选择质检任务'), { title: t('温馨提示') });
        } else runButton(button);
      },
      inputCallback: (_page, field) => void (field && computeFormulas(form().bill.groups, field.dbname)),
    },
  };
}
