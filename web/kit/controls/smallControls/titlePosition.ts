/** Where a slider has its title. */
export enum TitlePosition {
  top = 'top',
  left = 'left',
}
