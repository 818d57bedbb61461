import { isEqual } from '../../../common/isEqual';
import { listAwaitedDevices } from '../../device/core/awaitedDevices';
import { untilShown } from '../../device/core/confirmOnDevices';
import { isLoadable, listPresetScreenGuids } from '../../device/presets/presetList';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { afterBatch } from '../../foundation/stores/changeBatch';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { isBeingSaved, notePreset } from '../list/notePreset';
import { findPreset } from '../list/presets';
import { openNote } from '../switching/actionNotes';
import { followOwn } from '../switching/followOwn';
import { say } from '../switching/switchObstacles';
import { canFollow, devicesOf, findScreens } from '../switching/switchTargets';
import { listTurns } from '../switching/Turn';
import { askOthersTBar } from '../switching/tbarState';
import { asItIs, describeAhead, type Explain, noteWait, tellObstacle } from '../switching/tellOperator';
import { carryOutLoad } from './carryOutLoad';
import { findLoadObstacle, findQueueObstacle, readLoadTarget, takesPlaceOf, toWanted } from './loadObstacles';
import { listLoads, PresetLoad } from './PresetLoad';
import { viewLoadedScreens } from './viewLoadedScreens';

/** What is said of a preset that cannot follow what was pressed before. */
const LATE_TEXTS = {
  'switching-out-of-date': 'preset-load-device-busy-tips',
  'switching-earlier-failed': 'preset-edits-unanswered',
  'switching-look-changed': 'switching-look-changed',
} as const;

/**
 * Just after a project was opened, one of the devices of these screens may still have to tell its part of a preset. Gives
 * nothing when none has.
 */
function untilListed(guids: readonly string[]): Promise<void> | undefined {
  const snList = devicesOf(findScreens(guids));
  const areListed = () => !listAwaitedDevices([DeviceStoreKey.presetList]).some((sn) => snList.includes(sn));
  return areListed() ? undefined : untilShown(DeviceStoreKey.presetList, areListed);
}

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
  const asked = askOthersTBar(findScreens(wanted.guids));
  if (asked) await asked;
  if (tellObstacle(findLoadObstacle(chosen, region), explain)) return false;

  const [running, ...waiting] = listLoads();
  // After a save over it, the press means what that brings.
  const isRunning = running?.wanted.serial === serial && running.wanted.region === region && !isBeingSaved(serial);
  // What waits for other screens leaves this preset where it is.
  const newer = waiting.filter(
    (load) => load.wanted.region === region && load.wanted.guids.some((guid) => wanted.guids.includes(guid)),
  );
  if (isRunning && newer.every((load) => takesPlaceOf(wanted, load.wanted))) {
    for (const load of newer) load.replace();
    return false;
  }
  if (tellObstacle(findQueueObstacle(wanted), explain)) return false;
  // What was pressed behind a preset, such as a cut, means that.
  const isAwaited = (older: PresetLoad) =>
    listTurns().some((turn) => turn.ahead.includes(older) && !(turn instanceof PresetLoad));
  for (const older of listLoads())
    if (older.seq === 0 && takesPlaceOf(wanted, older.wanted) && !isAwaited(older)) older.replace();

  // From the press on it holds its screens, since no take must overtake its preset.
  const load = new PresetLoad(wanted).hold(wanted.guids);
  afterBatch(() => viewLoadedScreens(wanted.guids));
  const isReplaced = notePreset(serial, shownGuids);
  const notes = openNote('load', findPreset(serial)?.name ?? '');
  let isLoaded = false;
  try {
    const listing = untilListed(wanted.guids);
    const work = listing ? Promise.all([listing, isReplaced()]) : isReplaced();
    const follows = followOwn(load, { isToAir: region === RegionFlag.PGM, work });
    const endWaiting = follows && noteWait(notes, () => describeAhead(load));
    if (endWaiting) void load.outcome.then(endWaiting);
    const late = follows && (await follows);
    endWaiting?.();
    if (load.isOver) return false;
    const shares = listShares(serial);
    // Those that are away are named at the end.
    const present = shares.filter(({ sn }) => canFollow(sn));
    const replaced = isReplaced();
    const guids = listPresetScreenGuids(shares);
    const isSame = listing ? wanted.guids.every((guid) => guids.includes(guid)) : isEqual(guids, wanted.guids);
    const isOther = (replaced && (await replaced)) || !isSame;
    if (listing) load.hold(guids);
    const obstacle = late && LATE_TEXTS[late];
    isLoaded =
      !tellObstacle(obstacle ? say(obstacle) : say('preset-gone', isOther), explain) &&
      (await carryOutLoad(load, present.length > 0 ? present : shares, notes, explain));
    return isLoaded;
  } catch (error) {
    load.trace('task-run-error');
    throw error;
  } finally {
    load.finish(isLoaded);
  }
}
