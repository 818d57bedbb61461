import { deviceManager } from '../device/core/DeviceManager';
import { changeEach } from '../device/reports/listChanges';
import { mergeReported } from '../device/reports/mergeReported';
import { isPictureSourceType } from '../device/sources/sourceKinds';
import { OnOff } from '../foundation/enums/screen';
import { LayerSourceType } from '../foundation/enums/source';
import { DeviceStoreKey as Key } from '../foundation/stores/deviceStoreKey';
import type { Layers } from './changeLayers';

/**
 * Keeps the marks of pictures and live backgrounds that say whether a layer shows them. No report tells when that
 * changes, so it is worked out from the layers. Gives the function that ends this.
 */
export const followSourceUse = () => deviceManager.watchSection(Key.layerList, markUsedSources);

function markUsedSources(sn: string, layers: Layers = []): void {
  // A device that has left the project has no layers on this page. That does not mean that its pictures are unused.
  if (layers.length === 0 && !deviceManager.canLoad(sn)) return;
  const [pictures, backgrounds] = [new Set<number>(), new Set<number>()];
  for (const { enable, source } of layers) {
    const { sourceId, sourceType } = source.general;
    if (sourceType === LayerSourceType.liveBKG) backgrounds.add(sourceId);
    else if (enable && isPictureSourceType(sourceType)) pictures.add(sourceId);
  }

  deviceManager.deriveSection(sn, Key.pictureList, (list) =>
    changeEach(list, (picture) => mergeReported(picture, { used: pictures.has(picture.pictureId) })),
  );
  deviceManager.deriveSection(
    sn,
    Key.liveBkgSourceList,
    (list) =>
      list &&
      changeEach(list, (item) => mergeReported(item, { isUsed: backgrounds.has(item.id) ? OnOff.on : OnOff.off })),
  );
}
