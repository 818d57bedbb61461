// The lock of all screens against layer editing. The page keeps it for each project, also over a reload.
import { isRecord } from '../../../common/isRecord';
import { windowStorage } from '../../foundation/storage/pageStorage';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { watchFields } from '../../foundation/stores/storeFields';
import { selectLayers } from '../../layers/actions/selectLayers';
import { useEditorStore } from '../../layers/layerEditorStore';

const MEMORY_KEY = 'screen-lock-memory';

function findProject(): string | undefined {
  const sn = useEditorStore.getState().screenListModel[0]?.sn;
  return sn ? readDeviceBaseInfo(sn)?.projectInfo?.identify : undefined;
}

function readMemory(): Record<string, unknown> {
  try {
    const memory: unknown = JSON.parse(windowStorage.getItem(MEMORY_KEY) ?? '{}');
    return isRecord(memory) ? memory : {};
  } catch {
    return {};
  }
}

export function toggleScreenSenseLock(): void {
  const { screenSenseLock: wasLocked, selectedLayerIdData, setScreenSenseLock } = useEditorStore.getState();
  if (selectedLayerIdData.length > 0) selectLayers([]);
  setScreenSenseLock(!wasLocked);
  const project = findProject();
  if (project) windowStorage.setItem(MEMORY_KEY, JSON.stringify({ ...readMemory(), [project]: !wasLocked }));
}

export function startScreenSenseLock(): () => void {
  let shownProject: string | undefined;
  return watchFields(useEditorStore, ['screenListModel'], () => {
    const project = findProject();
    if (!project || project === shownProject) return;
    shownProject = project;
    useEditorStore.getState().setScreenSenseLock(readMemory()[project] === true);
  });
}
