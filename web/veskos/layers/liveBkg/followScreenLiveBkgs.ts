import { isEqual, keepIfEqual } from '../../../common/isEqual';
import { deviceManager } from '../../device/core/DeviceManager';
import { LiveBkgType } from '../../foundation/enums/source';
import { businessLogger } from '../../foundation/logging/logger';
import { afterBatch } from '../../foundation/stores/changeBatch';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceLiveBkgSourceList } from '../../foundation/stores/readDeviceSections';
import { watchFields } from '../../foundation/stores/storeFields';
import type { LiveBkgItem, LiveBkgSource } from '../../foundation/types/source';
import { stopAll } from '../../foundation/utils/stopAll';
import { useEditorStore } from '../layerEditorStore';
import { exitEditLiveBKGMode } from './editLiveBkg';
import {
  findKeptLiveBkg,
  hasUnsavedLiveBkg,
  isEditingLiveBkg,
  type KeptLiveBkg,
  useLiveBkgEditStore,
} from './liveBkgEditStore';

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

/**
 * Lists the live backgrounds of the activated screen. The editor closes with another screen. What was not saved is
 * there again when it opens for the old one.
 */
export function syncScreenLiveBkgList(guid: string | undefined, snList: readonly string[]): void {
  const { currentEditItem, currentScreenLiveBkgList: old } = useLiveBkgEditStore.getState();
  const list = snList.flatMap((sn) =>
    readDeviceLiveBkgSourceList(sn).flatMap((item) => (item.screenGuid === guid ? { ...item, sn } : [])),
  );
  const kept = keepIfEqual(old, guid ? list : []);
  if (kept !== old) useLiveBkgEditStore.setState({ currentScreenLiveBkgList: kept });
  if (!isEditingLiveBkg() || !currentEditItem) return;
  if (currentEditItem.screenGuid !== guid) {
    const isUnsaved = hasUnsavedLiveBkg({ currentEditItem, currentScreenLiveBkgList: old });
    exitEditLiveBKGMode();
    if (isUnsaved) useLiveBkgEditStore.setState({ interruptedItem: currentEditItem });
    businessLogger.info('LiveBKG 编辑状态下，激活屏幕发生变化');
    return;
  }
  followStoredItem(currentEditItem, old, kept);
}

const getLook = ({ type, sourceList }: KeptLiveBkg) => [type, sourceList];

/** Follows the stored item while it is edited, as another console may change or delete it. */
function followStoredItem(edited: KeptLiveBkg, old: readonly KeptLiveBkg[], now: readonly KeptLiveBkg[]): void {
  const edit = (item: KeptLiveBkg) => useLiveBkgEditStore.setState({ currentEditItem: item });
  // An empty slot may have been opened before the list was read, or another console has filled it since.
  const isEmptySlot = edited.id <= 0 && edited.sourceList.length === 0;
  const filled = isEmptySlot ? now.find(({ serial }) => serial === edited.serial) : undefined;
  if (filled) {
    useLiveBkgEditStore.setState({ currentEditItem: filled, previousTypeData: filled });
    return;
  }
  const [before, stored] = [old, now].map((list) => findKeptLiveBkg(list, edited));
  if (!before || isEqual(before, stored)) return;
  // The item was deleted, and the next save makes it anew.
  if (!stored) edit({ ...edited, id: -edited.serial });
  else if (isEqual(getLook(edited), getLook(before))) edit(stored);
  // The name is never part of the edit, and a save must not bring the old one back.
  else edit({ ...edited, name: stored.name, sourceList: mergeSources(edited, before, stored) });
}

/**
 * Gives the sources that are edited, and for all other outputs those that are stored now. A save sends them all, and
 * must not bring back on air what another console has changed.
 */
function mergeSources(edited: LiveBkgItem, before: LiveBkgItem, stored: LiveBkgItem): LiveBkgSource[] {
  if ([edited, before, stored].some(({ type }) => type !== LiveBkgType.interface)) return edited.sourceList;
  const find = ({ sourceList }: LiveBkgItem, outputId: number) => sourceList.find((one) => one.outputId === outputId);
  const isEdited = ({ outputId }: LiveBkgSource) => !isEqual(find(edited, outputId), find(before, outputId));
  return [...edited.sourceList.filter(isEdited), ...stored.sourceList.filter((source) => !isEdited(source))];
}
