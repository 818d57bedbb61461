// Finds out where the devices have the T-bar. No report tells of one that is mid-way, so the service is asked.
import { isEqual } from '../../../common/isEqual';
import { isSuccess } from '../../api/client/serviceReply';
import type { TbarInfo } from '../../api/contract/screens/commands';
import { getScreenTbar } from '../../api/endpoints/screenCommands';
import { atEnd } from '../../api/stores/owners';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { loadSlots } from '../../device/core/loadSlots';
import { isOnAny } from '../../device/screenRules/commonState';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { logger } from '../../foundation/logging/logger';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { watchFields } from '../../foundation/stores/storeFields';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { stopAll } from '../../foundation/utils/stopAll';
import { within } from '../../foundation/utils/within';
import { useEditorStore } from '../../layers/layerEditorStore';
import { readChoice } from '../../screens/model/screenSelection';
import { leftBehindAtom } from './leftBehind';
import { listSwitchRuns } from './SwitchRun';
import { findTBarObstacle } from './switchObstacles';
import { canFollow, devicesOf, findScreens, getSelectedScreens, guidsOf, hasPreview } from './switchTargets';
import { getTravel, getTravelInHand, redrawTravel, showTravel, TBAR_END } from './tbarTravel';
import { tellDoubt } from './tellOperator';

/** How often the devices are asked. Another console may begin a move at any time, finish it or give it up. */
const ASK_EVERY_MS = 1500;

const isMidWay = ({ percent }: { percent: number }) => percent > 0 && percent < TBAR_END;

/** Lists the screens whose T-bar matters here: those that are selected or in view, and what is known to be mid-way. */
function listWatched(): string[] {
  const { screenListModel, viewScreenList } = useEditorStore.getState();
  const midWay = screenListModel.filter((screen) => isOnAny(screen, ({ tbar }) => tbar && isMidWay(tbar)));
  return guidsOf([...findScreens([...readChoice(), ...viewScreenList]).filter(hasPreview), ...midWay]);
}

/** Makes the T-bar of the page stand where the devices have it. Screens that are not mid-way are released. */
export async function refreshScreenBlockList(guids: readonly string[] = []): Promise<void> {
  const travel = getTravel();
  if (travel?.isWaiting) return;
  const percentAsked = travel?.percent;
  const screens = findScreens([...(travel?.guids ?? []), ...(travel?.others ?? []), ...guids, ...listWatched()]);
  const states = screens.length > 0 ? await fetchTbarState(screens) : [];
  // The hand has moved on while the service was asked, and its word is the newer one.
  if (getTravel() !== travel || travel?.isWaiting || travel?.percent !== percentAsked) return;

  if (!states) {
    // A move that rests stays until the devices say where they are. The screens may be half on air.
    if (travel && !travel.isInDoubt) tellDoubt(devicesOf(screens), false);
    if (travel) travel.isInDoubt = true;
    return;
  }
  if (travel) travel.isInDoubt = false;
  // The cut of others ends a move only once their layers have come.
  const isSwitching = (guid: string) =>
    !travel?.guids.includes(guid) && listSwitchRuns().some(({ guids }) => guids.includes(guid));
  const midWay = states.filter((state) => isMidWay(state) && !isSwitching(state.screenGuid));
  const listMidWay = (among: readonly string[] = []) => midWay.filter(({ screenGuid }) => among.includes(screenGuid));
  const inHand = getTravelInHand();
  const own = listMidWay(inHand?.guids);
  const chosen = listMidWay(guidsOf(getSelectedScreens()));
  const together = [own, chosen].find(({ length }) => length > 0) ?? midWay;
  const percent = together[0]?.percent;
  // Screens that rest at different places come from different hands. A move must not have all jump to one place.
  const isMoved = (guid: string) =>
    together.some((state) => state.screenGuid === guid && (together === own || state.percent === percent));
  const held = guidsOf(screens).filter((guid) => midWay.some(({ screenGuid }) => screenGuid === guid));
  const moved = held.filter(isMoved);
  const others = held.filter((guid) => !isMoved(guid));
  const isSame = percent === travel?.percent && isEqual([moved, others], [travel?.guids ?? [], travel?.others ?? []]);
  if (isSame) return;
  const isOwn = together === own && inHand?.isOwn;
  showTravel(percent ? { guids: moved, others, percent, sentPercent: percent, isWaiting: false, isOwn } : undefined);
}

/** The longest time for which a press waits to hear where another console has its T-bar. */
const LONGEST_QUESTION_MS = 300;

/**
 * Asks the devices about another console's T-bar that bars a press for these screens, since no report tells that it is back.
 * Gives nothing where none does.
 */
export const askOthersTBar = (screens: readonly ScreenRecord[]): Promise<unknown> | undefined =>
  !getTravel()?.isOwn && findTBarObstacle(screens) ? within(LONGEST_QUESTION_MS, refreshScreenBlockList()) : undefined;

/**
 * Asks where the T-bar is on each device of these screens. One that is away bars nothing, whatever it had last. One that has
 * missed a switch does not count beside the others, also when it is back.
 */
async function fetchTbarState(screens: readonly ScreenRecord[]): Promise<TbarInfo[] | undefined> {
  const sn = devicesOf(screens).find(canFollow) ?? screens[0]?.sn ?? '';
  const reply = await getScreenTbar({ screenGuids: guidsOf(screens) }, { sn, isRoutine: true });
  if (isSuccess(reply) && Array.isArray(reply.data?.list)) {
    const left = leftBehindAtom.get();
    const infos = reply.data.list
      .filter(({ sn }) => readDeviceBaseInfo(sn)?.online !== DeviceOnlineState.offline)
      .flatMap(({ sn, tBarInfos }) =>
        (tBarInfos ?? []).map((info) => {
          const isBehind = left.some((one) => one.sn === sn && one.guid === info.screenGuid);
          return { ...info, counts: !isBehind };
        }),
      );
    return infos.filter(
      ({ screenGuid, counts }) => counts || !infos.some((other) => other.counts && other.screenGuid === screenGuid),
    );
  }
  logger.error('获取 tbar 状态失败', { sn, reason: reply.message });
  return undefined;
}

/**
 * Keeps the T-bar true, also over a reload of the page or a lost connection, and whoever moves it. Gives the function
 * that ends it.
 */
export function followTBarState(): () => void {
  let isAsking = false;
  async function ask(): Promise<void> {
    // Without a connection nobody answers, and the operator has to hear that a move may be half on air.
    if (isAsking || (serviceConnectionAtom.get().state !== 'connected' && !getTravel())) return;
    isAsking = true;
    await loadSlots.use(refreshScreenBlockList, true).finally(() => {
      isAsking = false;
    });
  }
  void ask();
  const timer = setInterval(ask, ASK_EVERY_MS);
  return stopAll(
    () => clearInterval(timer),
    watchFields(useEditorStore, ['layerList'], redrawTravel),
    watchFields(useEditorStore, ['screenEditSelectEdit'], () => {
      showTravel(getTravel());
      void refreshScreenBlockList();
    }),
    serviceConnectionAtom.subscribe(ask),
    atEnd('project', () => showTravel(undefined)),
    () => showTravel(undefined),
  );
}
