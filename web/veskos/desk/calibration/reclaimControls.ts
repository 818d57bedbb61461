import { isRecord } from '../../../common/isRecord';
import { isLeverBinding } from '../../device/levers/sliders';
import { listenToServiceReports } from '../../device/reports/reportBus';
import { offerToControls } from '../../device/settings/deskControls';
import { BarSendState } from '../../foundation/enums/deskConfig';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import type { PageReport } from '../../foundation/types/pageReport';
import { stopAll } from '../../foundation/utils/stopAll';

/** How long another application may take to close. Within this time it gives up its last binding. */
const CLOSING_TIME_MS = 500;

/**
 * Binds the knobs and faders to the panel in view again, after another application has bound them to calibrate the
 * levers. No report tells when that application is gone, but then the operator comes back to this window. `freeHeld`
 * frees levers that are still held there. A check that goes on holds them anew by itself. Gives the function that ends
 * it.
 */
export function reclaimControls(freeHeld: () => void): () => void {
  let isDue = false;
  let isHeld = false;
  let waiting: ReturnType<typeof setTimeout> | undefined;

  function note({ tag, protocolData: moved }: PageReport): void {
    if (!isRecord(moved)) return;
    if (tag === DeviceReportTag.tBarPositionTag) isHeld = moved.isNotSend === BarSendState.not;
    isDue ||= isHeld || isLeverBinding(moved.unique);
  }
  function onFocus(): void {
    if (!isDue) return;
    isDue = false;
    clearTimeout(waiting);
    waiting = setTimeout(() => {
      offerToControls({ isAnew: true });
      if (isHeld) freeHeld();
      isHeld = false;
    }, CLOSING_TIME_MS);
  }

  globalThis.addEventListener?.('focus', onFocus);
  return stopAll(
    () => clearTimeout(waiting),
    () => globalThis.removeEventListener?.('focus', onFocus),
    listenToServiceReports({ [DeviceReportTag.tBarPositionTag]: note, [DeviceReportTag.knobMoveTag]: note }),
  );
}
