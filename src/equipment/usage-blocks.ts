/** When a vehicle is in use on a day, or is to be: what the server tells of that, as blocks on a bar of 24 hours. */

/** A hundredth of a day, in ms. */
const PERCENT = 864_000;

const classes: Record<string, string | undefined> = { 占用: 'hasUsed', 待审批: 'isApplying' };

export interface UsageBlock {
  startTime: string;
  endTime: string;
  /** In percent of the bar: "33.33%". */
  left: string;
  width: string;
  className?: string;
}

/** Browsers read a date and time with a blank between them in different ways. */
const timeOf = (text: string) => new Date(text.trim().replace(/-/g, '/').replace('T', ' '));

function block(entry: string): UsageBlock {
  const [times = '', status = ''] = entry.split(',');
  const [startTime = '', endTime = ''] = times.split('--');
  const start = timeOf(startTime);
  const sinceMidnight = (start.getHours() * 60 + start.getMinutes()) * 60_000;
  const width = ((timeOf(endTime).getTime() - start.getTime()) / PERCENT).toFixed(2);
  return {
    startTime,
    endTime,
    left: `${(sinceMidnight / PERCENT).toFixed(2)}%`,
    // The shortest use is seen, too.
    width: `${Number(width) === 0 ? '0.1' : width}%`,
    className: classes[status],
  };
}

/** Reads a text like "2024-05-01 08:00--2024-05-01 10:00,占用;". */
export const usageBlocks = (text = ''): UsageBlock[] => text.split(';').filter(Boolean).map(block);
