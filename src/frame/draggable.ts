/** Lets a button be moved out of the way of what it covers. A press that doesn't move it is a tap. */
import type { ObjectDirective } from 'vue';

/** The way that a press may stray, over both axes, without moving the button. */
const TOLERANCE = 5;

interface Point {
  x: number;
  y: number;
}

const pointOf = (event: MouseEvent | TouchEvent): Point => {
  const { clientX, clientY } = 'touches' in event ? event.touches[0]! : event;
  return { x: clientX, y: clientY };
};

const touch = { start: 'touchstart', move: 'touchmove', end: 'touchend' } as const;
const mouse = { start: 'mousedown', move: 'mousemove', end: 'mouseup' } as const;

const stop = (event: Event) => event.stopPropagation();

/** Keeps the click that follows the release of a mouse from counting. */
function dropClick(): void {
  document.addEventListener('click', stop, { capture: true, once: true });
  setTimeout(() => document.removeEventListener('click', stop, true));
}

function follow(
  button: HTMLElement,
  press: MouseEvent | TouchEvent,
  names: typeof touch | typeof mouse,
): void {
  press.preventDefault();
  const start = pointOf(press);
  const { left, top } = getComputedStyle(button);
  let hasMoved = false;

  const move = (event: Event) => {
    const { x, y } = pointOf(event as MouseEvent | TouchEvent);
    const way = { x: x - start.x, y: y - start.y };
    if (Math.abs(way.x) + Math.abs(way.y) <= TOLERANCE) return;
    hasMoved = true;
    button.style.left = `${parseFloat(left) + way.x}px`;
    button.style.top = `${parseFloat(top) + way.y}px`;
  };
  // The system may take a touch away, as when someone calls.
  const ends = [names.end, 'touchcancel'];
  const end = ({ type }: Event) => {
    document.removeEventListener(names.move, move);
    for (const name of ends) document.removeEventListener(name, end);
    // With its default action a touch has lost its click; a mouse sends one, also after a move.
    if (type === touch.end && !hasMoved) (press.target as HTMLElement).click();
    if (type === mouse.end && hasMoved) dropClick();
  };
  document.addEventListener(names.move, move);
  for (const name of ends) document.addEventListener(name, end);
}

export const vDraggable: ObjectDirective<HTMLElement, boolean> = {
  mounted(button, { value }) {
    if (!value) return;
    const names = 'ontouchstart' in window ? touch : mouse;
    button.addEventListener(names.start, (press) => follow(button, press, names), { passive: false });
  },
};
