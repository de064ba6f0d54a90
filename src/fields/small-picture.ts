/** Scales pictures down. They come side by side, but only one at a time stands in memory in its full size. */
let last: Promise<unknown> = Promise.resolve();

/** Fills a square canvas with the middle of a picture; fails when there is none at the address. */
export async function drawSmall(canvas: HTMLCanvasElement, address: string): Promise<void> {
  const picture = await load(address);
  const drawn = last.then(() => draw(canvas, picture));
  last = drawn.catch(() => {});
  return drawn;
}

function load(address: string): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const picture = new Image();
    picture.addEventListener('load', () => resolve(picture));
    picture.addEventListener('error', reject);
    picture.src = address;
  });
}

async function draw(canvas: HTMLCanvasElement, picture: HTMLImageElement): Promise<void> {
  await picture.decode();
  // In a group that isn't shown yet, the canvas has no width.
  const shown = canvas.clientWidth || document.documentElement.clientWidth / 4;
  const side = Math.round(shown * window.devicePixelRatio);
  canvas.width = canvas.height = side;
  const { naturalWidth, naturalHeight } = picture;
  const scale = side / Math.min(naturalWidth, naturalHeight);
  const width = naturalWidth * scale;
  const height = naturalHeight * scale;
  const context = canvas.getContext('2d')!;
  context.imageSmoothingQuality = 'high';
  context.drawImage(picture, (side - width) / 2, (side - height) / 2, width, height);
}
