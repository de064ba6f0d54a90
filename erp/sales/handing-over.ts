/** Forms on which a record is shared with colleagues, or handed over to one of them. */
import type { FieldOption } from '../../src/shell/page-document.ts';
import type { Company } from '../company/company.ts';
import { notShared, type Sharing } from '../company/sales.ts';
import type { Employee } from '../company/staff.ts';
import { form, message } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { type Page, type PageRequest, refuse } from '../framework/page.ts';
import { staffTree } from '../office/staff.ts';

interface HandingOver {
  /** The client goes by it. */
  title: string;
  /** How the record can be handed on; "0" is for the persons in the tree. */
  ways: FieldOption[];
  /**
   * The value of the way marked at first. It also decides whether the group with the staff tree is
   * visible when the form opens, which holds for "0" alone.
   */
  way: string;
  /**
   * Ids of the employees marked beforehand; handing over to one person leaves it out.
   */
  chosen?: number[];
}

/**
 * Builds the form for both pages below. The way is posted as `member1` and the persons as
 * `member2`, the names by which the save branches read them back.
 */
function personForm(request: PageRequest, { title, ways, way, chosen }: HandingOver) {
  const persons = field.field('treeview', 'member2', '人员', '', {
    source: { trees: { nodes: staffTree(request.company) } },
  });
  const document = form(request, {
    id: 'mobilephonesalesManageshare_bill',
    title,
    groups: [
      field.group('member1', '', [
        field.field('radioboxs', 'member1', '方式', way, { id: 'member1', source: { options: ways } }),
        field.lines('intro', '说明', ''),
      ]),
      { ...field.group('member1_0', '人员', [persons]), id: 'member1_0', visible: way === '0' },
    ],
  });
  return { ...document, defaultVal: chosen };
}

/**
 * The values are those of `Sharing['way']`: what is posted is stored as it is, and the stored way
 * marks its option when the form opens again.
 */
const shareWays = [
  { n: '不共享', v: '2' },
  { n: '共享给所有用户', v: '1' },
  { n: '共享给以下用户', v: '0' },
];

/** Shares a record; the client posts those chosen behind a mark that means nothing here. */
export const sharePage =
  (title: string, sharingOf: (company: Company, id: number) => Sharing | undefined): Page =>
  (request) => {
    const sharing = sharingOf(request.company, Number(request.query.get('ord')));
    if (!sharing) return refuse('该信息已被删除');
    if (request.command !== '__sys_dosave') {
      const { way, staff } = sharing;
      return personForm(request, { title, ways: shareWays, way, chosen: staff });
    }
    const way = request.text('member1') as Sharing['way'];
    // The first part is the mark, so "x,3,5" becomes [3, 5]. An empty text leaves nothing after
    // the slice, and `filter` drops zeros and what is not a number. For the other ways no persons
    // are kept.
    const staff = way === '0' ? request.text('member2').split(',').slice(1).map(Number).filter(Boolean) : [];
    if (way === '0' && !staff.length) return refuse('请选择共享用户');
    // The object is changed in place, because the company's data holds this very object.
    // `notShared()` is laid down first and the new way and staff over it.
    Object.assign(sharing, notShared(), { way, staff });
    return message(request, '共享成功', { target: 'close' });
  };

/** Hands a record over to one employee, or to nobody. */
export const assignPage =
  (title: string, pool: string, assign: (company: Company, id: number, keeper?: Employee) => void): Page =>
  (request) => {
    if (request.command !== '__sys_dosave') {
      const ways = [
        { n: '指派给以下用户', v: '0' },
        { n: pool, v: '1' },
      ];
      return personForm(request, { title, ways, way: '0' });
    }
    const keeper = request.company.staff.find(({ id }) => id === request.number('member2'));
    const isWanted = request.text('member1') === '0';
    // A person is demanded just for way "0". For the pool, `assign` gets undefined even if
    // somebody was marked in the tree, and the callbacks take that as "nobody".
    if (isWanted && !keeper) return refuse('请选择指派人员');
    assign(request.company, Number(request.query.get('ord')), isWanted ? keeper : undefined);
    return message(request, '指派成功', { target: 'close' });
  };

export const english = {
  不共享: 'With nobody',
  共享给所有用户: 'With everybody',
  请选择共享用户: 'Please select the colleagues',
  指派成功: 'Assigned successfully',
  请选择指派人员: 'Please select the colleague',
};
