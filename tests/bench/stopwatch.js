/**
 * Runs in the form before its own scripts. Notes when the form became usable, and for every key how long it took
 * until the new total was painted.
 */
if (location.pathname.endsWith('/view/bill.html')) {
  const times = { usable: 0, keys: [] };
  window.stopwatch = times;
  const quantities = document.getElementsByClassName('stepper');
  const totals = document.getElementsByClassName('bar-price');

  const awaitForm = () => {
    if (!quantities.length || !totals.length) requestAnimationFrame(awaitForm);
    // It has been painted then, and nothing is left to do.
    else requestIdleCallback(() => (times.usable = performance.timeOrigin + performance.now()));
  };
  requestAnimationFrame(awaitForm);

  const timeKey = ({ timeStamp }) => {
    const before = totals[0].textContent;
    const awaitTotal = () => {
      if (totals[0].textContent === before) requestAnimationFrame(awaitTotal);
      // A new task begins when this picture is painted.
      else setTimeout(() => times.keys.push(performance.now() - timeStamp));
    };
    requestAnimationFrame(awaitTotal);
  };
  addEventListener('keydown', timeKey, { capture: true });
}
