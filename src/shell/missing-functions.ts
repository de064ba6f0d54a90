/** What libraries call and the oldest web view lacks. */
const missing: [owner: object, name: string, made: unknown][] = [
  [
    Object,
    'fromEntries',
    (entries: Iterable<[string, unknown]>) =>
      Object.assign({}, ...Array.from(entries, ([name, value]) => ({ [name]: value }))),
  ],
  [
    String.prototype,
    'replaceAll',
    function replaceAll(this: string, find: string, replacement: string) {
      // The text is cut at every match and the pieces are joined again: "a-b-c" with "-" and "+"
      // gives "a", "b", "c", then "a+b+c".
      return this.split(find).join(replacement);
    },
  ],
  [window, 'queueMicrotask', (task: () => void) => void Promise.resolve().then(task)],
];

export function addMissingFunctions(): void {
  for (const [owner, name, value] of missing) {
    // A function that the web view has is kept, inherited ones included. Defined this way, an
    // addition stays out of `for...in` loops.
    if (!(name in owner)) Object.defineProperty(owner, name, { value, configurable: true, writable: true });
  }
}
