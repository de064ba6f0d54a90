/** Runs in the form of a count before its own scripts: counts as a user does, and gives the times until it shows. */
const painted = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));

if (location.pathname.endsWith('/view/bill-check.html')) {
  /** Enters a quantity on the first line, and leaves the input: the line goes to the other tab. */
  window.enterCount = async () => {
    const input = document.querySelector('[aria-label="实盘数量"]');
    input.focus();
    await painted();
    const start = performance.now();
    input.value = '7';
    input.dispatchEvent(new InputEvent('input', { bubbles: true }));
    await painted();
    const typed = performance.now();
    input.blur();
    await painted();
    return [typed - start, performance.now() - typed];
  };

  /** Scans a product that is still to be counted. */
  window.scanCode = async (code) => {
    const tabs = document.querySelector('.tab-line');
    const changed = new Promise((resolve) => {
      const observer = new MutationObserver(() => {
        observer.disconnect();
        resolve();
      });
      observer.observe(tabs, { characterData: true, childList: true, subtree: true });
    });
    const start = performance.now();
    window.getResult(code);
    await changed;
    await painted();
    return performance.now() - start;
  };
}
