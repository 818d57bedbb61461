import { clamp } from '../../../common/clamp';
import { pause } from '../../../common/pause';
import { isSuccess, type ServiceReply } from '../../api/client/serviceReply';
import { postScreenTbar } from '../../api/endpoints/screenCommands';
import { lasting } from '../../api/stores/terms';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { sendEditsFirst } from '../../layers/actions/editsUnderWay';
import { followOwn } from './followOwn';
import { isSwitchUnseen } from './othersSwitches';
import { PENDING_REPORT_TIMEOUT_MS, SwitchRun } from './SwitchRun';
import { BUSY_PAUSE_MS, isBusy } from './sendUntilFree';
import { findDeviceCulprit, findTBarMoveObstacle, say } from './switchObstacles';
import { carryOut, toWay } from './switchScreens';
import { devicesOf, findScreens, getSwitchTargets, guidsOf } from './switchTargets';
import { refreshScreenBlockList } from './tbarState';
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
import { describeAhead, describeWait, reportAction } from './tellOperator';

interface Step {
  from: number;
  to: number;
}

/**
 * Moves the transition by one step of a hand at the T-bar, in per cent of the way from the end where it rested. The hand
 * takes the transition along only from where that stands, so the programme never jumps to meet it. "apart" says that it is
 * not there, and "refused" that the operator has been told why.
 */
export function moveTBar({ from, to }: Step): 'moved' | 'apart' | 'refused' {
  const running = getTravelInHand();
  const shown = running?.percent ?? 0;
  if (shown === TBAR_END || shown < Math.min(from, to) || shown > Math.max(from, to)) return 'apart';
  if (to === shown) return 'moved';

  // The move that another console has left mid-way is taken over as a copy. That gets a turn of its own, so that edits
  // and colour picks end before its first step.
  const taken = running && !running.isOwn ? { ...running, isWaiting: false } : running;
  const travel = taken ?? beginTravel();
  if (!travel) return 'refused';
  const isFirst = !travel.isOwn;
  travel.percent = clamp(to, 0, TBAR_END);
  travel.isOwn = true;
  showTravel(travel);
  if (!travel.isWaiting) void sendTravel(travel, isFirst);
  return 'moved';
}

/** Begins a move of the T-bar. Without one, the operator has been told why there is none. */
function beginTravel(): Travel | undefined {
  const screens = getSwitchTargets();
  const report = reportAction('tbar', screens);
  const isUnseen = isSwitchUnseen(guidsOf(screens));
  if (report.isBarred(findTBarMoveObstacle) || report.isStopped(say('switching-look-changed', isUnseen)))
    return undefined;
  const { guids = [], others = [] } = getTravel() ?? {};
  return { guids: guidsOf(screens), others: [...guids, ...others], percent: 0, sentPercent: 0, isWaiting: false };
}

const reportOn = ({ guids }: Travel) => reportAction('tbar', findScreens(guids));

/** For so long the hand may be ahead of the devices. After that, the programme must not jump to meet it. */
const LONGEST_LEAD_MS = 1000;
/** The programme then follows in steps of so many per cent, one after each pause. */
const CATCH_UP_STEP = 10;

/** Makes the wait for a busy device, of which the operator hears. It bears no device that is busy for too long. */
function createPatience({ guids }: Travel) {
  let busySinceMs: number | undefined;
  let endWaiting = () => {};
  function end(): void {
    endWaiting();
    busySinceMs = undefined;
  }
  return {
    end,
    bears(reply: ServiceReply): boolean {
      if (!isBusy(reply)) return false;
      if (busySinceMs === undefined) {
        busySinceMs = performance.now();
        const screens = findScreens(guids);
        const describe = () => findDeviceCulprit(screens, true) ?? describeWait(devicesOf(screens));
        endWaiting = reportAction('tbar', screens).waitFor(describe);
      }
      return performance.now() - busySinceMs < PENDING_REPORT_TIMEOUT_MS;
    },
  };
}

async function sendTravel(travel: Travel, isFirst: boolean): Promise<void> {
  const patience = createPatience(travel);
  await sendPlaces(travel, isFirst, patience).finally(patience.end);
}

/**
 * Sends the places of the T-bar, one request at a time and each with the newest place, so that none overtakes another. A
 * device that is busy gets the next one as soon as it can take it.
 */
