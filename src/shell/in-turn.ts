/**
 * Makes a function that runs tasks of one kind, such as the posts of a scan, one after the other. A task starts when
 * the one before has ended, well or not.
 */
export function inTurn() {
  let last: Promise<unknown> = Promise.resolve();

  return function run<Result>(task: () => Promise<Result>): Promise<Result> {
    const result = last.then(task);
    last = result.catch(() => {});
    return result;
  };
}
