/**
 * What the page on display uses to choose a removable disk. The desk's disk controls work on these, whichever page has
 * set them last.
 */
export interface UDiskRefs {
  panelUDiskListStore: unknown;
  uDiskModalParams: unknown;
  selectUDiskPathList: unknown;
  showUDiskModal: unknown;
  pageControlsUdisk: unknown;
}

export const uDiskRefs: Partial<UDiskRefs> = {};

export function setUDiskRefs(refs?: UDiskRefs): void {
  if (!refs) return;
  const { panelUDiskListStore, uDiskModalParams, selectUDiskPathList, showUDiskModal, pageControlsUdisk } = refs;
  Object.assign(uDiskRefs, {
    panelUDiskListStore,
    uDiskModalParams,
    selectUDiskPathList,
    showUDiskModal,
    pageControlsUdisk,
  });
}
