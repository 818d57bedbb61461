import { deviceManager } from '../../device/core/DeviceManager';
import { useEditorStore } from '../layerEditorStore';
import { findEditorScreen } from '../lookups/findEditorScreen';
import { layerLayouts } from './layoutLibrary';

/**
 * Reads the layouts of the screens on the canvas, so that a drop fills a cell on each of them. Without this, only those
 * of the activated screen's device would be known.
 */
export function readShownLayouts(): void {
  const { viewScreenList } = useEditorStore.getState();
  const screens = viewScreenList.flatMap((guid) => findEditorScreen(guid) ?? []);
  const snList = new Set(
    screens.flatMap(({ deviceList }) =>
      deviceList.flatMap(({ sn, screenInfo }) => (screenInfo.template?.id ? sn : [])),
    ),
  );
  snList.delete(layerLayouts.atom.get().sn);
  for (const sn of snList) if (deviceManager.canLoad(sn)) void layerLayouts.read(sn);
}
