/** How far a value axis goes, and in which steps. */
import { isKnown } from './figures';

interface Bounds {
  min: number;
  max: number;
  interval: number;
}

const STEPS = 5;

/** A value axis in five steps; with values on both sides of 0, there are as many more as they need. */
export function axisBounds(values: number[]): Bounds {
  const known = values.filter(isKnown);
  const low = Math.min(0, ...known.map(Math.floor));
  const high = Math.max(0, ...known.map(Math.ceil)) || (low ? 0 : 1);
  const max = Math.ceil(high / STEPS) * STEPS;
  const interval = Math.ceil((high - low) / STEPS);
  return { min: low && Math.floor(low / interval) * interval, max, interval };
}
