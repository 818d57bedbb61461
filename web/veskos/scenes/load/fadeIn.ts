import { isEqual } from '../../../common/isEqual';
import { getScreenLayers } from '../../device/layerRules/layerLookup';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { useEditorStore } from '../../layers/layerEditorStore';
import { TakePictures, timedFromNow } from '../switching/takePictures';
import type { LayerTravel } from '../switching/transitions';
import type { PresetLoad } from './PresetLoad';

/** Lets a load into the programme fade in there until it is over, since its layers are drawn at once. */
export function fadeIn(
  { guids, outcome }: PresetLoad,
  fadeMs: number,
  readTravels: () => readonly LayerTravel[],
): void {
  const pictures = new TakePictures();
  const stopWatching = useEditorStore.subscribe(({ layerList }, before) => {
    if (layerList === before.layerList) return;
    // Elsewhere a change, such as an edit on air, shows at once.
    for (const guid of guids) {
      const outgoing = getScreenLayers(guid, before.layerList, [RegionFlag.PGM]);
      const incoming = getScreenLayers(guid, layerList, [RegionFlag.PGM]);
      if (isEqual(outgoing, incoming)) continue;
      pictures.show(guid, {
        outgoing,
        timing: timedFromNow(fadeMs),
        ...pictures.get(guid),
        incoming,
        travels: readTravels(),
      });
    }
  });
  void outcome.then(() => {
    stopWatching();
    pictures.clear();
  });
}
