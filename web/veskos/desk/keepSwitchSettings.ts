import { rateLimit } from '../../common/rateLimit';
import { EFFECT_DATA_KEY } from '../api/endpoints/station';
import { useProjectDeviceStore } from '../api/stores/projectDevices';
import type { OnOff } from '../foundation/enums/screen';
import { windowStorage } from '../foundation/storage/pageStorage';
import type { SwitchEffect } from '../foundation/types/preset';
import { stopAll } from '../foundation/utils/stopAll';
import { useEditorStore } from '../layers/layerEditorStore';
import { syncTakeEffectTime } from './syncTakeEffectTime';

const SWAP_KEY = 'swap';

type Entry<Data> = { projectId: string; data: Data };

/** A key that is held down changes the effect many times a second. */
const SYNC_INTERVAL_MS = 300;

/**
 * Each project has its own effect and swap setting. The load target is not kept: a project that opens never loads
 * to programme because another one did. Gives the function that ends it.
 */
export function keepSwitchSettings(): () => void {
  const getProjectId = () => useProjectDeviceStore.getState().project?.identify;
  const syncSoon = rateLimit(syncTakeEffectTime, SYNC_INTERVAL_MS, { leading: false });
  let isRestoring = false;

  function restore(): void {
    syncSoon.cancel();
    isRestoring = true;
    const { switchEffect, enableSwap, loadToState } = useEditorStore.getInitialState();
    const find = <Data>(key: string) => readEntries<Data>(key).find((one) => one.projectId === getProjectId())?.data;
    useEditorStore.setState({
      switchEffect: { ...switchEffect, ...find<SwitchEffect>(EFFECT_DATA_KEY) },
      enableSwap: find<OnOff>(SWAP_KEY) ?? enableSwap,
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
    useProjectDeviceStore.subscribe(({ project }, before) => {
      if (project?.identify !== before.project?.identify) restore();
    }),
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
