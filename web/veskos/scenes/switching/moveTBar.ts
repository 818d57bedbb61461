import { clamp } from '../../../common/clamp';
import { pause } from '../../../common/pause';
import { isSuccess } from '../../api/client/serviceReply';
import { postScreenTbar } from '../../api/endpoints/screenCommands';
import { lasting } from '../../api/stores/terms';
import { isUnseen } from '../../device/reread/missedReports';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { REACTION_MS, readPressTime } from '../../foundation/utils/readInputTime';
import { noteChangeBegin, regionsOf } from '../../layers/actions/changeBegins';
import { isChoiceUnseen } from '../../screens/model/screenSelection';
import { coversSettled } from './covers';
import { findHalfSwitchObstacle } from './halfSwitches';
import { noteLook } from './noteLook';
import { listSwitchRuns, PENDING_REPORT_TIMEOUT_MS, SwitchRun } from './SwitchRun';
import { findDeviceStateObstacle, findTBarMoveObstacle, findUnseenSwitch, say } from './switchObstacles';
import { carryOut } from './switchScreens';
import { devicesOf, findScreens, getSwitchTargets, guidsOf } from './switchTargets';
import { listTurns, type Turn } from './Turn';
import { isWhereItRests, refreshScreenBlockList } from './tbarState';
import {
  confirmTurn,
  drawTravel,
  getTravel,
  getTravelInHand,
  getTravelSettings,
  getTravelTurn,
  showTravel,
  TBAR_END,
  type Travel,
  turnTBarRound,
} from './tbarTravel';
import { reportAction } from './tellOperator';

interface Step {
  from: number;
  to: number;
  /** When the hand has made it. A busy page follows it later. */
  movedAtMs?: number;
}

/**
 * Moves the transition by one step of a hand at the T-bar, in per cent of the way from the end where it rested. The hand
 * takes the transition along only from where that stands, so the programme never jumps to meet it. "apart" says that it is
 * not there, and "refused" that the operator has been told why.
 */
export function moveTBar({
  from,
  to,
  movedAtMs = readPressTime() ?? performance.now(),
}: Step): 'moved' | 'apart' | 'refused' {
  const running = getTravelInHand();
  const shown = running?.percent ?? 0;
  if (shown === TBAR_END || shown < Math.min(from, to) || shown > Math.max(from, to)) return 'apart';
  if (to === shown) return 'moved';

  const travel = running ?? beginTravel(movedAtMs);
  if (!travel) return 'refused';
  // A key that went down before, and is taken up only after the end of the move, would bring the old programme back.
  noteChangeBegin(regionsOf(travel.guids), movedAtMs);
  travel.percent = clamp(to, 0, TBAR_END);
  travel.isOwn = true;
  showTravel(travel);
  if (!travel.isWaiting) void sendTravel(travel);
  return 'moved';
}

/** Begins a move of the T-bar. Without one, the operator has been told why there is none. */
function beginTravel(movedAtMs: number): Travel | undefined {
  const screens = getSwitchTargets();
  // The hand goes on with what is chosen, and so cannot take along what was chosen before.
  const unseen =
    say('switching-out-of-date', isChoiceUnseen(movedAtMs - REACTION_MS)) ?? findUnseenSwitch(screens, movedAtMs);
  const report = reportAction('tbar', screens);
  if (report.isStopped(unseen) || report.isBarred(findTBarMoveObstacle)) return undefined;
  const { guids = [], others = [] } = getTravel() ?? {};
  return { guids: guidsOf(screens), others: [...guids, ...others], percent: 0, sentPercent: 0, isWaiting: false };
}

const reportOn = ({ guids }: Travel) => reportAction('tbar', findScreens(guids));

/** For so long the hand may be ahead of the devices. After that, the programme must not jump to meet it. */
const LONGEST_LEAD_MS = 1000;
/** The programme then follows in steps of so many per cent, one after each pause. */
const CATCH_UP_STEP = 10;
const CATCH_UP_PAUSE_MS = 100;

/**
 * After such a rest another hand may have been at the transition, so the devices are asked before this one begins or goes
 * on.
 */
const REST_MS = 200;
/** After such a rest the layers may have changed unseen. A slow hand makes shorter ones between its steps. */
const LONG_REST_MS = 500;

const areLayersUnseen = (sn: string) => isUnseen(sn, DeviceStoreKey.layerList);

/**
 * Sends the places of the T-bar, one request at a time and each with the newest place, so that none overtakes another.
 */
