import type { DataChangeManager } from '../DataChangeManager';
import { getPictureKey, type PanelPicture, PICTURE_TABS, toPanelPictureRecords } from '../payload/inputRecords';
import { changeShownSources } from './inputs';
import type { Reporter } from './reporter';

export function pictureChangeNameTag(
  manager: DataChangeManager,
  { pictureId, name }: { pictureId: number; name: string },
  { sn }: Reporter,
): void {
  changeShownSources(manager, sn, PICTURE_TABS, (records) =>
    records.map((record) => (record.id === pictureId ? { ...record, name } : record)),
  );
}

export function pictureDeleteTag(
  manager: DataChangeManager,
  items: readonly { pictureId: number }[],
  { sn }: Reporter,
): void {
  changeShownSources(manager, sn, PICTURE_TABS, (records) =>
    records.filter(({ id }) => !items.some(({ pictureId }) => pictureId === id)),
  );
}

/**
 * The newest picture comes first, on each tab that shows its kind. Some devices report only its id, and then the page
 * sends the picture once it has read it.
 */
export function pictureImportTag(
  manager: DataChangeManager,
  picture: PanelPicture | Pick<PanelPicture, 'pictureId'>,
  { sn }: Reporter,
): void {
  const { state } = manager;
  const key = getPictureKey({ deviceSn: sn, id: picture.pictureId });
  state.importedPictures = [key, ...state.importedPictures.filter((other) => other !== key)];
  if (!('pictureObj' in picture)) {
    manager.startDataChange();
    return;
  }
  changeShownSources(manager, sn, PICTURE_TABS, (records) => [
    ...toPanelPictureRecords(sn, [picture], manager.model.getSignalType()),
    ...records.filter(({ id }) => id !== picture.pictureId),
  ]);
}
