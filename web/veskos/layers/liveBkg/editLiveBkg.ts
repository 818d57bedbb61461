// What the editor of live backgrounds does. Nothing of it reaches a device before it is saved.
import { atEnd } from '../../api/stores/owners';
import { EditorAttrKind } from '../../foundation/enums/editor';
import { ScreenType } from '../../foundation/enums/screen';
import { LiveBkgType } from '../../foundation/enums/source';
import { businessLogger } from '../../foundation/logging/logger';
import type { SourceReference } from '../../foundation/types/layer';
import type { LiveBkgItem, LiveBkgSource } from '../../foundation/types/source';
import { readScreen } from '../../screens/stores/screenStore';
import { selectLayers } from '../actions/selectLayers';
import { EditorMode, editorModeAtom } from '../editorMode';
import { useEditorStore } from '../layerEditorStore';
import { findEditorScreen } from '../lookups/findEditorScreen';
import { activateScreenFromList } from '../screenActivation';
import { findKeptLiveBkg, isEditingLiveBkg, type KeptLiveBkg, useLiveBkgEditStore } from './liveBkgEditStore';
import { createDefaultBkgData, initializeSlotList, type LiveBkgSlot } from './liveBkgSlots';

const store = useLiveBkgEditStore;

/**
 * Opens a slot in the editor. Changes of another slot that were not saved are lost: `hasUnsavedLiveBkg` tells of them.
 */
export function handleSlotActive(slot: LiveBkgSlot, screenGuid: string): void {
  const { currentEditItem, currentScreenLiveBkgList } = store.getState();
  const isOfSlot = ({ serial, screenGuid: guid }: LiveBkgItem) => serial === slot.serial && guid === screenGuid;
  if (currentEditItem && isOfSlot(currentEditItem)) return;
  const item = slot.isAdded ? currentScreenLiveBkgList.find(isOfSlot) : createDefaultBkgData(slot, screenGuid);
  if (item) store.setState({ currentEditItem: item, previousTypeData: item });
  else businessLogger.warn(`未找到 serial=${slot.serial}, screenGuid=${screenGuid} 的 LiveBKG 数据`);
}

export function setDefaultEditItem(screenGuid: string | undefined, type: ScreenType, sn: string | undefined): void {
  if (!screenGuid) {
    businessLogger.warn('屏幕 GUID 为空，无法设置默认编辑项');
    return;
  }
  const { currentScreenLiveBkgList, interruptedItem: interrupted } = store.getState();
  const [first] = currentScreenLiveBkgList;
  const [slot] = initializeSlotList(screenGuid, type, sn);
  if (interrupted?.screenGuid === screenGuid) {
    const stored = findKeptLiveBkg(currentScreenLiveBkgList, interrupted);
    // The name is never part of the edit. A live background that has been deleted meanwhile is made anew by the next
    // save.
    const change = stored ? { name: stored.name } : { id: -interrupted.serial };
    store.setState({ currentEditItem: { ...interrupted, ...change }, interruptedItem: undefined });
  } else if (first) store.setState({ currentEditItem: first });
  else if (slot) store.setState({ currentEditItem: createDefaultBkgData(slot, screenGuid) });
}

export function enterEditLiveBKGMode(): void {
  const { activatedScreenData: screen, setCurEditorAttr } = useEditorStore.getState();
  if (isEditingLiveBkg()) return;
  // No layer stays selected, so that no key can change one that is out of sight.
  selectLayers([]);
  editorModeAtom.set(EditorMode.layerEdit);
  setCurEditorAttr(EditorAttrKind.LiveBKGAttr);
  if (screen) setDefaultEditItem(screen.guid, screen.type ?? ScreenType.normal, screen.snList[0]);
  else businessLogger.warn('当前没有激活的屏幕，无法设置默认编辑项');
}

// What is being edited belongs to the project that its device has now.
atEnd('device', (sn) => {
  const { currentEditItem: edited, interruptedItem: interrupted } = store.getState();
  if (edited?.sn === sn) exitEditLiveBKGMode();
  if (interrupted?.sn === sn) store.setState({ interruptedItem: undefined });
});

export function exitEditLiveBKGMode(): void {
  if (!isEditingLiveBkg()) return;
  const editedGuid = store.getState().currentEditItem?.screenGuid;
  store.setState({ previousTypeData: undefined, currentEditItem: undefined });
  useEditorStore.getState().setCurEditorAttr(EditorAttrKind.LayerAttr);
  businessLogger.info('退出编辑 LiveBKG 状态');
  if (editedGuid) turnToShownScreens(editedGuid);
}

/**
 * Activates a screen of the canvas in place of the edited one, if that is not among them. The canvas may have got other
 * screens meanwhile, by a choice at the desk, and nobody would see what the tools change on the edited one.
 */
function turnToShownScreens(editedGuid: string): void {
  const { activatedScreen, viewScreenList } = useEditorStore.getState();
  const shown = viewScreenList.flatMap((guid) => [guid, ...listMembers(guid)]);
  if (activatedScreen?.guid === editedGuid && !shown.includes(editedGuid)) activateScreenFromList(viewScreenList);
}

