import type { LayerRecord } from '../../foundation/types/layer';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import { isScreenSource } from './sourceKinds';

/**
 * Lists the screens that can be seen in the picture of this screen, directly or within another screen. None of them may
 * show this screen in turn, or the picture would contain itself. Layers of the preview count as well, since one take
 * puts them on air. All screens and layers are those of one device.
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
