import type { CalibratedDesk } from '../../../kit/calibration/createCalibration';
import { describeRefusal } from '../../api/changes/tellRefusal';
import {
  fetchMidiPushDefault,
  fetchTbarPosition,
  fetchTbarTolerance,
  sendBindRequest,
  setBarCalibration,
  setMidiBarState,
} from '../../api/endpoints/stationRequests';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { driveLevers } from '../../device/levers/driveLevers';
import { isDeskStart } from '../../device/levers/isDeskStart';
import { type SliderCheck, toLeverBinding } from '../../device/levers/sliders';
import { listenToServiceReports } from '../../device/reports/reportBus';
import { holdControls } from '../../device/settings/deskControls';
import { ControlKind } from '../../foundation/enums/desk';
import type { ConsoleType } from '../../foundation/enums/deskConfig';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { watchFields } from '../../foundation/stores/storeFields';
import type { PageReport } from '../../foundation/types/pageReport';
import { stopAll } from '../../foundation/utils/stopAll';
import { getDeskAddressee } from '../configuration/deskAddressee';
import { isOwnDeskReport } from '../keys/isOwnDeskReport';
import { useBizModelStore } from '../stores/bizModelStore';
import { controlMovementChannel, feedLeverChannels, tbarPositionBus } from './leverChannels';

/** Opens the levers of the desk that the page shows, or of this small console, for their calibration. */
export function openLevers(
  levers: readonly SliderCheck[],
  consoleType: ConsoleType | undefined,
  miniSn: string | undefined,
): CalibratedDesk {
  const addressee = getDeskAddressee();
  return driveLevers({
    levers,
    miniSn,
    describeRefusal,
    bind: (attributes) => sendBindRequest({ attributes }, addressee),
    readPositions: () => fetchTbarPosition(addressee),
    readSensitivities: () => fetchTbarTolerance(addressee),
    calibrate: (body) => setBarCalibration(body, addressee),
    setBarState: (body) => setMidiBarState(body, addressee),
    claim: holdControls,
    listen({ tbar, push }, bind) {
      void fetchMidiPushDefault();
      function isAboutDesk(report: PageReport): boolean {
        const minis = useBizModelStore.getState().orlanminiDeviceList.map(({ sn }) => sn);
        return isOwnDeskReport(consoleType, report, miniSn, minis);
      }
      /** The window in front may need the controls for the show. This one binds them again when it comes to the front. */
      const bindInFront = () => document.hasFocus() && bind();
      const onKey = (report: PageReport) => isAboutDesk(report) && isDeskStart(report) && bindInFront();
      return stopAll(
        feedLeverChannels(isAboutDesk),
        tbarPositionBus.on('position', ({ data }) => tbar(data)),
        controlMovementChannel.on('move', ({ unique, type, value }) => {
          const lever = levers.find(({ key }) => unique === toLeverBinding(key));
          if (lever && type === ControlKind.pushRod) push(lever.key, value);
        }),
        // The controls are bound again, because the command worker may have bound them just before it let go of them.
        watchFields(useBizModelStore, ['bindingResult'], bind),
        // A desk or service that has started anew knows of no binding.
        listenToServiceReports({ [DeviceReportTag.deskKeyTag]: onKey, [DeviceReportTag.miniDeskKeyTag]: onKey }),
        serviceConnectionAtom.subscribe(({ state }) => {
          if (state === 'connected') bindInFront();
        }),
      );
    },
  });
}
