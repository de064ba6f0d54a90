/**
 * The plans of the sheet that follows a save: how a contract or an order is paid, invoiced and reconciled. A change of
 * one of them shows and hides others, and takes away options that no longer go with it.
 */
import { isAxiosError } from 'axios';
import { eventName } from '@/document/field-callback';
import { completeChange, forgetChange } from '@/document/form-changes';
import { fieldsOf, lastNamed } from '@/document/form-fields';
import { isEmpty } from '@/document/values';
import { clone } from '@/shell/clone';
import { postWithoutAsking } from '@/shell/consent';
import { t } from '@/shell/language';
import { readCall, tryLiteral } from '@/shell/literals';
import type { Field, FieldOption } from '@/shell/page-document';

// Values of options that the server knows.
const BY_RECONCILIATION = 6;
const WHEN_INVOICED = 8;
const IN_DETAIL = 2;
const IN_SUM = 1;

/** What has the server drop the instalments of a contract. */
const DROPS_INSTALMENTS = 'MobilContract.ashx?del=1';
let dropping = 0;

/** The server is dropping instalments: new ones would go with them. */
export const dropsInstalments = () => dropping > 0;

/** New instalments have taken the place of those that were to be dropped. */
export const keepInstalments = () => forgetChange(DROPS_INSTALMENTS);

const isOne = (value: unknown, other: unknown) => String(value ?? '') === String(other);
const holds = (field: Field | undefined, value: unknown) => Boolean(field) && isOne(field!.value, value);
const reads = (text: unknown, word: string) => text === t(word);
const optionsOf = (field: Field | undefined) => field?.source?.options ?? [];

function show(field: Field | undefined, isShown: boolean): void {
  if (field) field.visible = isShown;
}

function take(field: Field | undefined, option: FieldOption | undefined): void {
  if (field && option) Object.assign(field, { value: option.v, text: option.n });
}

/** Takes an option away; what is left of the list starts anew. */
function withdraw(field: Field, value: number): void {
  const options = optionsOf(field);
  const place = options.findIndex(({ v }) => isOne(v, value));
  if (place < 0) return;
  options.splice(place, 1);
  take(field, options[0]);
}

function offer(field: Field, name: string, value: number): void {
  const options = optionsOf(field);
  if (!options.some(({ v }) => isOne(v, value))) options.push({ n: t(name), v: value });
}

/** The fields of payment, receipt of invoices and reconciliation. */
const ofOrder = { payment: 'fyhk', receipt: 'invoicePlan', mode: 'PayOutReconciliationType' };

export class SheetPlans {
  constructor(
    private readonly fields: Field[],
    private readonly names = ofOrder,
    /** Reconciliation begins in the way that is usual, not in the first one offered. */
    private readonly keepsMode = true,
  ) {}

  /** The last field of a name. */
  private field(name: string): Field | undefined {
    return lastNamed(this.fields, name);
  }

  private optionField(name: string): Field | undefined {
    const field = this.field(name);
    return field?.uitype === 'selectbox' && field.source ? field : undefined;
  }

  /** An option was chosen in a field that raises an event. */
  listCallback(choice: FieldOption): void {
    const event = eventName(choice as Field) ?? '';
    const [, command] = /client:(.*)/s.exec(event) ?? [];
    if (command !== undefined) this.run(command);
    else if (event === 'HandlePlanTypeCallBack') this.changeCollection(choice);
    else if (event === 'InvoicePlanChanged') this.changeInvoicing(choice);
  }

  run(command: string): void {
    const call = readCall(command);
    const [first, second] = (call?.args ?? []).map((arg) => tryLiteral(arg));
    if (call?.name === 'FyhkCallBack') this.changePayment(first, Boolean(second));
    else if (call?.name === 'PayOutReconciliationTypeCallBack') this.changeReconciliation(Boolean(first));
    else if (call?.name === 'InvoicePlanCallBack') this.changeReceipt();
  }

  // Orders: payment, reconciliation and the receipt of invoices

  private changePayment(usual: unknown, mayReconcile: boolean): void {
    const payment = this.field(this.names.payment);
    const receipt = this.optionField(this.names.receipt);
    const mode = this.field(this.names.mode);
    if (!receipt || isEmpty(payment?.value)) return;
    const isReconciled = holds(payment, BY_RECONCILIATION);
    if (mode) mode.visible = mode.nshow = isReconciled;
    if (!isReconciled) {
      if (mayReconcile) offer(receipt, '对账生成', BY_RECONCILIATION);
    } else if (isOne(usual, WHEN_INVOICED)) {
      withdraw(receipt, BY_RECONCILIATION);
    } else {
      const options = optionsOf(mode);
      take(mode, usual && this.keepsMode ? options.find(({ v }) => isOne(v, usual)) : options[0]);
    }
  }

  private changeReconciliation(mayReconcile: boolean): void {
    const receipt = this.optionField(this.names.receipt);
    if (!receipt) return;
    if (holds(this.field(this.names.mode), WHEN_INVOICED)) withdraw(receipt, BY_RECONCILIATION);
    else if (mayReconcile) offer(receipt, '对账生成', BY_RECONCILIATION);
  }

  private changeReceipt(): void {
    const receipt = this.field(this.names.receipt);
    const mode = this.optionField(this.names.mode);
    const payment = this.field(this.names.payment);
    if (!mode || isEmpty(receipt?.value)) return;
    const isReconciled = holds(receipt, BY_RECONCILIATION);
    if (payment) payment.display = isReconciled ? 'disabled' : 'editable';
    if (!isReconciled) return offer(mode, '按票到对账', WHEN_INVOICED);
    take(
      payment,
      optionsOf(payment).find(({ v }) => isOne(v, BY_RECONCILIATION)),
    );
    withdraw(mode, WHEN_INVOICED);
    mode.visible = mode.nshow = true;
  }

