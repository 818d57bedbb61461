import type { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { isUnseen } from './missedReports';
import { rereadWithin } from './rereadSection';

/** How long to wait for a device. A slow one must not hold up the show. */
const LONGEST_WAIT_MS = 300;
/** How long to wait for a device whose reports were missed. The page may have shown nothing of what it has. */
const LONGEST_WAIT_FOR_UNSEEN_MS = 2000;

/**
 * Reads a section of these devices, all side by side. A step that changes what is on air begins with it, and is given up
 * when the operator has seen something else: a report may be late, lost or still waiting for the busy page. A device that
 * has not answered by then may still be unseen.
 */
export async function readBeforeAir(snList: readonly string[], key: DeviceStoreKey): Promise<void> {
  await Promise.all(
    snList.map(async (sn) => {
      if (!isUnseen(sn, key)) await rereadWithin(LONGEST_WAIT_MS, sn, key);
      // That reports were missed may have come out only meanwhile.
      if (isUnseen(sn, key)) await rereadWithin(LONGEST_WAIT_FOR_UNSEEN_MS, sn, key);
    }),
  );
}
