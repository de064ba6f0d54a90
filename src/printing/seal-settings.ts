/** How a document is sealed: with a whole seal, with one across the edges of all pages, or both. */
import { t } from '@/shell/language';
import type { FieldOption } from '@/shell/page-document';

interface Group {
  title: string;
  /** Takes the place of the title. */
  caption?: string;
  source: { options: FieldOption[] };
}

/** "1" for a whole seal, "2" for one across the pages. */
interface ModesGroup extends Group {
  type: 'checkbox';
  value: string[];
}

interface PlaceGroup extends Group {
  type: 'radio';
  value: string;
}

export type SealGroup = ModesGroup | PlaceGroup;

/** Where a seal across the pages goes is asked only with one. */
export type SealGroups = [modes: ModesGroup, horizontal?: PlaceGroup, vertical?: PlaceGroup];

declare global {
  interface PageRoot {
    redioGroupArr?: SealGroups;
  }
}

const source = (...options: [v: string, n: string][]) => ({
  options: options.map(([v, n]) => ({ v, n: t(n) })),
});

export function sealGroups(modes: string[]): SealGroups {
  const first: ModesGroup = {
    title: t('签章方式'),
    type: 'checkbox',
    value: modes,
    source: source(['1', '盖印章'], ['2', '骑缝章']),
  };
  if (!modes.includes('2')) return [first];
  return [
    first,
    {
      title: t('对齐方式'),
      type: 'radio',
      value: 'Right',
      source: source(['Left', '左对齐'], ['Right', '右对齐']),
    },
    {
      title: t('盖章位置'),
      type: 'radio',
      value: 'Center',
      source: source(['Top', ' 上 '], ['Center', ' 中 '], ['Bottom', ' 下 ']),
    },
  ];
}

/** The user changes an option. Another mode brings the groups that belong to it, as they are at first. */
export function radioChange(group: SealGroup, { v }: FieldOption): void {
  const value = String(v);
  if (group.type === 'radio') {
    group.value = value;
    return;
  }
  const others = group.value.filter((mode) => mode !== value);
  const modes = others.length < group.value.length ? others : [...others, value];
  window.newApp!.redioGroupArr = sealGroups(modes);
}

/** What the server is told about the seal; nothing for a document without one. */
export function sealParameters(seal: string, groups: SealGroups, password: string): Record<string, string> {
  const [{ value: modes }, horizontal, vertical] = groups;
  if (!seal || !modes.length) return {};
  const Hsignature = modes.includes('1') ? seal : '0';
  if (!horizontal || !vertical) return { Hsignature, password };
  return { Hsignature, pagingseal: seal, horizontal: horizontal.value, vertical: vertical.value, password };
}
