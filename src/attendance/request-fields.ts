/** What the fields of an application or of an appeal say, by their names. A later one takes the place of an earlier one. */
import { chosenOption } from '@/fields/options';
import { attachedMarkup } from '@/fields/server-markup';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import type { RequestDetail } from './request-detail';
import { stampOf } from '@/office/approval-stamps';

export const textOf = ({ value }: Field = {}): string => String(value ?? '');

const takeStatus = (page: RequestDetail, field: Field) =>
  void (page.wState = stampOf(textOf(field)) || page.wState);

type Take = (page: RequestDetail, field: Field) => void;

const takes: Record<string, Take | undefined> = {
  Title: (page, field) => void (page.applyTitle = textOf(field)),
  UserName: (page, field) => void (page.applyTitle = textOf(field) + t('提交的申诉')),
  ApplyUser(page, { title = '', links = [] }) {
    page.applyUserTitle = title;
    page.applyUser = links.map((link) => link.title).join(',');
  },
  ApplyType: (page, field) => void (page.applyType = chosenOption(field)?.n ?? ''),
  StartDate: (page, field) => void (page.startDate = textOf(field)),
  EndDate: (page, field) => void (page.endDate = textOf(field)),
  CreateDate: (page, field) => void (page.createDate = textOf(field)),
  Whenlong: (page, field) => void (page.whenlong = textOf(field) + (field.unit ?? '')),
  PApprovalStatus: takeStatus,
  StatusTxt: takeStatus,
  Remarks(page, field) {
    page.remarksTitle = field.title ?? '';
    page.wFiles = attachedMarkup(textOf(field));
  },
  ShouldTime(page, field) {
    page.ShouldTimeTitle = field.title ?? '';
    page.ShouldTime = textOf(field);
  },
  info(page, field) {
    page.infoTitle = field.title ?? '';
    page.info = textOf(field);
  },
  Content(page, field) {
    page.ContentTitle = field.title ?? '';
    page.Content = textOf(field);
  },
  Photos: (page, field) => void (page.Photos = textOf(field)),
};

export function takeFields(page: RequestDetail, fields: Field[]): void {
  for (const field of fields) takes[field.dbname ?? '']?.(page, field);
}
