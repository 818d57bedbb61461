import { rateLimit } from '../../common/rateLimit';
import { EFFECT_DATA_KEY, getProjectSwitchEffect } from '../api/endpoints/station';
import { atEnd } from '../api/stores/owners';
import { useProjectDeviceStore } from '../api/stores/projectDevices';
import type { OnOff } from '../foundation/enums/screen';
import { windowStorage } from '../foundation/storage/pageStorage';
import { stopAll } from '../foundation/utils/stopAll';
import { useEditorStore } from '../layers/layerEditorStore';
import { syncTakeEffectTime } from './syncTakeEffectTime';

const SWAP_KEY = 'swap';

type Entry<Data> = { projectId: string; data: Data };

/** How often settings are sent at most. A key that is held down changes the effect many times a second. */
const SYNC_INTERVAL_MS = 300;

/**
 * Keeps the effect and the swap setting of each project. The load target is not kept: a project that opens never loads
 * to programme because another one did. Gives the function that ends it.
 */
export function keepSwitchSettings(): () => void {
  const getProjectId = () => useProjectDeviceStore.getState().project?.identify;
  const syncSoon = rateLimit(syncTakeEffectTime, SYNC_INTERVAL_MS, { leading: false });
  let isRestoring = false;

  function restore(): void {
    syncSoon.cancel();
    isRestoring = true;
    const { enableSwap, loadToState } = useEditorStore.getInitialState();
    const projectId = getProjectId() ?? '';
    useEditorStore.setState({
      switchEffect: getProjectSwitchEffect(projectId),
      enableSwap: readEntries<OnOff>(SWAP_KEY).find((one) => one.projectId === projectId)?.data ?? enableSwap,
      loadToState,
    });
    isRestoring = false;
  }

  function save(key: string, data: unknown): void {
    const projectId = getProjectId();
    const others = readEntries(key).filter((entry) => entry.projectId !== projectId);
    if (projectId) windowStorage.setItem(key, JSON.stringify([...others, { projectId, data }]));
  }

  restore();
  return stopAll(
    syncSoon.cancel,
    atEnd('project', restore),
    useEditorStore.subscribe(({ switchEffect, enableSwap }, before) => {
      if (isRestoring) return;
      if (switchEffect !== before.switchEffect) {
        save(EFFECT_DATA_KEY, switchEffect);
        syncSoon();
      }
      if (enableSwap !== before.enableSwap) save(SWAP_KEY, enableSwap);
    }),
  );
}

function readEntries<Data>(key: string): Entry<Data>[] {
  try {
    return JSON.parse(windowStorage.getItem(key) ?? '[]').filter(Boolean);
  } catch {
    return [];
  }
}
