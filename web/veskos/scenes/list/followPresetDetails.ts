import { isSuccess } from '../../api/client/serviceReply';
import { getPresetListDetail } from '../../api/endpoints/presets';
import { deviceManager } from '../../device/core/DeviceManager';
import { loadSlots } from '../../device/core/loadSlots';
import { Retries } from '../../device/core/Retry';
import { getPresetId } from '../../device/presets/presetList';
import { dropWhere, putItems } from '../../device/reports/listChanges';
import { logger } from '../../foundation/logging/logger';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { PresetDetail } from '../../foundation/types/preset';
import { getLayerInPresetCache, getPresetListCache } from './presets';

/** How long a preset's layers may take to come. A silent device must not keep one of the few loading connections. */
const DETAIL_TIMEOUT_MS = 15_000;

/**
 * Keeps the layers of every listed preset at hand, for its card and for drawing a load ahead. What lies under a guid
 * never changes, so each is read once. Gives the function that ends it.
 */
export function followPresetDetails(): () => void {
  const reading = new Set<string>();
  const retries = new Retries();
  let isStopped = false;

  async function refresh(sn: string): Promise<void> {
    if (isStopped || reading.has(sn)) return;
    storeDetails(sn, []);
    if (listMissing(sn).length === 0) return;

    reading.add(sn);
    if (deviceManager.canLoad(sn)) await loadSlots.use(() => readMissing(sn));
    reading.delete(sn);
    if (listMissing(sn).length > 0) retries.of(sn).later(() => refresh(sn));
    else retries.of(sn).reset();
  }

  for (const sn of deviceManager.getDeviceSNList()) void refresh(sn);
  const stopWatching = deviceManager.watchSection(Key.presetList, (sn) => void refresh(sn));
  return () => {
    isStopped = true;
    stopWatching();
    retries.reset();
  };
}

function listMissing(sn: string) {
  const known = new Set(getLayerInPresetCache(sn).map(({ guid }) => guid));
  return getPresetListCache(sn).filter(({ guid }) => !known.has(guid));
}

async function readMissing(sn: string): Promise<void> {
  const [first, second] = listMissing(sn);
  if (!first) return;
  const query = second ? {} : { presetId: getPresetId(first) };
  const reply = await getPresetListDetail(query, { sn, timeoutMs: DETAIL_TIMEOUT_MS });
  if (isSuccess(reply) && Array.isArray(reply.data?.list)) storeDetails(sn, reply.data.list);
  else logger.error('场景新增后刷新场景详情缓存失败', { sn, code: reply.code });
}

/** Keeps the layers of presets, and forgets those of presets that are no longer listed. */
function storeDetails(sn: string, details: readonly PresetDetail[]): void {
  const listed = new Set(getPresetListCache(sn).map(({ guid }) => guid));
  const whole = details.map((detail) => ({ ...detail, screens: detail.screens ?? [], layers: detail.layers ?? [] }));
  const old = getLayerInPresetCache(sn);
  const kept = dropWhere(putItems(old, 'guid', whole), ({ guid }) => !listed.has(guid));
  if (kept !== old) deviceManager.updateDeviceStoreByKey(sn, Key.layerInPreset, kept);
}
