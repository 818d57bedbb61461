import { keepIfEqual } from '../../../common/isEqual';
import { deviceManager } from '../../device/core/DeviceManager';
import { businessLogger } from '../../foundation/logging/logger';
import { afterBatch } from '../../foundation/stores/changeBatch';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceLiveBkgSourceList } from '../../foundation/stores/readDeviceSections';
import { watchFields } from '../../foundation/stores/storeFields';
import { stopAll } from '../../foundation/utils/stopAll';
import { useEditorStore } from '../layerEditorStore';
import { exitEditLiveBKGMode } from './editLiveBkg';
import { isEditingLiveBkg, useLiveBkgEditStore } from './liveBkgEditStore';

/** Keeps the list of the activated screen's live backgrounds. Gives the function that ends this. */
export function followScreenLiveBkgs(): () => void {
  const sync = () => {
    const { activatedScreenData: screen } = useEditorStore.getState();
    syncScreenLiveBkgList(screen?.guid, screen?.snList ?? []);
  };
  sync();
  return stopAll(
    watchFields(useEditorStore, ['activatedScreenData'], sync),
    deviceManager.watchSection(DeviceStoreKey.liveBkgSourceList, () => afterBatch(sync)),
  );
}

/** With another screen activated, the editor closes. */
export function syncScreenLiveBkgList(guid: string | undefined, snList: readonly string[]): void {
  const { currentEditItem, currentScreenLiveBkgList: old, setCurrentEditItem } = useLiveBkgEditStore.getState();
  const list = snList.flatMap(readDeviceLiveBkgSourceList).filter(({ screenGuid }) => screenGuid === guid);
  const kept = keepIfEqual(old, guid ? list : []);
  if (kept !== old) useLiveBkgEditStore.getState().setCurrentScreenLiveBkgList(kept);
  if (!isEditingLiveBkg() || !currentEditItem) return;
  if (currentEditItem.screenGuid !== guid) {
    exitEditLiveBKGMode();
    businessLogger.info('LiveBKG 编辑状态下，激活屏幕发生变化');
    return;
  }
  // Someone has deleted it meanwhile. The next save makes it anew.
  const isOfItem = ({ id }: { id: number }) => id === currentEditItem.id;
  if (old.some(isOfItem) && !kept.some(isOfItem))
    setCurrentEditItem({ ...currentEditItem, id: -currentEditItem.serial });
}
