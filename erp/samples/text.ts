import type { Field } from '../../src/shell/page-document.ts';
import { field, formatted, lines, mobile, text as textbox } from '../framework/fields.ts';
import type { Saved } from './saved.ts';

export const text = (saved: Saved): Field[] => [
  ...saved.twice(textbox, 'textbox', '单行文本', '三月备货 A-17'),
  ...saved.twice(mobile, 'mobile', '手机', '13900002001'),
  ...saved.twice((...place) => field('emailtext', ...place), 'emailtext', '邮箱', 'chen.jg@example.com'),
  ...saved.twice(lines, 'textarea', '多行文本', '外箱贴好标签。\n送到二号门，提前一小时来电。'),
  ...saved.twice(
    formatted,
    'editorbox',
    '图文',
    '<h3>安装说明</h3><p>先<b>断电</b>，再<span style="color: #d5312a">拆下护罩</span>。</p>' +
      '<ul><li>十字螺丝刀</li><li>六角扳手 5 mm</li></ul><p><img src="/erp/pictures/motor.svg" alt="" /></p>',
  ),
];

export const english = {
  单行文本: 'One line',
  邮箱: 'E-mail',
  多行文本: 'Several lines',
  图文: 'Text with pictures',
};
