import { isEqual } from '../../../common/isEqual';
import { getScreenLayers } from '../../device/layerRules/layerLookup';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { SceneSettingOption } from '../../foundation/enums/editor';
import { stopAll } from '../../foundation/utils/stopAll';
import { useEditorStore } from '../../layers/layerEditorStore';
import { sceneLoadScheduler } from '../load/SceneLoadScheduler';
import { durationOf, TakePictures, timedFromNow } from './takePictures';

/** A preset that loads into the programme is drawn at once. This lets it fade in. Gives the function that ends it. */
export function followProgrammeLoads(): () => void {
  const pictures = new TakePictures();
  const stopWatching = useEditorStore.subscribe((now, before) => {
    if (before.isPgmSceneLoading && !now.isPgmSceneLoading) pictures.clear();
    if (!now.isPgmSceneLoading || now.layerList === before.layerList) return;
    const durationMs = durationOf(now.switchEffect);
    if (durationMs === 0 || now.sceneSettingCheckbox.includes(SceneSettingOption.takeSpecialEffects)) return;

    const travels = sceneLoadScheduler.latestIntent?.travels;
    for (const { guid } of now.screenListModel) {
      const outgoing = getScreenLayers(guid, before.layerList, [RegionFlag.PGM]);
      const incoming = getScreenLayers(guid, now.layerList, [RegionFlag.PGM]);
      if (isEqual(outgoing, incoming)) continue;
      pictures.show(guid, { outgoing, timing: timedFromNow(durationMs), ...pictures.get(guid), incoming, travels });
    }
  });
  return stopAll(stopWatching, () => pictures.clear());
}
