import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { isLoadable } from '../../device/presets/presetList';
import { layerEditsSettled } from '../../layers/actions/editsUnderWay';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findPreset } from '../list/presets';
import { say } from '../switching/switchObstacles';
import { asItIs, type Explain, tellObstacle } from '../switching/tellOperator';
import { carryOutLoad } from './carryOutLoad';
import {
  findBusyObstacle,
  findLoadObstacle,
  findPressObstacle,
  findQueueObstacle,
  getLoadTarget,
  takesPlaceOf,
  toWanted,
} from './loadObstacles';
import { listLoads, PresetLoad } from './PresetLoad';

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

  const wanted = toWanted(serial, chosen, region);
  const [running, ...waiting] = listLoads();
  const isRunning = running?.wanted.serial === serial && running.wanted.region === region;
  // What waits for other screens leaves this preset where it is.
  const newer = waiting.filter(
    (load) => load.wanted.region === region && load.wanted.guids.some((guid) => wanted.guids.includes(guid)),
  );
  if (isRunning && newer.every((load) => takesPlaceOf(wanted, load.wanted))) {
    for (const load of newer) load.finish(false);
    return false;
  }
  if (tellObstacle(findQueueObstacle(region), explain)) return false;
  for (const older of listLoads()) if (older.seq === 0 && takesPlaceOf(wanted, older.wanted)) older.finish(false);

  // From the press on its screens take no edit and no switch: a take must not overtake its preset.
  const load = new PresetLoad(wanted).hold(wanted.guids);
  let isLoaded = false;
  try {
    const edits = layerEditsSettled(chosen.map(({ sn }) => sn));
    const hasCome = (await load.comes(edits)) !== undefined;
    if (load.isOver) return false;
    const shares = listShares(serial);
    const isReplaced = shares.length !== chosen.length || shares.some(({ guid }, at) => guid !== chosen[at]?.guid);
    const obstacle =
      say('preset-load-device-busy-tips', !hasCome) ??
      say('preset-gone', isReplaced) ??
      findLoadObstacle(shares, region) ??
      findBusyObstacle(shares) ??
      say('preset-edits-unanswered', !(await edits));
    isLoaded = !tellObstacle(obstacle, explain) && (await carryOutLoad(load, shares, explain));
    return isLoaded;
  } finally {
    load.finish(isLoaded);
  }
}
