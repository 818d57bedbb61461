import { create } from 'zustand';
import { EditorAttrKind } from '../../foundation/enums/editor';
import type { LiveBkgItem } from '../../foundation/types/source';
import { LayerEditorStore } from '../layerEditorStore';

interface LiveBkgEditFields {
  /** What the editor changes. The device hears of it only when it is saved. */
  currentEditItem: LiveBkgItem | undefined;
  /** What the devices keep for the activated screen. */
  currentScreenLiveBkgList: readonly LiveBkgItem[];
  /** The edited item as it was before its type was switched last, so that switching back restores its sources. */
  previousTypeData: LiveBkgItem | undefined;
}

interface LiveBkgEditState extends LiveBkgEditFields {
  setCurrentEditItem(item: LiveBkgItem | undefined): void;
  setCurrentScreenLiveBkgList(list: readonly LiveBkgItem[]): void;
  setPreviousTypeData(item: LiveBkgItem | undefined): void;
}

/** The live backgrounds of the activated screen, and the one that is being edited. */
export const useLiveBkgEditStore = create<LiveBkgEditState>((set) => ({
  currentEditItem: undefined,
  currentScreenLiveBkgList: [],
  previousTypeData: undefined,
  setCurrentEditItem: (currentEditItem) => set({ currentEditItem }),
  setCurrentScreenLiveBkgList: (currentScreenLiveBkgList) => set({ currentScreenLiveBkgList }),
  setPreviousTypeData: (previousTypeData) => set({ previousTypeData }),
}));

/** The operating page edits a live background in place of layers. */
export const isEditingLiveBkg = ({ curEditorAttr } = LayerEditorStore.getState()) =>
  curEditorAttr === EditorAttrKind.LiveBKGAttr;
