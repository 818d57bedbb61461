import { SwitchEffectType } from '../../foundation/enums/presets';
import { logger } from '../../foundation/logging/logger';
import { windowStorage } from '../../foundation/storage/pageStorage';
import { getCurrentProjectId } from '../../foundation/stores/readDeviceSections';
import type { SwitchEffect } from '../../foundation/types/preset';
import { plain, to } from '../client/send';

/** The key of the session storage that holds the switch effects: a list of `projectId` and `data`, as JSON text. */
export const EFFECT_DATA_KEY = 'effectData';

const DEFAULT_SWITCH_EFFECT: SwitchEffect = { time: 500, type: SwitchEffectType.FADE };

export const putProjectUnionSwitch = to('PUT vexhub/project/union-switch');
export const getVideoStationSystemMvrActiveState = plain('GET vexhub/video-station/system/mvr-active-state');
export const postVirtualDevicesLinkInfo = to('POST virtual/devices/link-info');
export const getIpcInputList = to('GET ipc/input/list');
export const getIpcStreamDetail = to('GET ipc/stream/detail');

/** Gives the effect that was saved for a project, or for the open one. A time of 0 counts as not set. */
export function getProjectSwitchEffect(projectId = getCurrentProjectId()): SwitchEffect {
  const saved = projectId ? readSavedEffect(projectId) : undefined;
  return { time: saved?.time || DEFAULT_SWITCH_EFFECT.time, type: saved?.type ?? DEFAULT_SWITCH_EFFECT.type };
}

/** Reads a saved effect. It never fails, because a take must not fail over a storage that is damaged or forbidden. */
function readSavedEffect(projectId: string): Partial<SwitchEffect> | undefined {
  try {
    const entries: { projectId: string; data?: SwitchEffect }[] = JSON.parse(
      windowStorage.getItem(EFFECT_DATA_KEY) ?? '[]',
    );
    return entries.find((entry) => entry.projectId === projectId)?.data;
  } catch (error) {
    logger.warn('[getProjectSwitchEffect] the saved effects cannot be read', error);
    return undefined;
  }
}
