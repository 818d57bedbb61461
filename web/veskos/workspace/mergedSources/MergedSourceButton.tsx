import { LayoutGrid } from 'lucide-react';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { IconButton } from '../../foundation/ui/IconButton';
import { leaveEdit } from '../../foundation/ui/leaveEdit';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { listMergedLayouts } from '../../inputs/mergedSources/mergedCells';
import { EditorMode, editorModeAtom } from '../../layers/editorMode';

export const canMergeSources = (sn: string) => listMergedLayouts(readDeviceXml(sn)).length > 0;

/** Opens and closes the editor of merged sources. Draws nothing for devices that cannot merge any, which are most. */
export function MergedSourceButton({ snList }: { snList: readonly string[] }) {
  const formatMessage = useFormatMessage();
  const mode = useAtomValue(editorModeAtom);
  // A device's description may be loaded after its screens.
  useDeviceStoresByKey(snList, DeviceStoreKey.xml);
  if (!snList.some(canMergeSources)) return null;
  const isOpen = mode === EditorMode.mergedSourceEdit;
  return (
    <IconButton
      icon={LayoutGrid}
      label={formatMessage({ id: 'mosaic-merged-source-eidt' })}
      aria-pressed={isOpen}
      className={isOpen ? 'hides' : undefined}
      onClick={() => leaveEdit(() => editorModeAtom.set(isOpen ? EditorMode.layerEdit : EditorMode.mergedSourceEdit))}
    />
  );
}
