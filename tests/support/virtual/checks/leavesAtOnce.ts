import type { ServiceState } from '../../../../simulator/model/state';
import { REPORT_DELAY_MS } from '../../../../simulator/SimulatedService';
import { isEqual } from '../../../../web/common/isEqual';
import { useProjectDeviceStore } from '../../../../web/veskos/api/stores/projectDevices';
import { DeviceBusinessState } from '../../../../web/veskos/foundation/enums/device';
import { RegionFlag } from '../../../../web/veskos/foundation/enums/deviceData';
import { untilExchanged } from '../../../../web/veskos/layers/actions/layerExchange';
import { devicesOf, getSwitchTargets, guidsOf } from '../../../../web/veskos/scenes/switching/switchTargets';
import { MAIN } from '../../showBench';
import { findCause } from '../causes';
import type { MakeCheck, Step, Wish } from '../Stage';
import { isRoutine } from '../virtualService';
import { readStateLook } from './readLook';
import { EXCHANGES, REQUESTS } from './requests';

/** So long a press may need to leave the page. */
const AT_ONCE_MS = 10;
/** So long after another console's switch a press there counts as one for the same cue, with the way of the report. */
const SAME_CUE_MS = 500;
/** So long the operator's own work may go on after its last answer, as a drag does that still has to send its end. */
const ENDING_MS = 300;
/** What becomes of a key, only its requests tell. So long the first one may take. */
const KEY_WORK_MS = 1500;
/** So long the page may lack something after it has missed reports or answers. */
const TROUBLE_MS = 10_000;
/** So long the layers of a device may be read that has come back, or whose project has just been opened. */
const RETURN_MS = 3000;

/** No press waits for these: devices that are slow or refuse, and another one that is busy or away. */
const NO_TROUBLE = /^(slow|device(Away|Busy)|tooCostly|repetition|strictDevices)/;
/** What stays in the operator's hand until he lets it go, or means the next key. */
const HELD = /^(pick|type|slide|paint|holdStep|knob|fader|tbar|openSave|previewKeyFrames|del$|holdDel|save|backup$)/;

const { isTake, isScenePresets } = DeviceBusinessState;

/** All edits of a show are on this screen. */
const EDITED = [RegionFlag.PVW, RegionFlag.PGM].map((sceneType) => ({ layerIdObj: { screenGuid: MAIN, sceneType } }));

const listFades = ({ devices }: ServiceState, kinds = [isTake]) =>
  Object.values(devices).flatMap(({ baseInfo: { sn }, works = [], screenList }) =>
    works
      .filter(({ status }) => kinds.includes(status))
      .map(({ id, screenIds }) => ({
        name: `${sn} ${id}`,
        guids: screenList.filter(({ screenId }) => screenIds.includes(screenId)).map(({ guid }) => guid),
      })),
  );

const listScreens = ({ devices }: ServiceState) => Object.values(devices).flatMap(({ screenList }) => screenList);

/**
 * A press that can be carried out leaves at once when nothing of the operator's own is ahead of it, whatever others,
 * another screen or another device do.
 */