async function sendPlaces(travel: Travel, isFirst: boolean, patience: ReturnType<typeof createPatience>) {
  const isCurrent = () => getTravel() === travel;
  let askedAtMs = performance.now();
  let isBehind = false;
  /** Until a device has taken a step of this hand, the move is still that of whoever has begun it. */
  let isTaken = !isFirst;
  travel.isWaiting = true;
  const turn = getTravelTurn();
  const late = isFirst && turn ? followOwn(turn, { guids: travel.guids }) : undefined;
  if (late && turn) {
    const report = reportOn(travel);
    const endWaiting = report.waitFor(() => describeAhead(turn));
    const obstacle = await late;
    endWaiting();
    if (obstacle && isCurrent()) {
      report.isStopped(say(obstacle));
      return fallBack({ ...travel, isOwn: false });
    }
  }

  while (isCurrent() && travel.percent !== travel.sentPercent) {
    isBehind ||= performance.now() - askedAtMs > LONGEST_LEAD_MS;
    const { sentPercent } = travel;
    const reach = isBehind ? CATCH_UP_STEP : TBAR_END;
    const percent = clamp(travel.percent, sentPercent - reach, sentPercent + reach);
    const screens = findScreens(travel.guids);
    if (screens.length === 0) return showTravel(undefined);
    askedAtMs = performance.now();
    if (percent === TBAR_END) return complete(travel);

    travel.lastAnswer = postScreenTbar(toBody(guidsOf(screens), percent));
    const reply = await travel.lastAnswer;
    if (!isCurrent()) return;
    if (isSuccess(reply)) {
      travel.sentPercent = percent;
      isTaken = true;
      patience.end();
    } else if (patience.bears(reply)) isBehind = true;
    else {
      reportOn(travel).refuse(reply, findDeviceCulprit(screens, true));
      return fallBack({ ...travel, isOwn: travel.isOwn && isTaken });
    }
    if (travel.sentPercent === travel.percent) isBehind = false;
    else if (isBehind) await pause(BUSY_PAUSE_MS);
  }
  travel.isWaiting = false;
  if (isCurrent()) showTravel(travel.percent === 0 ? undefined : travel);
}

/** Ends a move at the far end. That is a take, whose fading the hand has done. */
async function complete(travel: Travel): Promise<void> {
  const run = new SwitchRun(ScreenLoadingType.take, reportOn(travel), 'tbar').hold(travel.guids);
  drawTravel(run.pictures);
  showTravel(undefined);
  turnTBarRound(travel.guids);
  // What was changed since the first step must reach its layers before these give their ids to others.
  await sendEditsFirst(devicesOf(findScreens(travel.guids)), travel.guids);
  const isConfirmed = await carryOut(run, {
    durationMs: 0,
    way: toWay(getTravelSettings().enableSwap),
    // Given up as early as a step, it would be asked for again, and bring the old look back.
    request: (screens, options) =>
      postScreenTbar(toBody(guidsOf(screens), TBAR_END), { ...options, timeoutMs: PENDING_REPORT_TIMEOUT_MS }),
  });
  if (isConfirmed) confirmTurn();
  else await refreshScreenBlockList(travel.guids);
}

/**
 * Ends a move on screens that somebody else has switched, since the hand would go on with what goes off the air. After a
 * cut its last step may have begun to bring the old look back, and is taken back. A fade takes no step.
 */
export async function endMove(switched: readonly string[], isCut = false): Promise<void> {
  const travel = getTravel();
  const guids = travel?.guids.filter((guid) => switched.includes(guid)) ?? [];
  if (!travel || guids.length === 0) return;
  showTravel(undefined);
  if (travel.isOwn) {
    const isOpen = lasting();
    const report = reportAction('tbar', findScreens(guids));
    report.isStopped(say('switching-move-ended'));
    await travel.lastAnswer;
    const reply = isCut && isOpen() ? await postScreenTbar(toBody(guids, 0)) : undefined;
    if (reply && !isSuccess(reply) && isOpen()) report.refuse(reply, findDeviceCulprit(findScreens(guids)));
  }
  // Those that the others have left alone may still be mid-way.
  await refreshScreenBlockList(travel.guids);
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
