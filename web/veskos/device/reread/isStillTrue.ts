import { isEqual } from '../../../common/isEqual';
import type { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { within } from '../../foundation/utils/within';
import { isInDoubt } from './doubts';
import { rereadSection } from './rereadSection';

/** A slow device must not hold up the show. */
const LONGEST_WAIT_MS = 300;

/**
 * For a step onto air that builds on what the page shows. Devices that are in doubt are read first. False when
 * `describe` gives something else after that, so that the operator has not seen what would happen.
 */
export async function isStillTrue(
  snList: readonly string[],
  key: DeviceStoreKey,
  describe: () => unknown,
): Promise<boolean> {
  const doubted = snList.filter((sn) => isInDoubt(sn, key));
  if (doubted.length === 0) return true;
  const seen = describe();
  await within(LONGEST_WAIT_MS, Promise.all(doubted.map((sn) => rereadSection(sn, key, true))));
  return isEqual(seen, describe());
}
