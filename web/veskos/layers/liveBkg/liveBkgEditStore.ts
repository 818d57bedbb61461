import { create } from 'zustand';
import { isEqual } from '../../../common/isEqual';
import { EditorAttrKind } from '../../foundation/enums/editor';
import { LiveBkgType } from '../../foundation/enums/source';
import type { DeviceKey, OnDevice } from '../../foundation/types/deviceKey';
import type { LiveBkgItem } from '../../foundation/types/source';
import { useEditorStore } from '../layerEditorStore';

/**
 * A live background with the device that keeps it, or is to keep it. A screen may have live backgrounds on several of
 * its devices: it can get another first device after some were saved.
 */
export type KeptLiveBkg = OnDevice<LiveBkgItem>;

interface LiveBkgEditState {
  /** The live background that is being edited. The device hears of it only when it is saved. */
  currentEditItem: KeptLiveBkg | undefined;
  /** The live backgrounds that the devices keep for the activated screen. */
  currentScreenLiveBkgList: readonly KeptLiveBkg[];
  /** The edited item as it was before its type was switched last, so that switching back restores its sources. */
  previousTypeData: KeptLiveBkg | undefined;
  /**
   * The unsaved changes that the operator did not give up, because another screen was activated, maybe by a key of the
   * desk.
   */
  interruptedItem: KeptLiveBkg | undefined;
}

/** The store of the live backgrounds of the activated screen, with the one that is being edited. @owner atEnd */
export const useLiveBkgEditStore = create<LiveBkgEditState>(() => ({
  currentEditItem: undefined,
  currentScreenLiveBkgList: [],
  previousTypeData: undefined,
  interruptedItem: undefined,
}));

/** Whether the operating page edits a live background in place of layers. */
export const isEditingLiveBkg = ({ curEditorAttr } = useEditorStore.getState()) =>
  curEditorAttr === EditorAttrKind.LiveBKGAttr;

/**
 * Finds a live background by its device and id, as two devices may use the same id. With its slot, one that another
 * console has made under the id of a deleted one is not taken for that.
 */
export const findKeptLiveBkg = (list: readonly KeptLiveBkg[], { sn, id, serial }: DeviceKey & { serial?: number }) =>
  list.find((item) => item.id === id && item.sn === sn && item.serial === (serial ?? item.serial));

/**
 * Gives the device that keeps a live background of this screen. A device that has left the screen keeps nothing of it
 * any more, and the first one takes its place.
 */
export const getLiveBkgKeeper = ({ sn }: { sn: string }, snList: readonly string[] = []) =>
  snList.includes(sn) ? sn : (snList[0] ?? '');

/** Gives a live background with the sources that the operator has chosen. A backup may run in place of one of them. */
export const withChosenSources = (item: KeptLiveBkg): KeptLiveBkg => ({
  ...item,
  sourceList: item.sourceList.map((source) => ({
    ...source,
    id: source.primary.sourceId,
    type: source.primary.sourceType,
  })),
});

/**
 * Gives what the operator has chosen to be shown, whatever the order of the sources, and whichever backup runs in place
 * of one. A source for the whole screen is bound to no output.
 */
export const getContent = ({ type, sourceList }: LiveBkgItem) => ({
  type,
  sources: sourceList
    .map(({ outputId, primary }) => [type === LiveBkgType.screen ? 0 : outputId, primary.sourceType, primary.sourceId])
    .sort(([a = 0], [b = 0]) => a - b),
});

/** Whether the editor holds changes that only a save brings to the device. */
export function hasUnsavedLiveBkg(
  state: Pick<LiveBkgEditState, 'currentEditItem' | 'currentScreenLiveBkgList'>,
): boolean {
  const { currentEditItem: item, currentScreenLiveBkgList: list } = state;
  if (!item) return false;
  const stored = findKeptLiveBkg(list, item);
  // A live background that has just been saved has its id before the device reports it.
  return stored ? !isEqual(getContent(item), getContent(stored)) : item.id <= 0 && item.sourceList.length > 0;
}
