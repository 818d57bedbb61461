import { type Failure, failedReply } from '../../api/client/serviceReply';
import { lasting } from '../../api/stores/terms';
import { DEFAULT_REQUEST_TIMEOUT } from '../../foundation/config/requestConstants';
import { logger } from '../../foundation/logging/logger';
import type { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { within } from '../../foundation/utils/within';
import { deviceManager } from '../core/DeviceManager';
import { loadSlots } from '../core/loadSlots';
import { findLoader } from '../core/sectionLoaders';
import { isDeviceAcceptedForLoading } from '../project/projectMembers';
import { beginSeeing } from './missedReports';

/**
 * Reads a section from the device and replaces what the page has made of the reports. What a gesture has drawn stays. A
 * failure has no consequence for the device, unlike that of a load: the section only stays as it is.
 */
export const rereadSection = (sn: string, key: Key, isUrgent = false): Promise<Failure | undefined> =>
  loadSlots.use(() => read(sn, key), isUrgent);

/**
 * Reads a section while something waits for it, and no longer. What has found no slot by then is not read at all, so that
 * a silent device or a large project does not hold up the readings of the next press.
 */
export function rereadWithin(limitMs: number, sn: string, key: Key): Promise<unknown> {
  const endMs = performance.now() + limitMs;
  const reading = loadSlots.use(async () => {
    const leftMs = Math.ceil(endMs - performance.now());
    if (leftMs > 0) await read(sn, key, leftMs);
  }, true);
  return within(limitMs, reading);
}

/**
 * Reads a section where the page may lack the newest of it, before a change is made. True when the device has answered.
 * Gives nothing where the section is known, or the device cannot be asked. The operator's change waits for this, so it
 * does not queue behind other devices.
 */
export const readMissed = (sn: string, key: Key): Promise<boolean> | undefined =>
  deviceManager.canLoad(sn) && deviceManager.isReadingDue(sn, key)
    ? within(
        DEFAULT_REQUEST_TIMEOUT,
        read(sn, key).then((failure) => !failure),
      ).then(Boolean)
    : undefined;

/** Gives what a device has in a section, and leaves the store alone. Gives nothing when it does not tell. */
export async function readPastStore(sn: string, key: Key): Promise<unknown> {
  const device = readDeviceBaseInfo(sn);
  const reading = device && findLoader(key)?.read(device, { isRoutine: true, timeoutMs: DEFAULT_REQUEST_TIMEOUT });
  const told = await reading?.catch((error) => noteUnreadable(sn, key, error));
  return told && !('code' in told) ? told[key] : undefined;
}

async function read(sn: string, key: Key, timeoutMs = DEFAULT_REQUEST_TIMEOUT): Promise<Failure | undefined> {
  const device = readDeviceBaseInfo(sn);
  const loader = findLoader(key);
  if (!device || !loader || loader.isOffered?.(device) === false) return void beginSeeing(sn, key)();

  const isSame = lasting(sn);
  const store = deviceManager.beginReading(sn, loader.sections);
  try {
    const result = await loader.read(device, { isRoutine: true, timeoutMs });
    if ('code' in result) return result;
    if (!isSame() || !isDeviceAcceptedForLoading(sn)) return undefined;
    const shown = deviceManager.getDeviceStoreByKey(sn, key);
    store(result);
    if (shown === deviceManager.getDeviceStoreByKey(sn, key)) return undefined;
    logger.info('[reread] the device had another state than the page', { sn, section: key });
    return undefined;
  } catch (error) {
    return noteUnreadable(sn, key, error);
  }
}

function noteUnreadable(sn: string, section: Key, error: unknown): Failure {
  logger.error('[reread] a reply could not be read', { sn, section }, error);
  return failedReply('unreadable reply');
}
