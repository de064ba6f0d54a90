export const english = {
  人: 'people',
  通讯录: 'Address book',
};
