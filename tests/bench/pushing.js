/** Runs in the schedule before its own scripts: pushes the calendar as a finger does, and gives the times until it shows. */
const painted = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));

if (location.pathname.endsWith('/schedule-management.html')) {
  const timeOf = async (type, clientX) => {
    const target = document.querySelector('.calendar-window');
    const finger = new Touch({ identifier: 1, target, clientX, clientY: 200 });
    const touches = type === 'touchend' ? [] : [finger];
    const start = performance.now();
    target.dispatchEvent(new TouchEvent(type, { touches, changedTouches: [finger], bubbles: true }));
    await painted();
    return performance.now() - start;
  };

  /** To the next month, or back: the time of each movement, and that of the step once the finger has left. */
  window.pushCalendar = async (way) => {
    const moves = [];
    await timeOf('touchstart', 200);
    for (let px = 10; px <= 100; px += 10) moves.push(await timeOf('touchmove', 200 - way * px));
    return [moves, await timeOf('touchend', 200 - way * 100)];
  };
}
