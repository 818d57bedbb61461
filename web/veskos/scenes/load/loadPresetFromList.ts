import { isEqual } from '../../../common/isEqual';
import { isLoadable, listPresetScreenGuids } from '../../device/presets/presetList';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { findUnseenChange, regionsOf } from '../../layers/actions/changeBegins';
import { layerEditsSettled } from '../../layers/actions/editsUnderWay';
import { readChoice } from '../../screens/model/screenSelection';
import { isBeingSaved, notePreset } from '../list/notePreset';
import { findPreset } from '../list/presets';
import { openNote } from '../switching/actionNotes';
import { coversSettled } from '../switching/covers';
import { noteLook } from '../switching/noteLook';
import { say } from '../switching/switchObstacles';
import { asItIs, describeAhead, type Explain, noteWait, tellObstacle } from '../switching/tellOperator';
import { carryOutLoad } from './carryOutLoad';
import {
  findBusyObstacle,
  findLoadObstacle,
  findPressObstacle,
  findQueueObstacle,
  readLoadTarget,
  takesPlaceOf,
  toWanted,
} from './loadObstacles';
import { listLoads, PresetLoad } from './PresetLoad';

const listShares = (serial: number) => findPreset(serial)?.sceneInfoList.filter(isLoadable) ?? [];

/**
 * Loads into the region that is the target at this moment. True when all devices have done it. The operator has been
 * told of anything else, but for a load that a newer one has replaced. At a desk the eyes are not on the list, so
 * `explain` can add to each reason which preset it is about, and its key has shown shares of its own.
 */
export async function loadPresetFromList(
  serial: number,
  explain: Explain = asItIs,
  shownGuids?: readonly string[],
): Promise<boolean> {
  const region = readLoadTarget();
  const chosen = listShares(serial);
  const wanted = toWanted(serial, chosen, region);
  // The look that is to go must be the one that was seen, and a click means the preset that stood there.
  const unseen =
    findUnseenChange(['load target', ...regionsOf(wanted.guids, [region])]) ??
    (shownGuids ? undefined : findUnseenChange(['list of presets']));
  if (tellObstacle(unseen ?? findPressObstacle(chosen, region), explain)) return false;

  const [running, ...waiting] = listLoads();
  // After a save over it, the press means what that brings.
  const isRunning = running?.wanted.serial === serial && running.wanted.region === region && !isBeingSaved(serial);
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

  // From the press on, its screens take no edit and no switch: a take must not overtake its preset.
  const hasChosenSince = findUnseenChange(['chosen screens']) !== undefined;
  const load = new PresetLoad(wanted, !hasChosenSince && readChoice()).hold(wanted.guids);
  const isReplaced = notePreset(serial, shownGuids);
  // What such a preset leaves on a screen must be what was there at the press.
  const findLookObstacle = wanted.isRelative ? noteLook(load, wanted.guids, [region]) : undefined;
  const notes = openNote('load', findPreset(serial)?.name ?? '');
  const endWaiting = noteWait(notes, () => describeAhead(load));
  void load.outcome.then(endWaiting);
  let isLoaded = false;
  try {
    const edits = layerEditsSettled(
      chosen.map(({ sn }) => sn),
      wanted.guids,
    );
    const covers = region === RegionFlag.PVW || coversSettled(wanted.guids);
    const hasCome = (await load.comes(Promise.all([edits, covers, isReplaced()]))) !== undefined;
    const lookObstacle = hasCome ? await findLookObstacle?.() : undefined;
    endWaiting();
    if (load.isOver) return false;
    const shares = listShares(serial);
    const isOther = async () =>
      (await isReplaced()) || shares.length !== chosen.length || !isEqual(listPresetScreenGuids(shares), wanted.guids);
    const obstacle =
      say('preset-load-device-busy-tips', !hasCome) ??
      say('preset-gone', await isOther()) ??
      findLoadObstacle(shares, region) ??
      findBusyObstacle(shares) ??
      say('preset-edits-unanswered', !(await edits) || !(await covers)) ??
      lookObstacle ??
      say('preset-load-device-busy-tips', load.isLate);
    isLoaded = !tellObstacle(obstacle, explain) && (await carryOutLoad(load, shares, notes, explain));
    return isLoaded;
  } finally {
    load.finish(isLoaded);
  }
}
