import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { isLoadable, listPresetScreenGuids } from '../../device/presets/presetList';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { layerEditsSettled } from '../../layers/actions/editsUnderWay';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findPreset } from '../list/presets';
import { say } from '../switching/switchObstacles';
import { tellObstacle } from '../switching/tellOperator';
import { carryOutLoad } from './carryOutLoad';
import { findBusyObstacle, findLoadObstacle, getLoadTarget } from './loadObstacles';
import { sceneLoadScheduler, sceneLoadTasksAtom } from './SceneLoadScheduler';

/** Beyond the effect of the load before it. Later than that, a change on air would come as a surprise. */
const LONGEST_WAIT_FOR_AIR_MS = 5000;

const listShares = (serial: number) => findPreset(serial)?.sceneInfoList.filter(isLoadable) ?? [];

/**
 * Loads into the region that is the target at this moment. True when all devices have done it. The operator has been
 * told of anything else, but for a load that a newer one has replaced.
 */
export async function loadPresetFromList(serial: number): Promise<boolean> {
  const { loadToState, switchEffect } = useEditorStore.getState();
  const region = getLoadTarget(useDeviceListStore.getState().deviceList, loadToState);
  const chosen = listShares(serial);
  if (tellObstacle(findLoadObstacle(chosen, region))) return false;

  const { active } = sceneLoadTasksAtom.get();
  // Refused now, it cannot stand in the way of the take that came before it.
  if (!active && tellObstacle(findBusyObstacle(chosen))) return false;
  if (active?.serial === serial && active.region === region) {
    sceneLoadScheduler.dropPendingTask();
    return false;
  }

  const dueByMs = performance.now() + switchEffect.time + LONGEST_WAIT_FOR_AIR_MS;
  async function load(isStale: () => boolean): Promise<boolean> {
    const areEditsSettled = await layerEditsSettled();
    if (isStale()) return false;
    const shares = listShares(serial);
    const isLate = region === RegionFlag.PGM && performance.now() > dueByMs;
    const isReplaced = shares.length !== chosen.length || shares.some(({ guid }, at) => guid !== chosen[at]?.guid);
    const obstacle =
      say('preset-gone', isReplaced) ??
      findLoadObstacle(shares, region) ??
      findBusyObstacle(shares) ??
      say('preset-edits-unanswered', !areEditsSettled) ??
      say('preset-load-device-busy-tips', isLate);
    return !tellObstacle(obstacle) && carryOutLoad(shares, region);
  }

  return new Promise((resolve) => {
    let isLoaded = false;
    const run = async (isStale: () => boolean) => {
      isLoaded = await load(isStale);
    };
    const guids = listPresetScreenGuids(chosen);
    sceneLoadScheduler.enqueueTask({ serial, region, guids, run, onEnd: () => resolve(isLoaded) });
  });
}
