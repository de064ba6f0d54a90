/** How large the ring of a percentage is. */
export const ringSize = (scale = 1) => `${(info.IsIOS() ? 45 : 37) * scale}px`;
