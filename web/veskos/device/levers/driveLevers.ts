import { createQueue } from '../../../common/createQueue';
import { isRecord } from '../../../common/isRecord';
import type { CalibratedDesk, LeverEvents } from '../../../kit/calibration/createCalibration';
import type { Failure, ServiceReply } from '../../api/client/serviceReply';
import type { Body, Data } from '../../api/contract/index';
import { BarSendState, type CalibrationSignal } from '../../foundation/enums/deskConfig';
import { OnOff } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import { retryUntilDone } from '../core/Retry';
import { forgetHeldLevers, giveBackLevers, isTaken, rememberHeldLevers } from './heldLevers';
import { type SliderCheck, toLeverBinding } from './sliders';

type Attributes = Body<'POST vexhub/video-station/midi/binding'>['attributes'];

interface DrivenLevers {
  levers: readonly SliderCheck[];
  /** The small console that has the levers. All others belong to the service's own desk. */
  miniSn: string | undefined;
  /** Has the desk report the movements of these levers alone. */
  bind(attributes: Attributes): Promise<ServiceReply>;
  readPositions(): Promise<ServiceReply<Data<'GET vexhub/video-station/midi/tbar-position'>>>;
  readSensitivities(): Promise<ServiceReply<Data<'GET vexhub/video-station/midi/tbar-tolerance'>>>;
  calibrate(body: Body<'PUT vexhub/video-station/bar-calibration'>): Promise<ServiceReply>;
  setBarState(body: Body<'PUT vexhub/video-station/midi/bar-state'>): Promise<ServiceReply>;
  describeRefusal(failure: Failure): string;
  /** Keeps others from binding the levers meanwhile. Gives the function that lets them again. */
  claim?(): () => void;
  /** Follows the movements of the levers. `bind` is called where the desk may have lost or changed their binding. */
  listen(on: LeverEvents, bind: () => void): () => void;
}

/**
 * When the levers of a console that has started are held again. At its start it has them all act on the show, and does
 * not know of a check in another application.
 */
const HOLD_AGAIN_AFTER_MS = 1000;

/** Binds the levers one list after the other, because the desk keeps the list that arrives last. */
const inTurn = createQueue();

function read<Data>(reply: ServiceReply<Data>, failure: string): Data | undefined {
  if (isTaken(reply) && Array.isArray(reply.data)) return reply.data as Data;
  logger.error(failure, reply);
  return undefined;
}

/** Lets a page calibrate levers, over its own way to their desk. */
export function driveLevers(desk: DrivenLevers): CalibratedDesk {
  const { miniSn, describeRefusal } = desk;
  const bindings = desk.levers.map(({ key, type, index }) => ({ unique: toLeverBinding(key), type, index }));
  let isHeld = false;
  /** The newest note of this check. */
  let check: string | undefined;
  let holdingAgain: ReturnType<typeof setTimeout> | undefined;

  const bindMidiAttributes = (attributes: typeof bindings) => inTurn(() => desk.bind(attributes));

  /** Tells the desk whether the levers act. Requests may arrive in the wrong order, so a later change is sent again. */
  async function sendBarState(): Promise<'good' | { failure: string }> {
    const wasHeld = isHeld;
    if (isHeld) check = rememberHeldLevers(miniSn);
    const reply = await desk.setBarState({ isNotSend: isHeld ? BarSendState.not : BarSendState.need });
    clearTimeout(holdingAgain);
    if (isHeld !== wasHeld) void sendBarState();
    else if (isHeld) holdingAgain = setTimeout(() => void sendBarState(), HOLD_AGAIN_AFTER_MS);
    else if (isTaken(reply)) forgetHeldLevers(miniSn);
    else if (check) giveBackLevers(miniSn, check, desk.setBarState, true);
    return isTaken(reply) ? 'good' : { failure: describeRefusal(reply as Failure) };
  }

  return {
    follow(on) {
      const release = desk.claim?.();
      let stopBinding = () => {};
      function bind(): void {
        stopBinding();
        stopBinding = retryUntilDone(async () => isTaken(await bindMidiAttributes(bindings)));
      }
      bind();
      const stop = desk.listen(on, bind);
      // The levers are bound again, because another application may have bound them while it was in front.
      window.addEventListener('focus', bind);
      return () => {
        window.removeEventListener('focus', bind);
        stop();
        stopBinding();
        void bindMidiAttributes([]).then(release);
      };
    },
    readPositions: async () => read(await desk.readPositions(), '请求tabr位置异常:'),
    readSensitivities: async () => read(await desk.readSensitivities(), '请求容差异常:'),
    async calibrate({ signal, ...body }) {
      const reply = await desk.calibrate({ ...body, signal: signal as CalibrationSignal });
      if (!isTaken(reply)) return { failure: describeRefusal(reply as Failure) };
      return isRecord(reply.data) && reply.data.abnormal === OnOff.on ? 'abnormal' : 'good';
    },
    holdLevers(shouldHold) {
      isHeld = shouldHold;
      return sendBarState();
    },
  };
}
