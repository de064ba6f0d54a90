/** The words of the attendance board. Some have an English text of their own, whatever the user's language calls them. */
import { pageLanguage, t } from '@/shell/language';

const fixed: Record<string, string | undefined> = {
  实到: 'Real',
  应到: 'Expected',
  迟到: 'Late',
  早退: 'Early Leave',
  旷工: 'Absence',
  加班: 'Overtime',
  请假: 'Leave',
  外勤: 'Fieldwork',
  打卡分布: 'Clock-in Distribution',
  人: '',
};

export const isChinese = () => pageLanguage() === 'cn';

export const loadWord = (word: string): string => (isChinese() ? t(word) : (fixed[word] ?? t(word)));
