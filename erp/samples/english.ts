export const english = {
  快递单号: 'Parcel number',
};
