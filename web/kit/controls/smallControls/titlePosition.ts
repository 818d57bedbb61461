/** Where a slider with a title puts it. */
export enum TitlePosition {
  top = 'top',
  left = 'left',
}