const listMembers = (guid: string) => (findEditorScreen(guid)?.normalScreenList ?? []).map((member) => member.guid);

const NOTHING_EDITED = '当前没有正在编辑的 LiveBKG 项';

/** Changes the edited item. Without one, the log says with this complaint what could not be done. */
function changeEditItem(complaint: string, change: (item: KeptLiveBkg) => KeptLiveBkg): boolean {
  const { currentEditItem: item } = store.getState();
  if (item) store.setState({ currentEditItem: change(item) });
  else businessLogger.warn(complaint);
  return item !== undefined;
}

export const clearLiveBKGSourceList = (): boolean =>
  changeEditItem(`${NOTHING_EDITED}，无法清空 sourceList`, (item) => {
    businessLogger.info(`临时清空 LiveBKG (id: ${item.id}, serial: ${item.serial}, name: ${item.name}) 的 sourceList`);
    return { ...item, sourceList: [] };
  });

/**
 * Gives the key by which the editor knows a source: its output, or the slot where one source covers the whole screen.
 */
export const getLiveBkgLayerKey = ({ type, serial }: LiveBkgItem, { outputId }: Pick<LiveBkgSource, 'outputId'>) =>
  type === LiveBkgType.screen ? serial : outputId;

/** Takes the sources with these keys away. */
export function deleteLiveBKGLayers(keys: readonly number[]): boolean {
  if (keys.length === 0) {
    businessLogger.warn('删除 LiveBKG 图层：layerIds 为空');
    return false;
  }
  return changeEditItem(`删除 LiveBKG 图层：${NOTHING_EDITED}`, (item) => {
    const sourceList = item.sourceList.filter((source) => !keys.includes(getLiveBkgLayerKey(item, source)));
    businessLogger.info(`删除 LiveBKG 图层：${keys.length} 个，剩余 ${sourceList.length} 个源`);
    return { ...item, sourceList };
  });
}

/** Switches between a source for each output and one for the whole screen. Switching back restores the sources. */
export function switchLiveBKGType(type: LiveBkgType): void {
  const { currentEditItem, previousTypeData: cached } = store.getState();
  if (currentEditItem?.type === type) return;
  changeEditItem(`切换 LiveBKG 类型：${NOTHING_EDITED}`, (item) => {
    store.setState({ previousTypeData: item });
    const { id, screenGuid, serial } = item;
    const isRestorable = cached?.screenGuid === screenGuid && cached.serial === serial && cached.type === type;
    businessLogger.info(
      `${isRestorable ? '从缓存恢复 LiveBKG 数据' : '切换 LiveBKG 类型并清空列表'}: id=${id}, type=${type}`,
    );
    const sources = isRestorable ? cached.sourceList : [];
    // The one source of a whole screen is bound to no output, whatever number its entry has.
    const isOfOutputs = type === LiveBkgType.interface;
    const sourceList = isOfOutputs ? filterSourceListByAvailableInterfaces(screenGuid, sources) : sources;
    return { ...item, type, sourceList };
  });
}

/** Leaves out the sources whose output has left the screen meanwhile. */
export function filterSourceListByAvailableInterfaces(screenGuid: string, sources: LiveBkgSource[]): LiveBkgSource[] {
  const screen = readScreen(screenGuid);
  if (!screen) {
    businessLogger.warn(`未找到 guid 为 ${screenGuid} 的屏幕，无法过滤接口`);
    return sources;
  }
  const ids = screen.mosaic.outputs.map(({ interfaceId }) => interfaceId);
  const kept = sources.filter(({ outputId }) => ids.includes(outputId));
  if (kept.length < sources.length) businessLogger.info(`过滤掉 ${sources.length - kept.length} 个不可用接口的源`);
  return kept;
}

export const toLiveBkgSource = ({ sourceId, sourceType }: SourceReference, outputId: number): LiveBkgSource => ({
  id: sourceId,
  type: sourceType,
  outputId,
  primary: { sourceId, sourceType },
});

/** Puts a source on its output. It replaces the one that is there, or the only one of the whole screen. */
export const addLiveBkgSource = (source: LiveBkgSource): boolean =>
  changeEditItem(`${NOTHING_EDITED}，无法添加源`, (item) => {
    const { type, sourceList } = item;
    const at = type === LiveBkgType.screen ? 0 : sourceList.findIndex(({ outputId }) => outputId === source.outputId);
    const isReplacing = sourceList[at] !== undefined;
    businessLogger.info(
      isReplacing
        ? `替换已存在的源: sourceId=${source.id}, outputId=${source.outputId}, index=${at}`
        : `添加源到 LiveBKG: id=${item.id}, sourceId=${source.id}, outputId=${source.outputId}`,
    );
    return { ...item, sourceList: isReplacing ? sourceList.with(at, source) : [...sourceList, source] };
  });
