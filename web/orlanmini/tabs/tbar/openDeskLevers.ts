/*
 * Connects the shared lever driver to one small desk. Commands and readings go out as requests for
 * that device, while positions, movements and tolerances come back through `listen`. Reports are
 * matched by serial number, since those of other desks may arrive by the same link. All listeners
 * are joined by `stopAll`, so that they end together.
 */
import { driveLevers } from '../../../veskos/device/levers/driveLevers';
import { isDeskStart } from '../../../veskos/device/levers/isDeskStart';
import { type SliderCheck, toLeverBinding } from '../../../veskos/device/levers/sliders';
import { ControlKind } from '../../../veskos/foundation/enums/desk';
import { DeviceReportTag as Tag } from '../../../veskos/foundation/enums/reportTags';
import type { LeverPosition } from '../../../veskos/foundation/types/deskConfig';
import { stopAll } from '../../../veskos/foundation/utils/stopAll';
import { request } from '../../client/request';
import { setBarState } from '../../link/deskLevers';
import { onReport } from '../../link/serviceLink';
import { describeRefusal } from '../../messages/describeRefusal';
import { type SmallDesk, useMiniPageStore } from '../../stores/miniPageStore';

/**
 * A movement that a desk reports. `unique` is compared with the binding name of a lever, and
 * `type` tells a push rod from other controls.
 */
interface ControlMovement {
  unique: string;
  type: ControlKind;
  /** The value in per cent. */
  value: number;
}

/** Gives the levers of a small desk, for their calibration. */
export function openDeskLevers(device: SmallDesk, levers: readonly SliderCheck[]) {
  return driveLevers({
    levers,
    miniSn: device.sn,
    describeRefusal,
    // Tells the desk which attributes its levers send. A desk that restarts has to be told again,
    // which `listen` sees to.
    bind: (attributes) => request('POST vexhub/video-station/midi/binding', { device, body: { attributes } }),
    readPositions: () => request('GET vexhub/video-station/midi/tbar-position', { device }),
    readSensitivities: () => request('GET vexhub/video-station/midi/tbar-tolerance', { device }),
    calibrate: (body) => request('PUT vexhub/video-station/bar-calibration', { device, body }),
    setBarState: (body) => setBarState(device, body),
    listen: ({ tbar, push, sensitivities }, bind) =>
      stopAll(
        onReport<LeverPosition>(Tag.tBarPositionTag, ({ protocolHeader, protocolData }) => {
          // A report without a header or without data is dropped.
          if (protocolHeader?.sn === device.sn && protocolData) tbar(protocolData);
        }),
        onReport<ControlMovement>(Tag.knobMoveTag, ({ protocolHeader, protocolData: move }) => {
          // Finds the lever by the name under which it was bound, as the report does not carry its
          // key.
          const lever = levers.find(({ key }) => move?.unique === toLeverBinding(key));
          // A missing `move` also ends here, because its type is then not `pushRod`. The next line
          // can therefore read `move.value`.
          if (protocolHeader?.sn !== device.sn || !lever || move?.type !== ControlKind.pushRod) return;
          push(lever.key, move.value);
        }),
        // A desk that has started anew knows of no binding.
        onReport(Tag.miniDeskKeyTag, (report) => {
          // Other key reports of the desk come under the same tag, so only one that `isDeskStart`
          // recognises binds again.
          if (report.protocolHeader?.sn === device.sn && isDeskStart(report)) bind();
        }),
        useMiniPageStore.subscribe(({ miniTbarTolerance: now }, { miniTbarTolerance: before }) => {
          const levels = now[device.sn];
          // The store calls this on every change, whatever has changed. Comparing the objects lets
          // through only new tolerances of this desk, so an update must replace the object and not
          // alter it in place.
          if (levels && levels !== before[device.sn]) sensitivities(levels);
        }),
      ),
  });
}