  // Contracts: collection, invoicing and reconciliation

  private changeCollection({ dbname, n }: FieldOption): void {
    if (dbname === 'CKAccModel') this.allowInvoicing(!reads(n, '按开票对账'));
    if (dbname !== 'plan') return;
    this.dropInstalments();
    const reconciliation = this.field('CKAccModel');
    if (!reconciliation) return;
    const [payback, invoices] = [this.field('paybackMode'), this.field('invoiceMode')];
    disable(payback, '');
    disable(invoices, '');
    const isByHand = reads(n, '对账手动生成');
    const isInParts = reads(n, '分期回款');
    show(reconciliation, isByHand);
    show(this.field('plan_hk'), isInParts);
    if (isByHand) return this.allowInvoicing(!reads(reconciliation.text, '按开票对账'));
    if (isInParts) disable(payback, IN_DETAIL);
    else if (reads(n, '开票自动收款')) {
      if (holds(payback, IN_DETAIL)) disable(invoices, IN_SUM);
      if (holds(invoices, IN_SUM)) disable(payback, IN_DETAIL);
    }
    this.allow('对账方式', '按开票对账', true);
    this.allowInvoicing(false);
    this.resetInvoicing();
  }

  /** The instalments that the server keeps belonged to the plan before. Until they are gone, the contract isn't saved. */
  private dropInstalments(): void {
    const instalments = this.field('plan_hk');
    if (instalments) instalments.value = instalments.text = '';
    const url = window.getvirurl(DROPS_INSTALMENTS);
    void completeChange(DROPS_INSTALMENTS, async () => {
      dropping += 1;
      try {
        await postWithoutAsking(url, window.getParams(undefined, 'Bill', 'init'), { mayBeEmpty: true });
      } catch (failure) {
        // A server that fails each time must not hold the contract for good.
        throw isAxiosError(failure) && failure.response ? failure.message : failure;
      } finally {
        dropping -= 1;
      }
    });
  }

  private changeInvoicing({ dbname, n }: FieldOption): void {
    if (dbname === 'invoicePlan') this.allow('对账方式', '按开票对账', !reads(n, '对账手动生成'));
  }

  private allowInvoicing(isAllowed: boolean): void {
    this.allow('开票计划', '对账手动生成', isAllowed);
  }

  /** Offers an option, or not, in all lists of a title. */
  private allow(title: string, option: string, isAllowed: boolean): void {
    const lists = [...this.fields, ...fieldsOf(window.newApp?.bill?.groups)].filter(
      (field) => reads(field.title, title) || reads(field.caption, title),
    );
    for (const field of lists) {
      const others = (field.hiddenOptions ?? []).filter((name) => name !== t(option));
      field.hiddenOptions = isAllowed ? others : [...others, t(option)];
    }
  }

  private resetInvoicing(): void {
    const plan = this.field('invoicePlan');
    if (!plan || !reads(plan.text, '对账手动生成')) return;
    const usual = optionsOf(plan).find(({ v }) => isOne(v, plan.defvalue));
    take(plan, usual && reads(usual.n, '对账手动生成') ? { n: '', v: '' } : usual);
  }

  paybackModeChange({ dbname, n }: FieldOption): void {
    const [payback, invoices, plan] = ['paybackMode', 'invoiceMode', 'plan'].map((name) => this.field(name));
    const isAutomatic = () => reads(plan?.text, '开票自动收款');
    if (dbname === 'paybackMode' && reads(n, '明细')) {
      offerPlans(plan, ...(holds(invoices, IN_SUM) ? ['分期回款', '开票自动收款'] : ['分期回款']));
      endInstalments(plan);
      if (isAutomatic()) disable(invoices, IN_SUM);
    } else if (dbname === 'paybackMode') {
      if (plan) plan.source = clone(window.plan_source ?? plan.source);
      disable(invoices, '');
    } else if (dbname === 'invoiceMode' && reads(n, '汇总')) {
      if (holds(payback, IN_DETAIL)) {
        offerPlans(plan, '分期回款', '开票自动收款');
        endInstalments(plan);
      }
      if (isAutomatic()) disable(payback, IN_DETAIL);
    } else if (dbname === 'invoiceMode' && holds(payback, IN_DETAIL)) {
      offerPlans(plan, '分期回款');
    } else if (dbname === 'invoiceMode') {
      offerPlans(plan);
      if (!reads(plan?.text, '分期回款')) disable(payback, '');
    }
  }

  checkOptionChange({ checked }: { checked?: boolean }, field: Field): void {
    if (!eventName(field)?.includes('HandlePayBackPreCallBack()')) return;
    for (const one of this.fields) if (one.dbname === 'payBackPreDeuMoney') show(one, Boolean(checked));
  }
}

/** The collection plans that there were at first, but some. */
function offerPlans(plan: Field | undefined, ...without: string[]): void {
  const all = window.plan_source?.options;
  if (!plan || !all) return;
  const names = without.map(t).join(',');
  const options = all.filter(({ n }) => n && !names.includes(n));
  plan.source = { ...plan.source, options: clone(options) };
}

/** Instalments that aren't offered any longer give way to the first plan that is. */
function endInstalments(plan: Field | undefined): void {
  if (reads(plan?.text, '分期回款')) take(plan, optionsOf(plan)[0] ?? { n: '', v: '' });
}

/** Shows an option of a radio field that can't be chosen; none for an empty value. */
function disable(field: Field | undefined, value: number | ''): void {
  if (field) field.discheckvalues = String(value);
}
