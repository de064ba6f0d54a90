import type { Field } from '../../src/shell/page-document.ts';
import { field } from '../framework/fields.ts';
import type { Saved } from './saved.ts';

export function media(saved: Saved): Field[] {
  const files = (uitype: string, dbname: string, title: string, first = '', more: Partial<Field> = {}) => {
    const value = saved.value(dbname, first);
    return field(uitype, dbname, title, value, { files: saved.files.posted(value), ...more });
  };
  return [
    // The name decides how a field uploads its files, and what it posts.
    files('uploadbox', 'papers', '附件'),
    files('uploadbox', 'FileId', '附件：2', '1,2'),
    files('uploadbox', 'FileID', '合同原件', '1'),
    files('picturebox', 'pictures', '图片'),
    files('picturebox', 'QualityAcceptancePics', '图片：2', '3,4'),
    files('picturebox', 'Img', '现场照片', '', { htmlattrs: '蒋静怡' }),
    field('carouselbox', 'drawings', '设计图纸', '', {
      images: ['bolt', 'bearing', 'motor'].map((shape) => ({ imagesrc: `/erp/pictures/${shape}.svg` })),
    }),
    field('sign', 'signature', '签名', saved.value('signature')),
  ];
}

export const english = {
  合同原件: 'Contract',
};
