import { isEqual } from '../../../common/isEqual';
import { getScreenLayers } from '../../device/layerRules/layerLookup';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { stopAll } from '../../foundation/utils/stopAll';
import { useEditorStore } from '../../layers/layerEditorStore';
import { sceneLoadScheduler, sceneLoadTasksAtom } from '../load/SceneLoadScheduler';
import { TakePictures, timedFromNow } from './takePictures';

/**
 * Lets a preset that this page loads into the programme fade in there, since its layers are drawn at once. Gives the
 * function that ends it.
 */
export function followProgrammeLoads(): () => void {
  const pictures = new TakePictures();
  const stopWatching = useEditorStore.subscribe((now, before) => {
    if (before.isPgmSceneLoading && !now.isPgmSceneLoading) pictures.clear();
    if (!now.isPgmSceneLoading || now.layerList === before.layerList) return;
    const { fadeMs = 0, travels } = sceneLoadScheduler.latestIntent ?? {};
    if (fadeMs === 0) return;

    // Elsewhere a change, such as an edit on air, shows at once.
    for (const guid of sceneLoadTasksAtom.get().active?.guids ?? []) {
      const outgoing = getScreenLayers(guid, before.layerList, [RegionFlag.PGM]);
      const incoming = getScreenLayers(guid, now.layerList, [RegionFlag.PGM]);
      if (isEqual(outgoing, incoming)) continue;
      pictures.show(guid, { outgoing, timing: timedFromNow(fadeMs), ...pictures.get(guid), incoming, travels });
    }
  });
  return stopAll(stopWatching, () => pictures.clear());
}
