/** Scales pictures down. One after the other, so that only one at a time stands in memory in its full size. */
let last: Promise<unknown> = Promise.resolve();

/** Fills a square canvas with the middle of a picture; fails when there is none at the address. */
export function drawSmall(canvas: HTMLCanvasElement, address: string): Promise<void> {
  const drawn = last.then(() => draw(canvas, address));
  last = drawn.catch(() => {});
  return drawn;
}

async function draw(canvas: HTMLCanvasElement, address: string): Promise<void> {
  const picture = new Image();
  picture.src = address;
  await picture.decode();
  const side = Math.round(canvas.clientWidth * window.devicePixelRatio);
  canvas.width = canvas.height = side;
  const { naturalWidth, naturalHeight } = picture;
  const scale = side / Math.min(naturalWidth, naturalHeight);
  const width = naturalWidth * scale;
  const height = naturalHeight * scale;
  const context = canvas.getContext('2d')!;
  context.imageSmoothingQuality = 'high';
  context.drawImage(picture, (side - width) / 2, (side - height) / 2, width, height);
}
