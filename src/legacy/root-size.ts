/** The unit of older pages: their screen is 6.4 rem wide, up to 640 px. */
export function fitRootSize(): void {
  const root = document.documentElement;
  const fit = () => {
    if (root.clientWidth) root.style.fontSize = `${Math.min(root.clientWidth, 640) / 6.4}px`;
  };
  document.addEventListener('DOMContentLoaded', fit);
  window.addEventListener('onorientationchange' in window ? 'orientationchange' : 'resize', fit);
}
