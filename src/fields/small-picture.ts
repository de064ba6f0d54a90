/** Scales pictures down. They come side by side, but only one at a time is read. */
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

/** From this many pixels on, a picture is a photo. Drawings without a size of their own have fewer. */
const PHOTO = 1e6;

/** A photo is scaled while it is read, so that it doesn't stay in memory in its full size. */
async function readSmall(
  picture: HTMLImageElement,
  resizeWidth: number,
  resizeHeight: number,
): Promise<HTMLImageElement | ImageBitmap> {
  if (picture.naturalWidth * picture.naturalHeight > PHOTO) {
    try {
      return await createImageBitmap(picture, { resizeWidth, resizeHeight, resizeQuality: 'high' });
    } catch {
      // Not every browser can do that, and not with every picture.
    }
  }
  await picture.decode();
  return picture;
}

async function draw(canvas: HTMLCanvasElement, picture: HTMLImageElement): Promise<void> {
  // In a group that isn't shown yet, the canvas has no width.
  const shown = canvas.clientWidth || document.documentElement.clientWidth / 4;
  const side = Math.round(shown * window.devicePixelRatio);
  const { naturalWidth, naturalHeight } = picture;
  const scale = side / Math.min(naturalWidth, naturalHeight);
  const width = Math.round(naturalWidth * scale);
  const height = Math.round(naturalHeight * scale);
  const small = await readSmall(picture, width, height);
  canvas.width = canvas.height = side;
  const context = canvas.getContext('2d')!;
  context.imageSmoothingQuality = 'high';
  context.drawImage(small, Math.round((side - width) / 2), Math.round((side - height) / 2), width, height);
  if ('close' in small) small.close();
}
