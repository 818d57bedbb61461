// A switch right after a load into the preview is meant for the look that the preset brings, so it waits for that look.
import { isEqual } from '../../../common/isEqual';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { SceneSettingOption } from '../../foundation/enums/editor';
import { formatMessage } from '../../foundation/messages/lookup';
import { createAtom } from '../../foundation/stores/atom';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { within } from '../../foundation/utils/within';
import { useEditorStore } from '../../layers/layerEditorStore';
import { sceneLoadScheduler, sceneLoadTasksAtom } from '../load/SceneLoadScheduler';
import { devicesOf, findScreens, getSwitchTargets } from './switchTargets';
import type { SwitchingReport } from './tellOperator';

/** The longest time for which a switch waits after its press. One that came later would be a surprise. */
const LONGEST_SWITCH_WAIT_MS = 5000;

/** The time by which a switch that is asked for now has to be sent. */
export const findDueTimeMs = () => performance.now() + LONGEST_SWITCH_WAIT_MS;

/** Whether a switch waits for a load. Only one can; others, and further loads, are refused meanwhile. */
export const isSwitchWaitingAtom = createAtom('switch-waits-for-load', false);

function listLoads() {
  const { active, pending } = sceneLoadTasksAtom.get();
  return [active, pending].flatMap((task) => task ?? []);
}

const readChoice = () => useEditorStore.getState().screenEditSelectEdit.selectScreenslist;

export const isLoadingToAir = () => listLoads().some(({ region }) => region === RegionFlag.PGM);

/** A load can choose its own screens once its devices have taken it, unless the operator has chosen others since. */
function isChoiceAboutToFollowLoad(): boolean {
  const { active, pending } = sceneLoadTasksAtom.get();
  if (!active || !useEditorStore.getState().sceneSettingCheckbox.includes(SceneSettingOption.screenView)) return false;
  const choiceBefore = sceneLoadScheduler.latestIntent?.choice;
  return pending !== undefined || !choiceBefore || isEqual(choiceBefore, readChoice());
}

/** Says whether a preset is being loaded that these screens, or the choice of the screens, have to wait for. */
export function isPreviewAhead(screens: readonly ScreenRecord[]): boolean {
  const busy = devicesOf(findScreens(listLoads().flatMap(({ guids }) => guids)));
  return isChoiceAboutToFollowLoad() || devicesOf(screens).some((sn) => busy.includes(sn));
}

/**
 * Waits until the preview has its new look. False when the switch must not follow: the load has failed or takes too
 * long, or the operator has chosen other screens since the press.
 */
export async function awaitPreview(report: SwitchingReport, dueByMs: number): Promise<boolean> {
  const choiceAtPress = readChoice();
  const endWaiting = report.waitFor(() => formatMessage({ id: 'presets-apply-loading' }));
  isSwitchWaitingAtom.set(true);
  const isLoaded = await within(dueByMs - performance.now(), sceneLoadScheduler.untilIdle());
  isSwitchWaitingAtom.set(false);
  endWaiting();

  // The last load may have succeeded on other screens than those that this switch would put on air.
  const hasOldLook = getSwitchTargets().some(({ guid }) => sceneLoadScheduler.failedGuids.includes(guid));
  if (isLoaded === false || (isLoaded && hasOldLook)) {
    // The load has told the reason already.
    report.note('failed', { reason: formatMessage({ id: 'preset-load-fail-all' }) });
    return false;
  }
  const isExpected = [choiceAtPress, sceneLoadScheduler.ownChoice].some((choice) => isEqual(choice, readChoice()));
  if (isLoaded && isExpected) return true;
  report.isStopped(formatMessage({ id: 'switching-out-of-date' }));
  return false;
}
