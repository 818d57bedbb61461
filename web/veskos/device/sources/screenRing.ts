import { LayerSourceType } from '../../foundation/enums/source';
import {
  readDeviceLayerList,
  readDeviceLiveBkgSourceList,
  readDeviceScreenList,
} from '../../foundation/stores/readDeviceSections';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { SourceReference } from '../../foundation/types/layer';
import { isScreenSource } from './sourceKinds';

/** Lists the screens of a device that a source shows by itself. A live background may show several. */
function listScreensIn(sn: string, { sourceId, sourceType }: SourceReference): string[] {
  if (sourceType === LayerSourceType.liveBKG) {
    const item = readDeviceLiveBkgSourceList(sn).find(({ id }) => id === sourceId);
    return (item?.sourceList ?? []).flatMap(({ id, type }) => listScreensIn(sn, { sourceId: id, sourceType: type }));
  }
  const shown = isScreenSource(sourceType) && readDeviceScreenList(sn).find(({ screenId }) => screenId === sourceId);
  return shown ? [shown.guid] : [];
}

/**
 * Whether a screen can be seen in this source already, directly or within other screens. It must not show the source in
 * turn, or its picture would contain itself. Layers of the preview count as well, since one take puts them on air.
 */
export function closesScreenRing({ sn, ...source }: OnDevice<SourceReference>, guid: string): boolean {
  const layers = readDeviceLayerList(sn);
  const reached = new Set(listScreensIn(sn, source));
  for (const viewer of reached) {
    for (const { enable, layerIdObj, source: shown } of layers) {
      if (!enable || layerIdObj.screenGuid !== viewer) continue;
      for (const next of listScreensIn(sn, shown.general)) reached.add(next);
    }
  }
  return reached.has(guid);
}
