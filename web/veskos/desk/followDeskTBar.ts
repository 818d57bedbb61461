import * as v from 'valibot';
import { newestOnly } from '../../common/newestOnly';
import { toast } from '../../kit/toast/toast';
import { isSuccess } from '../api/client/serviceReply';
import { fetchTbarPosition } from '../api/endpoints/stationRequests';
import { serviceConnectionAtom } from '../api/stores/serviceConnection';
import { isDeskStart } from '../device/levers/isDeskStart';
import { readBody } from '../device/reports/readReport';
import { listenToServiceReports } from '../device/reports/reportBus';
import { FuncCommandCode } from '../foundation/enums/commands';
import { BarSendState, LeverDirection } from '../foundation/enums/deskConfig';
import { EditorAttrKind } from '../foundation/enums/editor';
import { DeviceReportTag } from '../foundation/enums/reportTags';
import { formatMessage } from '../foundation/messages/lookup';
import { currentRouteAtom } from '../foundation/stores/currentRoute';
import type { LeverPosition } from '../foundation/types/deskConfig';
import type { PageReport } from '../foundation/types/pageReport';
import { stopAll } from '../foundation/utils/stopAll';
import { useEditorStore } from '../layers/layerEditorStore';
import { moveTBar } from '../scenes/switching/moveTBar';
import { TBAR_END, tbarDirectionAtom } from '../scenes/switching/tbarTravel';
import { shouldBlockBusinessCommand } from '../worker/keyGate';
import { isOfSmallConsole } from './configuration/isAboutOwnDesk';

const TBAR_INDEX = 0;

/** A lever that is first heard of within this distance from its end is taken to have just left it. */
const NEAR_END_PERCENT = 10;

/**
 * The report of the lever's position. The percentage is counted from the end where the lever rested last. A lever that
 * is calibrated moves nothing.
 */
const POSITION = v.object({
  isNotSend: v.optional(v.enum(BarSendState)),
  index: v.optional(v.number(), TBAR_INDEX),
  direction: v.number(),
  percent: v.pipe(v.number(), v.minValue(0), v.maxValue(TBAR_END)),
});

type Position = Pick<v.InferOutput<typeof POSITION>, 'direction' | 'percent'>;

const isAtAnEnd = ({ percent }: Position) => percent === 0 || percent === TBAR_END;

/** Lets the lever of the desk move the T-bar. Gives the function that ends it. */
export function followDeskTBar(): () => void {
  let last: Position | undefined;
  let isDoubted = false;
  let isTold = false;
  /** Whether the lever may stand anywhere, as after a calibration. It must not take up the show from there. */
  let isAstray = false;

  /** Whether the T-bar of the page has once been put to the end where the lever rests. */
  let isShownAsLever = false;

  /** Counts the readings, since only the newest answer tells where the lever is. */
  const readings = newestOnly();

  async function readPosition(): Promise<void> {
    const isNewest = readings.begin();
    const { state } = serviceConnectionAtom.get();
    // Reports come again before the service is read, and a lever that is being moved must not be lost from sight then.
    if (state === 'lost') last = undefined;
    if (state !== 'connected') return;
    const reply = await fetchTbarPosition();
    // The lever may have moved unheard since the connection was lost.
    if (!isNewest() || !isSuccess(reply) || !Array.isArray(reply.data)) return;
    const lever = reply.data.find(({ index }) => index === TBAR_INDEX);
    last ??= lever;
    if (lever && !isShownAsLever) showAsLever(lever);
    isShownAsLever = true;
  }

  /**
   * A hand may have moved the lever while its desk was unplugged. The programme must not jump to where the lever is now.
   */
  function onKey(report: PageReport): void {
    if (!isDeskStart(report) || isOfSmallConsole(report)) return;
    last = undefined;
    void readPosition();
  }

  function onPosition(report: PageReport): void {
    const now = readBody(POSITION, report);
    // A small console works its switcher itself, so its lever is not followed.
    if (now?.index !== TBAR_INDEX || isOfSmallConsole(report)) return;
    const isCalibrated = now.isNotSend === BarSendState.not;
    if (isCalibrated || isAstray) {
      isAstray = !isAtAnEnd(now);
      last = now;
      return;
    }
    const from = findStart(last, now);
    // One report against the direction is taken for a late one. A second shows that the lever has turned unnoticed.
    isDoubted = last !== undefined && from === undefined && !isDoubted;
    if (isDoubted) return;
    last = now;
    if (isShutOut()) return;

    const outcome = from === undefined ? 'apart' : moveTBar({ from, to: now.percent });
    const isMidway = !isAtAnEnd(now);
    if (outcome === 'apart' && isMidway && !isTold) toast.warning(formatMessage({ id: 'switching-lever-apart' }));
    isTold = outcome !== 'moved' && isMidway;
  }

  void readPosition();
  return stopAll(
    listenToServiceReports({ [DeviceReportTag.tBarPositionTag]: onPosition, [DeviceReportTag.deskKeyTag]: onKey }),
    serviceConnectionAtom.subscribe(readPosition),
  );
}

/**
 * Lets the T-bar of the page start at the same end as the lever, which may rest at the top while the page is opened.
 * Without a lever the service tells of one that has no travel.
 */
function showAsLever({ direction, percent, minValue, maxValue }: LeverPosition): void {
  if (maxValue <= minValue) return;
  const isUpwards = (direction === LeverDirection.up) !== (percent === TBAR_END);
  tbarDirectionAtom.set(isUpwards ? LeverDirection.up : LeverDirection.down);
}

/** Finds where the lever has come from. Gives nothing when that is not known. */
function findStart(last: Position | undefined, now: Position): number | undefined {
  if (last?.direction === now.direction) return last.percent;
  return last?.percent === TBAR_END || now.percent <= NEAR_END_PERCENT ? 0 : undefined;
}

/**
 * Whether the lever cannot begin a move, because a take would be refused. A move that has begun can be brought to an
 * end anywhere.
 */
function isShutOut(): boolean {
  const { isTBarStart, curEditorAttr } = useEditorStore.getState();
  if (isTBarStart) return false;
  const isRouteShut = shouldBlockBusinessCommand(currentRouteAtom.get(), FuncCommandCode.take);
  return isRouteShut || curEditorAttr === EditorAttrKind.LiveBKGAttr;
}
