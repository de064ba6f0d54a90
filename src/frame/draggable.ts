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

function follow(
  button: HTMLElement,
  press: MouseEvent | TouchEvent,
  names: { move: string; end: string },
): void {
  press.preventDefault();
  const start = pointOf(press);
  const { offsetLeft, offsetTop } = button;
  let hasMoved = false;

  const move = (event: Event) => {
    const { x, y } = pointOf(event as MouseEvent | TouchEvent);
    const way = { x: x - start.x, y: y - start.y };
    if (Math.abs(way.x) + Math.abs(way.y) <= TOLERANCE) return;
    hasMoved = true;
    button.style.left = `${offsetLeft + way.x}px`;
    button.style.top = `${offsetTop + way.y}px`;
  };
  const end = () => {
    document.removeEventListener(names.move, move);
    document.removeEventListener(names.end, end);
    if (!hasMoved) (press.target as HTMLElement).click();
  };
  document.addEventListener(names.move, move);
  document.addEventListener(names.end, end);
}

export const vDraggable: ObjectDirective<HTMLElement, boolean> = {
  mounted(button, { value }) {
    if (!value) return;
    const isTouch = 'ontouchstart' in window;
    const names = isTouch ? { move: 'touchmove', end: 'touchend' } : { move: 'mousemove', end: 'mouseup' };
    button.addEventListener(isTouch ? 'touchstart' : 'mousedown', (press) => follow(button, press, names), {
      passive: false,
    });
  },
};
