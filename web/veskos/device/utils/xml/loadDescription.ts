import { isSuccess } from '../../../api/client/serviceReply';
import { fetchDeviceConfigFiles } from '../../../api/endpoints/nodeSettings';
import { logger } from '../../../foundation/logging/logger';
import { readDeviceXml } from '../../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../../foundation/types/device';
import { loadDeviceXmlRecords, logListingFailure, saveDeviceXmlCache, updateDeviceXmlHash } from './cache';
import { type ConfigMap, DeviceXmlConsumeReader } from './readers';
import { shareListing } from './sharedMaps';

type Load = Promise<DeviceXmlConsumeReader | undefined>;

const runningLoads = new Map<string, { hash: string; load: Load }>(); // @owner request

/**
 * Gives a text that changes whenever the description of a device may have changed. The service offers no such hash, so
 * the text is made of everything that a description depends on: the model, the software and the cards.
 */
export function getDescriptionHash({ modelId, version, dataVersion, versionMatching, subcards }: DeviceRecord): string {
  // A device that is still starting is listed without some of its fields.
  const cards = (subcards ?? []).map((card) => `${card.slotId}:${card.modelId}:${card.version ?? ''}`).sort();
  return [modelId, version, dataVersion, versionMatching?.serverVersion, ...cards].join('|');
}

/**
 * Gives the feature description of a device, from the cache if the device has not changed since. The caller has to
 * store the result, which is the stored reader itself when nothing has changed. It is undefined when the device gives
 * no description, and never an outdated one: that could offer what the device can no longer do.
 */
export function loadDeviceDescription(device: DeviceRecord): Load {
  const { sn } = device;
  const hash = getDescriptionHash(device);
  const running = runningLoads.get(sn);
  if (running?.hash === hash) return running.load;

  const load = loadReader(device, hash).finally(() => runningLoads.get(sn)?.load === load && runningLoads.delete(sn));
  runningLoads.set(sn, { hash, load });
  return load;
}

export const findRunningLoad = (sn: string): Load | undefined => runningLoads.get(sn)?.load;

async function loadReader(device: DeviceRecord, hash: string): Load {
  const map = (await readCachedMap(device.sn, hash)) ?? (await fetchMap(device, hash));
  if (!map) return undefined;
  const stored = readDeviceXml(device.sn);
  return stored?.data === map ? stored : new DeviceXmlConsumeReader(map, device.sn);
}

async function readCachedMap(sn: string, hash: string): Promise<ConfigMap | undefined> {
  try {
    const [record] = await loadDeviceXmlRecords([sn]);
    return record?.hash === hash ? record.data : undefined;
  } catch (error) {
    logger.warn('[XML] the cache could not be read', { sn }, error);
    return undefined;
  }
}

async function fetchMap({ sn, nodeId }: DeviceRecord, hash: string): Promise<ConfigMap | undefined> {
  const reply = await fetchDeviceConfigFiles({ sn }, nodeId);
  if (!isSuccess(reply) || typeof reply.data !== 'string') {
    logger.warn('[XML] the device gave no description', { sn, code: reply.code });
    return undefined;
  }
  try {
    const map = shareListing(reply.data)?.data;
    // The page uses the description at once and does not wait until it is stored.
    if (map) void storeListing(sn, reply.data, hash);
    return map;
  } catch (error) {
    logListingFailure(sn, reply.data, error);
    return undefined;
  }
}

async function storeListing(sn: string, listing: string, hash: string): Promise<void> {
  if (await saveDeviceXmlCache(sn, listing)) await updateDeviceXmlHash(sn, hash);
}
