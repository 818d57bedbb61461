import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { isLoadable } from '../../device/presets/presetList';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { layerEditsSettled } from '../../layers/actions/editsUnderWay';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findPreset } from '../list/presets';
import { say } from '../switching/switchObstacles';
import { Turn } from '../switching/Turn';
import { asItIs, type Explain, tellObstacle } from '../switching/tellOperator';
import { carryOutLoad } from './carryOutLoad';
import {
  findBusyObstacle,
  findLoadObstacle,
  findPressObstacle,
  findQueueObstacle,
  getLoadTarget,
  toPresetLoad,
} from './loadObstacles';
import { sceneLoadScheduler, sceneLoadTasksAtom, takesPlaceOf } from './SceneLoadScheduler';

const listShares = (serial: number) => findPreset(serial)?.sceneInfoList.filter(isLoadable) ?? [];

/**
 * Loads into the region that is the target at this moment. True when all devices have done it. The operator has been
 * told of anything else, but for a load that a newer one has replaced. At a desk the eyes are not on the list, so
 * `explain` can add to each reason which preset it is about.
 */
export async function loadPresetFromList(serial: number, explain: Explain = asItIs): Promise<boolean> {
  const { loadToState } = useEditorStore.getState();
  const region = getLoadTarget(useDeviceListStore.getState().deviceList, loadToState);
  const chosen = listShares(serial);
  if (tellObstacle(findPressObstacle(chosen, region), explain)) return false;

  const wanted = toPresetLoad(serial, chosen, region);
  const { active, pending } = sceneLoadTasksAtom.get();
  const isRunning = active?.serial === serial && active.region === region;
  if (isRunning && (!pending || takesPlaceOf(wanted, pending))) {
    sceneLoadScheduler.dropPendingTask();
    return false;
  }
  if (tellObstacle(findQueueObstacle(wanted), explain)) return false;

  // From the press on its screens take no edit and no switch: a take must not overtake its preset.
  const turn = new Turn(ScreenLoadingType.load, wanted.guids);
  async function load(isStale: () => boolean): Promise<boolean> {
    const [areEditsSettled] = await Promise.all([layerEditsSettled(chosen.map(({ sn }) => sn)), turn.comes()]);
    if (isStale() || turn.isOver) return false;
    const shares = listShares(serial);
    const isReplaced = shares.length !== chosen.length || shares.some(({ guid }, at) => guid !== chosen[at]?.guid);
    const obstacle =
      say('preset-gone', isReplaced) ??
      findLoadObstacle(shares, region) ??
      findBusyObstacle(shares) ??
      say('preset-edits-unanswered', !areEditsSettled);
    return !tellObstacle(obstacle, explain) && carryOutLoad(shares, region, explain);
  }

  let isLoaded = false;
  const run = async (isStale: () => boolean) => {
    isLoaded = await load(isStale);
  };
  sceneLoadScheduler.enqueueTask({ ...wanted, run, onEnd: () => turn.finish(isLoaded) });
  return turn.outcome;
}
