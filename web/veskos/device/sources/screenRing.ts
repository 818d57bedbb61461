import type { LayerRecord } from '../../foundation/types/layer';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import { isScreenSource } from './sourceKinds';

/**
 * The guids of the screens whose picture is in this one's, also by way of others, among the screens and layers of one
 * device. Previews count, since one take puts them on air.
 */
export function listScreensShownIn(guid: string, screens: readonly DeviceScreenInfo[], layers: readonly LayerRecord[]) {
  const reached = new Set([guid]);
  for (const viewer of reached) {
    for (const { enable, layerIdObj, source } of layers) {
      if (!enable || layerIdObj.screenGuid !== viewer || !isScreenSource(source.general.sourceType)) continue;
      const shown = screens.find(({ screenId }) => screenId === source.general.sourceId);
      if (shown) reached.add(shown.guid);
    }
  }
  return [...reached].slice(1);
}
