/** The colours to choose from, in ten columns of three shades. They are for the show, so no theme changes them. */
export const COLOR_PALETTE: readonly (readonly string[])[] = [
  ['#FFFFFF', '#CCCCCC', '#999999'],
  ['#666666', '#333333', '#000000'],
  ['#BDC4CD', '#758294', '#2C4363'],
  ['#BAE0FF', '#69B1FF', '#1677FF'],
  ['#D6E4FF', '#85A5FF', '#2F54EB'],
  ['#EFDBFF', '#B37FEB', '#722ED1'],
  ['#FFCCC7', '#FF7875', '#F5222D'],
  ['#FFE7BA', '#FFC069', '#FA8C16'],
  ['#FFF1B8', '#FFD666', '#FAAD14'],
  ['#D9F7BE', '#95DE64', '#52C41A'],
];
