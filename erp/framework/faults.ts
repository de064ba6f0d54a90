/** Troubles that a server can have, to see what the client does with them. */
export interface Faults {
  /** Milliseconds before each answer. */
  delay: number;
  /** An HTTP error, a page instead of data, no data, half of them, a refusal, or an ended log-in. */
  fail: 'status' | 'html' | 'empty' | 'half' | 'refuse' | 'logout' | null;
  /** How many more requests it concerns; 0 for all that come. */
  times: number;
  /** The name of the server page whose requests it concerns; empty for all. */
  page: string;
}

const none: Faults = { delay: 0, fail: null, times: 0, page: '' };

export class FaultSwitch {
  current = none;

  /** Takes the members that are given; all others go back to none. */
  set(faults: Partial<Faults>): void {
    this.current = { ...none, ...faults };
  }

  /** The trouble that a request meets. */
  next(path: string): Faults {
    const faults = this.current;
    if (!path.toLowerCase().includes(faults.page.toLowerCase())) return none;
    if (faults.times === 1) this.current = none;
    else if (faults.times > 1) this.current = { ...faults, times: faults.times - 1 };
    return faults;
  }
}
