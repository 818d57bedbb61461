// The movements of the levers that a calibration binds by itself. The command worker knows nothing of them.
import { listenToServiceReports } from '../../device/reports/reportBus';
import type { ControlKind } from '../../foundation/enums/desk';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { EventBus } from '../../foundation/instances/EventBus';
import type { LeverPosition } from '../../foundation/types/deskConfig';
import type { PageReport } from '../../foundation/types/pageReport';

export interface ControlMovement {
  unique: string;
  type: ControlKind;
  /** The position of a fader, in per cent. */
  value: number;
}

export const tbarPositionBus = new EventBus<{ position: { data: LeverPosition } }>();
export const controlMovementChannel = new EventBus<{ move: ControlMovement }>();

/** Passes on what one desk reports of its levers. Gives the function that ends it. */
export function feedLeverChannels(isAboutDesk: (report: PageReport) => boolean): () => void {
  const passOn =
    <Data>(emit: (data: Data) => void) =>
    (report: PageReport<Data>) => {
      if (report.protocolData && isAboutDesk(report)) emit(report.protocolData);
    };
  return listenToServiceReports({
    [DeviceReportTag.tBarPositionTag]: passOn<LeverPosition>((data) => tbarPositionBus.emit('position', { data })),
    [DeviceReportTag.knobMoveTag]: passOn<ControlMovement>((move) => controlMovementChannel.emit('move', move)),
  });
}
