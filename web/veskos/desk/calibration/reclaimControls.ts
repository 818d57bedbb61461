import { isRecord } from '../../../common/isRecord';
import { isLeverBinding } from '../../device/levers/sliders';
import { listenToServiceReports } from '../../device/reports/reportBus';
import { offerToControls } from '../../device/settings/deskControls';
import { BarSendState } from '../../foundation/enums/deskConfig';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import type { PageReport } from '../../foundation/types/pageReport';
import { stopAll } from '../../foundation/utils/stopAll';

/** The other application's last binding, which it gives up while it closes, arrives within this time. */
const CLOSING_TIME_MS = 500;

/**
 * Binds the knobs and faders to the panel in view again, after another application has bound them to calibrate the
 * levers. No report tells when that application is gone, but then the operator comes back to this window. Gives the
 * function that ends it.
 */
export function reclaimControls(): () => void {
  let isDue = false;
  let waiting: ReturnType<typeof setTimeout> | undefined;

  function note({ protocolData: moved }: PageReport): void {
    isDue ||= isRecord(moved) && (moved.isNotSend === BarSendState.not || isLeverBinding(moved.unique));
  }
  function onFocus(): void {
    if (!isDue) return;
    isDue = false;
    clearTimeout(waiting);
    waiting = setTimeout(() => offerToControls({ isAnew: true }), CLOSING_TIME_MS);
  }

  globalThis.addEventListener?.('focus', onFocus);
  return stopAll(
    () => clearTimeout(waiting),
    () => globalThis.removeEventListener?.('focus', onFocus),
    listenToServiceReports({ [DeviceReportTag.tBarPositionTag]: note, [DeviceReportTag.knobMoveTag]: note }),
  );
}
