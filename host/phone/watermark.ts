/** A photo of the place with who took it, and when, written into its corner. */
export async function withWatermark(photo: File, userName: string): Promise<File> {
  const picture = await createImageBitmap(photo);
  const { width, height } = picture;
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext('2d')!;
  context.drawImage(picture, 0, 0);
  // A photo of 3200 by 2400 gets letters of 100 px, as far from the left edge.
  const size = Math.max(width, height) / 32;
  context.font = `${size}px sans-serif`;
  context.fillStyle = '#fff';
  context.shadowBlur = size / 4;
  context.shadowColor = '#000';
  const lines = [userName, new Date().toLocaleString('zh-CN', { hour12: false })];
  // The baselines lie 2.4 and 1 sizes above the bottom: at 2160 and 2300 in that photo, the name
  // over the time.
  lines.forEach((line, place) => context.fillText(line, size, height - size * (2.4 - 1.4 * place)));
  return new File([await canvas.convertToBlob({ type: photo.type })], photo.name, { type: photo.type });
}
