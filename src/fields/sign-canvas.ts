/** A surface to draw on with a finger, which remembers each stroke. */

/** A stroke that pauses for longer than this can be undone in parts. */
const PAUSE = 50;

interface Surface {
  /** The width of the line. */
  line: number;
  /** The place on the canvas, where a finger touches the screen. */
  place(touch: PointerEvent, canvas: HTMLCanvasElement): [x: number, y: number];
  touched(): void;
  drawn(): void;
  /** A snapshot was taken. */
  changed?(): void;
}

export class SignCanvas {
  /** What the canvas has shown, the oldest first. A snapshot may have the size of another canvas. */
  snapshots: ImageData[] = [];
  private readonly context: CanvasRenderingContext2D;
  private pause = 0;

  constructor(
    readonly canvas: HTMLCanvasElement,
    private readonly surface: Surface,
  ) {
    this.context = canvas.getContext('2d', { willReadFrequently: true })!;
    this.clear();
  }

  /** Fills the canvas with white, which is all that it remembers then. */
  clear(): void {
    clearTimeout(this.pause);
    this.pause = 0;
    const { width, height } = this.canvas;
    this.context.fillStyle = '#fff';
    this.context.fillRect(0, 0, width, height);
    this.snapshots = [this.read()];
  }

  private read(): ImageData {
    return this.context.getImageData(0, 0, this.canvas.width, this.canvas.height);
  }

  get isSigned(): boolean {
    return this.snapshots.length > 1;
  }

  begin(touch: PointerEvent): void {
    // The hand may rest on the screen.
    if (!touch.isPrimary) return;
    const { canvas, context, surface } = this;
    canvas.setPointerCapture(touch.pointerId);
    context.strokeStyle = '#000';
    context.lineWidth = surface.line;
    context.lineCap = context.lineJoin = 'round';
    context.beginPath();
    context.moveTo(...surface.place(touch, canvas));
    surface.touched();
  }

  move(touch: PointerEvent): void {
    if (!this.canvas.hasPointerCapture(touch.pointerId)) return;
    const { context, surface, canvas } = this;
    const point = surface.place(touch, canvas);
    context.lineTo(...point);
    context.stroke();
    // Drawn again with each further piece, a line would lose its smooth edge.
    context.beginPath();
    context.moveTo(...point);
    surface.drawn();
    clearTimeout(this.pause);
    this.pause = window.setTimeout(() => this.remember(), PAUSE);
  }

  /** Takes the snapshot that is due after a line. */
  remember(): void {
    if (!this.pause) return;
    clearTimeout(this.pause);
    this.pause = 0;
    this.snapshots.push(this.read());
    this.surface.changed?.();
  }

  /** Goes on with the snapshots of another canvas; the last one is shown in this one's size. */
  takeOver({ snapshots }: SignCanvas): void {
    this.snapshots = [...snapshots];
    this.snapshots.push(this.show(this.snapshots.pop()!));
  }

  undo(): void {
    if (!this.isSigned) return;
    this.snapshots.pop();
    this.show(this.snapshots[this.snapshots.length - 1]!);
  }

  private show(snapshot: ImageData): ImageData {
    const { width, height } = this.canvas;
    const scaled = bilinearInterpolation(snapshot, width, height);
    this.context.putImageData(scaled, 0, 0);
    return scaled;
  }
}

/** A snapshot in another size: each pixel is mixed of the four that lie around its place. */
export function bilinearInterpolation(source: ImageData, width: number, height: number): ImageData {
  if (source.width === width && source.height === height) return source;
  const target = new ImageData(width, height);
  const { data } = source;
  for (let y = 0; y < height; y++) {
    const sy = (y * source.height) / height;
    const y1 = Math.floor(sy);
    const dy = sy - y1;
    const upper = y1 * source.width;
    const lower = Math.min(Math.ceil(sy), source.height - 1) * source.width;
    for (let x = 0; x < width; x++) {
      const sx = (x * source.width) / width;
      const x1 = Math.floor(sx);
      const dx = sx - x1;
      const x2 = Math.min(Math.ceil(sx), source.width - 1);
      for (let channel = 0; channel < 4; channel++) {
        const at = (place: number) => data[place * 4 + channel]!;
        const top = at(upper + x1) * (1 - dx) + at(upper + x2) * dx;
        const bottom = at(lower + x1) * (1 - dx) + at(lower + x2) * dx;
        target.data[(y * width + x) * 4 + channel] = top * (1 - dy) + bottom * dy;
      }
    }
  }
  return target;
}
