/**
 * Runs in the form before its own scripts. Reports on the console when the form has become usable, and for every
 * key how long it took until the new total was painted.
 */
if (location.pathname.endsWith('/view/bill.html')) {
  const quantities = document.getElementsByClassName('stepper');
  const totals = document.getElementsByClassName('bar-price');
  let pressed = 0;
  let shown = '';

  const observer = new MutationObserver(() => {
    if (!quantities.length || !totals.length || totals[0].textContent === shown) return;
    const isFirst = !shown;
    shown = totals[0].textContent;
    requestAnimationFrame(() => {
      // The form has been painted when nothing is left to do, a key when the next task begins.
      if (isFirst)
        requestIdleCallback(() => console.debug('usable', performance.timeOrigin + performance.now()));
      else setTimeout(() => console.debug('key', performance.now() - pressed));
    });
  });
  observer.observe(document, { childList: true, characterData: true, subtree: true });
  addEventListener('keydown', ({ timeStamp }) => (pressed = timeStamp), { capture: true });
}

/** A page to read is usable when its cards have been painted and nothing is left to do. */
if (location.pathname.endsWith('/view/bill-detail.html')) {
  const cards = document.getElementsByClassName('report-card');
  const observer = new MutationObserver(() => {
    if (!cards.length) return;
    observer.disconnect();
    requestAnimationFrame(() =>
      requestIdleCallback(() => console.debug('usable', performance.timeOrigin + performance.now())),
    );
  });
  observer.observe(document, { childList: true, subtree: true });
}