async function sendTravel(travel: Travel): Promise<void> {
  const isCurrent = () => getTravel() === travel;
  let askedAtMs = performance.now();
  let isBehind = false;
  travel.isWaiting = true;
  const restMs = askedAtMs - (travel.restsSinceMs ?? -Infinity);
  if (restMs > LONG_REST_MS || devicesOf(findScreens(travel.guids)).some(areLayersUnseen)) travel.isLookKnown = false;
  const turn = getTravelTurn();
  // What may have changed unseen must not go further on air.
  let findLookObstacle = turn && !travel.isLookKnown ? noteLook(turn, travel.guids) : undefined;
  const covers = !findLookObstacle || coversSettled(travel.guids);
  if (restMs > REST_MS && !(await isWhereItRests(travel))) return isCurrent() ? fallBack(travel) : undefined;

  while (isCurrent() && travel.percent !== travel.sentPercent) {
    const switches = listSwitchRuns().filter((run) => run.guids.some((guid) => travel.guids.includes(guid)));
    if (switches.length > 0) {
      // Others are cutting here, as far as is reported. Whether that ends the move, only the new layers tell.
      await Promise.all(switches.map(({ outcome }) => outcome));
      continue;
    }
    if (findLookObstacle && travel.percent > travel.sentPercent) {
      const obstacle =
        say('switching-edits-unanswered', !(await covers)) ??
        (await findLookObstacle()) ??
        findHalfSwitchObstacle(travel.guids);
      travel.isLookKnown = !obstacle;
      if (!obstacle) findLookObstacle = undefined;
      // The hand may have turned back meanwhile, which is always possible.
      else if (isCurrent() && travel.percent > travel.sentPercent && reportOn(travel).isStopped(obstacle))
        travel.percent = travel.sentPercent;
      continue;
    }
    isBehind ||= performance.now() - askedAtMs > LONGEST_LEAD_MS;
    const { sentPercent } = travel;
    const reach = isBehind ? CATCH_UP_STEP : TBAR_END;
    const percent = clamp(travel.percent, sentPercent - reach, sentPercent + reach);
    const screens = findScreens(travel.guids);
    if (screens.length === 0) return showTravel(undefined);
    askedAtMs = performance.now();
    if (percent === TBAR_END) return complete(travel);

    const answer = postScreenTbar(toBody(guidsOf(screens), percent));
    travel.lastStep = { percent, answer };
    const reply = await answer;
    if (!isCurrent()) return;
    if (!isSuccess(reply)) {
      reportOn(travel).refuse(reply, findDeviceStateObstacle(screens));
      return fallBack(travel);
    }
    travel.sentPercent = percent;
    if (percent === travel.percent) isBehind = false;
    else if (isBehind) await pause(CATCH_UP_PAUSE_MS);
  }
  travel.isWaiting = false;
  travel.restsSinceMs = performance.now();
  if (isCurrent()) showTravel(travel.percent === 0 ? undefined : travel);
}

/** Ends a move at the far end. That is a take, whose fading the hand has done. */
async function complete(travel: Travel): Promise<void> {
  const run = new SwitchRun(ScreenLoadingType.take, reportOn(travel)).hold(travel.guids);
  drawTravel(run.pictures);
  showTravel(undefined);
  turnTBarRound(travel.guids);
  const isConfirmed = await carryOut(run, {
    durationMs: 0,
    // Given up as early as a step, it would be asked for again, and bring the old look back.
    request: (screens, options) =>
      postScreenTbar(toBody(guidsOf(screens), TBAR_END), { ...options, timeoutMs: PENDING_REPORT_TIMEOUT_MS }),
  });
  if (isConfirmed) confirmTurn();
  else await refreshScreenBlockList(travel.guids);
}

/**
 * Ends a move on screens that others have switched, or whose `fade` has begun. The hand would go on with what goes off the
 * air.
 */
export async function endMove(switched: readonly string[], fade?: Promise<unknown>): Promise<void> {
  const travel = getTravel();
  const guids = travel?.guids.filter((guid) => switched.includes(guid)) ?? [];
  if (!travel || guids.length === 0) return;
  showTravel(undefined);
  if (travel.isOwn) {
    reportAction('tbar', findScreens(guids)).isStopped(say('switching-move-ended'));
    const takenBack = takeBack({ ...travel, guids }, fade);
    // A step that is to be taken back must not be shown as a move. While screens fade, none is shown there.
    if (!fade) await takenBack;
  }
  // Those that the others have left alone may still be mid-way.
  await refreshScreenBlockList(travel.guids);
}

/**
 * Takes back a step that the devices had only after the switch of others, as it has begun to bring the old look back. Who
 * has begun something there since is left alone.
 */
async function takeBack(travel: Travel, fade?: Promise<unknown>): Promise<void> {
  const { guids, lastStep: { percent = 0, answer } = {} } = travel;
  const isOpen = lasting();
  // A step that is to be taken back is shown as a move as well, which is not that of this hand.
  const hasBegun = ({ isOwn, kind, guids: held }: Turn) =>
    isOwn && (kind !== ScreenLoadingType.tbar || getTravel()?.isOwn) && held.some((guid) => guids.includes(guid));
  const isFree = () => isOpen() && !listTurns().some(hasBegun);
  // A device takes no step while it fades.
  await Promise.all([answer, fade]);
  const isThere = percent > 0 && isFree() && (await isWhereItRests({ ...travel, sentPercent: percent }));
  if (!isThere || !isFree()) return;
  const reply = await postScreenTbar(toBody(guids, 0));
  const screens = findScreens(guids);
  if (!isSuccess(reply) && isOpen()) reportAction('tbar', screens).refuse(reply, findDeviceStateObstacle(screens));
}

/**
 * Puts the T-bar back to the last place that the devices took. Without an answer they may have taken the newest one
 * too, so they are asked.
 */
function fallBack(travel: Travel): Promise<void> {
  const { guids, sentPercent } = travel;
  const rest = { ...travel, percent: sentPercent, isWaiting: false, isInDoubt: false };
  showTravel(sentPercent > 0 ? rest : undefined);
  return refreshScreenBlockList(guids);
}

function toBody(guids: readonly string[], percent: number) {
  const { switchEffect, enableSwap: swapEnable } = getTravelSettings();
  return guids.map((screenGuid) => ({ screenGuid, percent, switchEffect, swapEnable }));
}
