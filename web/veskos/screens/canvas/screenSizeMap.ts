import { isRecord } from '../../../common/isRecord';
import { pageStorage } from '../../foundation/storage/pageStorage';
import { createAtom } from '../../foundation/stores/atom';
import { getCurrentProjectId } from '../../foundation/stores/readDeviceSections';
import { useEditorStore } from '../../layers/layerEditorStore';

type ScreenSizeMap = ReadonlyMap<string, unknown>;

/** How large the operator has drawn each screen on the canvas, by guid. Only the canvas knows the form of a size. */
export const screenSizeMapAtom = createAtom<ScreenSizeMap>('screen-size-map', new Map()); // @owner stores

export function loadScreenSizeMap(): ScreenSizeMap {
  const key = findStorageKey();
  try {
    const stored: unknown = key && JSON.parse(pageStorage.getItem(key) ?? '{}');
    return new Map(isRecord(stored) ? Object.entries(stored) : []);
  } catch {
    return new Map();
  }
}

export function saveScreenSizeMap(): void {
  const key = findStorageKey();
  if (key) pageStorage.setItem(key, JSON.stringify(Object.fromEntries(screenSizeMapAtom.get())));
}

export const resetScreenView = () => screenSizeMapAtom.set(new Map());

/**
 * Gives the name under which the project's sizes are stored. Without it nothing is saved: before the screens are there,
 * an empty map would replace the stored one.
 */
function findStorageKey(): string | undefined {
  const projectId = getCurrentProjectId();
  const hasScreens = useEditorStore.getState().screenListModel.length > 0;
  return projectId && hasScreens ? `DeviceScreenRatio_${projectId}` : undefined;
}
