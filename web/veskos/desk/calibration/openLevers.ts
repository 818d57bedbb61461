import { isRecord } from '../../../common/isRecord';
import type { CalibratedDesk } from '../../../kit/calibration/createCalibration';
import { describeRefusal } from '../../api/changes/tellRefusal';
import type { Failure, ServiceReply } from '../../api/client/serviceReply';
import {
  fetchMidiPushDefault,
  fetchTbarPosition,
  fetchTbarTolerance,
  sendBindRequest,
  setBarCalibration,
  setMidiBarState,
} from '../../api/endpoints/stationRequests';
import { holdControls } from '../../device/settings/deskControls';
import { ControlKind } from '../../foundation/enums/desk';
import { BarSendState, type CalibrationSignal, type ConsoleType } from '../../foundation/enums/deskConfig';
import { OnOff } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import { watchFields } from '../../foundation/stores/storeFields';
import { stopAll } from '../../foundation/utils/stopAll';
import { getDeskAddressee } from '../configuration/deskAddressee';
import { isOwnDeskReport } from '../keys/isOwnDeskReport';
import { useBizModelStore } from '../stores/bizModelStore';
import { forgetHeldLevers, rememberHeldLevers } from './heldLevers';
import { controlMovementChannel, feedLeverChannels, tbarPositionBus } from './leverChannels';
import { CALIBRATION_OK_CODES, type SliderCheck, toLeverBinding } from './sliders';

/** A console that starts has all levers act on the show, and does not know of a check in another application. */
const HOLD_AGAIN_AFTER_MS = 1000;

/** The desk keeps the list that arrives last. */
let lastBinding: Promise<unknown> = Promise.resolve();

const isTaken = ({ code }: ServiceReply) => CALIBRATION_OK_CODES.includes(code);

/** The levers of the desk that the page shows, or of this small console, for their calibration. */
export function openLevers(
  levers: readonly SliderCheck[],
  consoleType: ConsoleType | undefined,
  miniSn: string | undefined,
): CalibratedDesk {
  const addressee = getDeskAddressee();
  const bindings = levers.map(({ key, type, index }) => ({ unique: toLeverBinding(key), type, index }));
  let isHeld = false;
  let holdingAgain: ReturnType<typeof setTimeout> | undefined;

  function bindMidiAttributes(attributes: typeof bindings): Promise<unknown> {
    lastBinding = lastBinding.then(() => sendBindRequest(attributes, addressee));
    return lastBinding;
  }

  function read<Data>(reply: ServiceReply<Data>, failure: string): Data | undefined {
    if (isTaken(reply) && Array.isArray(reply.data)) return reply.data as Data;
    logger.error(failure, reply);
    return undefined;
  }

  /** Of two requests the first may arrive last, so what has changed meanwhile is sent again. */
  async function sendBarState(): Promise<'good' | { failure: string }> {
    const wasHeld = isHeld;
    const reply = await setMidiBarState({ isNotSend: isHeld ? BarSendState.not : BarSendState.need }, addressee);
    clearTimeout(holdingAgain);
    if (isHeld !== wasHeld) void sendBarState();
    else if (isHeld) holdingAgain = setTimeout(() => void sendBarState(), HOLD_AGAIN_AFTER_MS);
    else if (isTaken(reply)) forgetHeldLevers(miniSn);
    return isTaken(reply) ? 'good' : { failure: describeRefusal(reply as Failure) };
  }

  return {
    follow({ tbar, push }) {
      const release = holdControls();
      const bind = () => void bindMidiAttributes(bindings);
      bind();
      void fetchMidiPushDefault();
      const stop = stopAll(
        feedLeverChannels((report) => {
          const minis = useBizModelStore.getState().orlanminiDeviceList.map(({ sn }) => sn);
          return isOwnDeskReport(consoleType, report, miniSn, minis);
        }),
        tbarPositionBus.on('position', ({ data }) => tbar(data)),
        controlMovementChannel.on('move', ({ unique, type, value }) => {
          const lever = levers.find(({ key }) => unique === toLeverBinding(key));
          if (lever && type === ControlKind.pushRod) push(lever.key, value);
        }),
        // The command worker may have bound the controls just before it let go of them.
        watchFields(useBizModelStore, ['bindingResult'], bind),
      );
      // Another application may have bound them while it was in front.
      window.addEventListener('focus', bind);
      return () => {
        window.removeEventListener('focus', bind);
        stop();
        void bindMidiAttributes([]).then(release);
      };
    },
    readPositions: async () => read(await fetchTbarPosition(addressee), '请求tabr位置异常:'),
    readSensitivities: async () => read(await fetchTbarTolerance(addressee), '请求容差异常:'),
    async calibrate({ signal, ...body }) {
      const reply = await setBarCalibration({ ...body, signal: signal as CalibrationSignal }, addressee);
      if (!isTaken(reply)) return { failure: describeRefusal(reply as Failure) };
      return isRecord(reply.data) && reply.data.abnormal === OnOff.on ? 'abnormal' : 'good';
    },
    holdLevers(shouldHold) {
      isHeld = shouldHold;
      if (isHeld) rememberHeldLevers(miniSn);
      return sendBarState();
    },
  };
}