export const leavesAtOnce: MakeCheck = ({ report, service, countUnanswered }) => {
  /** What the operator has asked for and is not over. */
  const openWork = new Set<Promise<unknown>>();
  /** Until then something of the operator's own may be ahead, or the page may lack something. */
  let busyUntilMs = -Infinity;
  let switchedByOthersAtMs = -Infinity;
  /** When the devices have last cut. A take or the T-bar is refused until the page has heard of the end. */
  let cutAtMs = -Infinity;
  /** When a screen was last unfrozen. No preset is loaded there until the page has heard of it. */
  let unfrozenAtMs = -Infinity;
  /** When another console has last saved or deleted a preset. A press may mean one that is gone. */
  let savedByOthersAtMs = -Infinity;
  let isFree = false;
  /** The fades by which presets come on air. */
  let loadsToAir: string[] = [];
  /** The steps that have asked the devices for anything. */
  const hasSent = new Set<Step | undefined>();
  const holdUp = (ms: number) => {
    busyUntilMs = Math.max(busyUntilMs, performance.now() + ms);
  };

  function noteWork(work: Promise<unknown>): void {
    openWork.add(work);
    const end = () => {
      openWork.delete(work);
      holdUp(ENDING_MS);
    };
    work.then(end, end);
  }

  const isSameCue = () => performance.now() < switchedByOthersAtMs + SAME_CUE_MS;

  /** Whether the state of the screens bars a press, by the table of the presses. */
  function isBarred(wish: Wish): boolean {
    const { state } = service;
    const chosen = guidsOf(getSwitchTargets());
    // A preset may be about any screen.
    const isMeant = (guid: string) => wish === 'load' || chosen.includes(guid);
    const screens = listScreens(state).filter(({ guid }) => isMeant(guid));
    if (chosen.length === 0 || screens.some(({ tbar }) => tbar.percent > 0)) return true;
    if (devicesOf(getSwitchTargets()).every((sn) => !state.devices[sn]?.baseInfo.online)) return true;
    if (wish === 'match') return false;
    if (wish !== 'cut' && wish !== 'load' && performance.now() < cutAtMs + REPORT_DELAY_MS + AT_ONCE_MS) return true;
    if (wish === 'load' && performance.now() < savedByOthersAtMs + SAME_CUE_MS) return true;
    const fades = listFades(state, wish === 'load' ? [isTake, isScenePresets] : [isTake]);
    const isLoading = fades.some(({ name }) => loadsToAir.includes(name));
    const isFrozen =
      wish === 'load' &&
      (screens.some(({ freeze }) => freeze) || performance.now() < unfrozenAtMs + REPORT_DELAY_MS + AT_ONCE_MS);
    return isLoading || isFrozen || fades.some(({ guids }) => guids.some(isMeant));
  }

  return {
    onStep({ by, name }) {
      isFree = openWork.size === 0 && countUnanswered() === 0 && performance.now() > busyUntilMs && !isSameCue();
      if (by === 'other' && /save|deletePreset/.test(name)) savedByOthersAtMs = performance.now();
      if (by === 'fault' && !NO_TROUBLE.test(name)) holdUp(TROUBLE_MS);
      if (by !== 'own' && by !== 'desk') return;
      if (name === 'reopenProject') holdUp(RETURN_MS);
      else if (HELD.test(name)) holdUp(TROUBLE_MS);
      else if (name !== 'cut' && name !== 'match') holdUp(by === 'desk' ? KEY_WORK_MS : ENDING_MS);
    },
    onWish(wish, result) {
      const step = findCause();
      // The next press follows a cut as soon as the devices have taken it. The page may get its layers much later.
      if (result instanceof Promise && wish !== 'cut' && wish !== 'match') noteWork(result);
      // An edit behind a cut waits for these, and the next press for the edit.
      const newLayers = wish === 'edit' && untilExchanged(EDITED);
      if (newLayers) noteWork(newLayers);
      const isPress = ['cut', 'take', 'match', 'load'].includes(wish) || result === 'moved' || result === 'refused';
      if (!isPress || !isFree || !useProjectDeviceStore.getState().project || isBarred(wish)) return;
      const judge = () => {
        // A click also ends what was typed or held. That goes first, and the press follows its answer.
        if (!hasSent.has(step) && !isSameCue()) report(`${wish} does not leave at once`);
      };
      setTimeout(judge, AT_ONCE_MS + (step?.by === 'desk' ? REPORT_DELAY_MS : 0));
    },
    onSend(name) {
      if (!isRoutine(name)) hasSent.add(findCause());
    },
    onReply(name, isAccepted) {
      // A switch that a busy device has refused is sent again, and is ahead of the next press until then.
      if (!isAccepted && EXCHANGES.includes(name)) holdUp(ENDING_MS);
    },
    onChange({ request, isFromOther, before, after }) {
      if (request === REQUESTS.cut) cutAtMs = performance.now();
      const countFrozen = (state: ServiceState) => listScreens(state).filter(({ freeze }) => freeze).length;
      if (countFrozen(after) < countFrozen(before)) unfrozenAtMs = performance.now();
      const isByOthers = isFromOther || findCause()?.by === 'other';
      const old = listFades(before).map(({ name }) => name);
      const begun = listFades(after).filter(({ name }) => !old.includes(name));
      if (request === REQUESTS.load || findCause()?.name === 'smallLoad')
        loadsToAir = [...loadsToAir, ...begun.map(({ name }) => name)];
      const [was, is] = [before, after].map((state) => [
        readStateLook(state, RegionFlag.PGM),
        listScreens(state).map(({ tbar }) => tbar.percent),
      ]);
      // After a match, a cut exchanges looks that are alike.
      const isCut = request === REQUESTS.cut || findCause()?.name === 'smallCut';
      const isSwitch = isCut || begun.some(({ guids }) => guids.includes(MAIN)) || !isEqual(was, is);
      if (isByOthers && isSwitch) switchedByOthersAtMs = performance.now();
      const hasReturned = Object.entries(after.devices).some(
        ([sn, { baseInfo }]) => baseInfo.online && !before.devices[sn]?.baseInfo.online,
      );
      if (hasReturned) holdUp(RETURN_MS);
    },
  };
};
