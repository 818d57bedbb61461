import { isEqual } from '../../../common/isEqual';
import type { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { within } from '../../foundation/utils/within';
import { isInDoubt, isUnseen } from './doubts';
import { rereadSection } from './rereadSection';

/** How long to wait for a device in doubt. A slow device must not hold up the show. */
const LONGEST_WAIT_MS = 300;
/** How long to wait for a device whose reports were missed. The page may have shown nothing of what it has. */
const LONGEST_WAIT_FOR_UNSEEN_MS = 2000;

/**
 * Checks that the operator has seen the true state of the devices before a step that changes what is on air. Devices
 * whose section is in doubt are read first. The result is false when `describe` gives something else after that, since
 * the step would then do what the operator does not expect. A device that has not answered by then may still be unseen.
 */
export async function isStillTrue(
  snList: readonly string[],
  key: DeviceStoreKey,
  describe: () => unknown,
): Promise<boolean> {
  const doubted = snList.filter((sn) => isInDoubt(sn, key));
  if (doubted.length === 0) return true;
  const seen = describe();
  await Promise.all(
    doubted.map((sn) =>
      within(isUnseen(sn, key) ? LONGEST_WAIT_FOR_UNSEEN_MS : LONGEST_WAIT_MS, rereadSection(sn, key, true)),
    ),
  );
  return isEqual(seen, describe());
}
