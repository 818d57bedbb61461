import { create } from 'zustand';
import { isEqual } from '../../../common/isEqual';
import { EditorAttrKind } from '../../foundation/enums/editor';
import { LiveBkgType } from '../../foundation/enums/source';
import type { LiveBkgItem } from '../../foundation/types/source';
import { LayerEditorStore } from '../layerEditorStore';

interface LiveBkgEditFields {
  /** The live background that is being edited. The device hears of it only when it is saved. */
  currentEditItem: LiveBkgItem | undefined;
  /** The live backgrounds that the devices keep for the activated screen. */
  currentScreenLiveBkgList: readonly LiveBkgItem[];
  /** The edited item as it was before its type was switched last, so that switching back restores its sources. */
  previousTypeData: LiveBkgItem | undefined;
  /**
   * The unsaved changes that the operator did not give up, because another screen was activated, maybe by a key of the
   * desk.
   */
  interruptedItem: LiveBkgItem | undefined;
}

interface LiveBkgEditState extends LiveBkgEditFields {
  setCurrentEditItem(item: LiveBkgItem | undefined): void;
  setCurrentScreenLiveBkgList(list: readonly LiveBkgItem[]): void;
  setPreviousTypeData(item: LiveBkgItem | undefined): void;
}

/** The store of the live backgrounds of the activated screen, with the one that is being edited. */
export const useLiveBkgEditStore = create<LiveBkgEditState>((set) => ({
  currentEditItem: undefined,
  currentScreenLiveBkgList: [],
  previousTypeData: undefined,
  interruptedItem: undefined,
  setCurrentEditItem: (currentEditItem) => set({ currentEditItem }),
  setCurrentScreenLiveBkgList: (currentScreenLiveBkgList) => set({ currentScreenLiveBkgList }),
  setPreviousTypeData: (previousTypeData) => set({ previousTypeData }),
}));

/** Whether the operating page edits a live background in place of layers. */
export const isEditingLiveBkg = ({ curEditorAttr } = LayerEditorStore.getState()) =>
  curEditorAttr === EditorAttrKind.LiveBKGAttr;

/**
 * Gives what the operator has chosen to be shown, whatever the order of the sources, and whichever backup runs in place
 * of one. A source for the whole screen is bound to no output.
 */
const getContent = ({ type, sourceList }: LiveBkgItem) => ({
  type,
  sources: sourceList
    .map(({ outputId, primary }) => [type === LiveBkgType.screen ? 0 : outputId, primary.sourceType, primary.sourceId])
    .sort(([a = 0], [b = 0]) => a - b),
});

/** Whether the editor holds changes that only a save brings to the device. */
export function hasUnsavedLiveBkg(
  state: Pick<LiveBkgEditFields, 'currentEditItem' | 'currentScreenLiveBkgList'>,
): boolean {
  const { currentEditItem: item, currentScreenLiveBkgList: list } = state;
  if (!item) return false;
  const stored = list.find(({ id }) => id === item.id);
  // A live background that has just been saved has its id before the device reports it.
  return stored ? !isEqual(getContent(item), getContent(stored)) : item.id <= 0 && item.sourceList.length > 0;
}
