// Saves live backgrounds to the device of their screen that keeps them: the first one, when they are new. The page's
// lists follow its reports, not these replies.

import { isEqual } from '../../../common/isEqual';
import { toast } from '../../../kit/toast/toast';
import { readAnswer } from '../../api/changes/confirmChange';
import { describeRefusal, listRefusals } from '../../api/changes/tellRefusal';
import { type ChangeReply, type Failure, isSuccess, type ServiceReply } from '../../api/client/serviceReply';
import {
  deleteInterfaceLiveBkg,
  postInterfaceLiveBkgCreate,
  postInterfaceLiveBkgGeneral,
  postInterfaceLiveBkgUpdate,
} from '../../api/endpoints/interfaceSources';
import { atEnd } from '../../api/stores/owners';
import { confirmOnDevices } from '../../device/core/confirmOnDevices';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { LayerSourceType, LiveBkgType } from '../../foundation/enums/source';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { businessLogger } from '../../foundation/logging/logger';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceLiveBkgSourceList } from '../../foundation/stores/readDeviceSections';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { LiveBkgItem } from '../../foundation/types/source';
import { noteSourceChange } from '../actions/sourceChanges';
import { useEditorStore } from '../layerEditorStore';
import { filterSourceListByAvailableInterfaces } from './editLiveBkg';
import {
  findKeptLiveBkg,
  getContent,
  getLiveBkgKeeper,
  type KeptLiveBkg,
  useLiveBkgEditStore,
  withChosenSources,
} from './liveBkgEditStore';
import { initializeSlotList, type LiveBkgSlot, nameEmptySlot } from './liveBkgSlots';

const store = useLiveBkgEditStore;

/** Whether a save or a new name is under way. A second one is refused at once. */
let savingLock = false;

/** A new live background whose save was not answered. The device may have it all the same. */
let unanswered: KeptLiveBkg | undefined;

atEnd('device', (sn) => {
  if (unanswered?.sn === sn) unanswered = undefined;
});

const say = (id: MessageId) => formatMessage({ id });

/** Finds the device that a request goes to. Without an activated screen there is none, and nothing is sent. */
const findTarget = (item: { sn: string }) => ({
  sn: getLiveBkgKeeper(item, useEditorStore.getState().activatedScreenData?.snList),
  seq: tagSequence.next(DeviceReportTag.liveBkgEditTag),
});

/** Whether a name is empty to the reader. The operator has been told then. */
export function checkNameEmpty(name: string | undefined): boolean {
  if (name?.trim()) return false;
  toast.error(say('confit-name-empty-error'));
  businessLogger.warn('LiveBKG 名称不能为空');
  return true;
}

/** Whether the device has refused a name because another live background bears it. The operator has been told then. */
export function checkNameRepeatError(reply: ServiceReply, { id, name }: Partial<Pick<LiveBkgItem, 'id' | 'name'>>) {
  const isRepeated = !isSuccess(reply) && saysNameExists(reply.message);
  if (isRepeated) {
    toast.warning(say('common-name-repeat-msg'));
    businessLogger.error(`LiveBKG 名称已存在: id=${id ?? 'unknown'}, name=${name ?? 'unknown'}`, {
      responseMessage: reply.message,
    });
  }
  return isRepeated;
}

/** Whether a refusal reads like "name Aurora already exist". The name may be of any length. */
function saysNameExists(message: string): boolean {
  const place = message.search(/name\s/i);
  return place >= 0 && /\salready\s+exist/i.test(message.slice(place + 'name '.length));
}

async function whileLocked(action: string, save: () => Promise<boolean>): Promise<boolean> {
  if (savingLock) {
    businessLogger.warn(`正在保存 LiveBKG 配置，跳过${action}`);
    toast.warning(say('device-is-busy'));
    return false;
  }
  savingLock = true;
  try {
    return await save();
  } finally {
    savingLock = false;
  }
}

function tellSaveFailure(action: string, reply: Failure, item: Pick<LiveBkgItem, 'id' | 'name'>, about = ''): void {
  if (reply.code === ReplyCode.cancelled || checkNameRepeatError(reply, item)) return;
  const { code, message } = reply;
  const isOfResources = code === ReplyCode.LIVE_BKG_RESOURCE;
  businessLogger.error(`${action}${isOfResources ? '（资源异常）' : ''}: ${about}code=${code}, message=${message}`);
  toast.error(
    isOfResources ? say('livebkg-resource-error-tip') : `${say('common-action-save-error')} ${describeRefusal(reply)}`,
  );
}

/**
 * Waits until a device has changed live backgrounds, and gives its refusal. Where layers show these, the change is an edit
 * of those too, so a switch that is pressed next waits for it.
 */
function confirmSources(sn: string, ids: readonly number[], request: Promise<ChangeReply>, isDone: () => boolean) {
  const answer = confirmOnDevices([sn], DeviceStoreKey.liveBkgSourceList, request, isDone);
  const settled = answer.then((failure) => !failure);
  noteSourceChange({ settled, end: () => settled }, (layer) => {
    const { sourceType, sourceId } = layer.source.general;
    return layer.sn === sn && sourceType === LayerSourceType.liveBKG && ids.includes(sourceId);
  });
  return answer;
}

/** Saves what is being edited. False when it was not saved; it then stays as it was edited. */
export const saveLiveBKGConfig = () =>
  whileLocked('重复请求', async () => {
    const { currentEditItem } = store.getState();
    if (!currentEditItem) {
      businessLogger.warn('当前没有正在编辑的 LiveBKG 项，无法保存');
      return false;
    }
    const item = settleSlot(dropHiddenSources(currentEditItem));
    if (checkNameEmpty(item.name)) return false;
    const target = findTarget(item);
    // A backup that runs now must not stay when the chosen source is back.
    const { id, sn: _, ...created } = withChosenSources(item);
    const request =
      id > 0 ? postInterfaceLiveBkgUpdate([{ id, ...created }], target) : postInterfaceLiveBkgCreate(created, target);
    const readStored = () => readDeviceLiveBkgSourceList(target.sn);
    const isSaved = () =>
      readStored().some(
        (one) =>
          (id > 0 ? one.id === id : one.screenGuid === item.screenGuid) &&
          one.name === item.name &&
          isEqual(getContent(one), getContent(item)),
      );
    const failure = await confirmSources(target.sn, [id], request, isSaved);
    if (id <= 0) unanswered = failure?.code === ReplyCode.failure ? item : undefined;
    if (failure) {
      tellSaveFailure('保存 LiveBKG 配置失败', failure, item);
      return false;
    }
    toast.success(say('common-action-save-success'));
    takeSavedList(target.sn, (await readAnswer(request))?.list ?? readStored());
    return true;
  });

/**
 * Takes away the sources whose output has left the screen. The device refuses these, and the operator does not see them
 * in the editor, so no edit would ever make the save succeed.
 */
function dropHiddenSources(item: KeptLiveBkg): KeptLiveBkg {
  if (item.type === LiveBkgType.screen) return item;
  const sourceList = filterSourceListByAvailableInterfaces(item.screenGuid, item.sourceList);
  if (sourceList.length === item.sourceList.length) return item;
  const shown = { ...item, sourceList };
  store.setState({ currentEditItem: shown });
  return shown;
}

/**
 * Finds a place for a new live background whose slot has been filled meanwhile. What an unanswered save has left there
 * is changed. Saved as a new one once more, it would be refused for its own name. Next to that of another console, the
 * new one takes the next free slot.
 */
function settleSlot(item: KeptLiveBkg): KeptLiveBkg {
  const isSame = (one: LiveBkgItem | undefined) => one?.serial === item.serial && one.screenGuid === item.screenGuid;
  const { currentScreenLiveBkgList } = store.getState();
  const stored = item.id > 0 ? undefined : currentScreenLiveBkgList.find(isSame);
  if (!stored) return item;
  if (isSame(unanswered) && stored.name === unanswered?.name) return { ...item, id: stored.id, sn: stored.sn };

  const screen = useEditorStore.getState().activatedScreenData;
  const slots = screen ? initializeSlotList(screen.guid, screen.type, screen.snList[0]) : [];
  const free = slots.find(({ isAdded }) => !isAdded);
  if (!free) return item;
  const { id, serial } = free;
  const moved = { ...item, id, serial, name: item.name === nameEmptySlot(item.serial) ? free.name : item.name };
  store.setState({ currentEditItem: moved });
  return moved;
}

/**
 * The reply lists what was saved, or all that the screen has now. A new live background gets its id from it, so the
 * next save changes it.
 */
function takeSavedList(sn: string, saved: readonly LiveBkgItem[]): void {
  const withId = (edited: KeptLiveBkg | undefined) => {
    const stored = saved.find((item) => item.serial === edited?.serial && item.screenGuid === edited.screenGuid);
    return edited && stored && stored.id !== edited.id ? { ...edited, sn, id: stored.id } : edited;
  };
  // The operator may have turned to another screen before the answer came.
  const { currentEditItem, interruptedItem } = store.getState();
  store.setState({ currentEditItem: withId(currentEditItem), interruptedItem: withId(interruptedItem) });
}

/**
 * Renames the edited live background, a new one by saving it. One that is stored gets nothing but its name: it may be
 * on air, where the edited sources go by a save only.
 */
export async function changeBKGName(id: number, name: string, slots: readonly LiveBkgSlot[]): Promise<boolean> {
  const slot = slots.find((one) => one.id === id);
  if (!slot) {
    businessLogger.warn(`未找到 ID 为 ${id} 的坑位`);
    return false;
  }
  if (checkNameEmpty(name)) return false;
  const { currentEditItem: item } = store.getState();
  if (item?.id !== id && item?.serial !== slot.serial) {
    businessLogger.warn(`修改名称的项不是当前编辑项: id=${id}`);
    return false;
  }
  if (item.id > 0) return renameLiveBKGSourceInList(item, name);
  store.setState({ currentEditItem: { ...item, name: name.trim() } });
  if (await saveLiveBKGConfig()) return true;
  // Another slot may have been opened meanwhile.
  const { currentEditItem: now } = store.getState();
  if (now?.serial === item.serial && now.screenGuid === item.screenGuid) {
    store.setState({ currentEditItem: { ...now, name: item.name } });
    businessLogger.info(`保存失败，已恢复 currentEditItem 的名称: ${item.name}`);
  }
  return false;
}

/** Renames a stored live background, and nothing else of it. */
export const renameLiveBKGSourceInList = ({ sn, id }: DeviceKey, name: string) =>
  whileLocked('重命名请求', async () => {
    if (id <= 0) {
      businessLogger.warn(`重命名 LiveBKG 失败：非法 id=${id}`);
      return false;
    }
    if (checkNameEmpty(name)) return false;
    if (!findKeptLiveBkg(store.getState().currentScreenLiveBkgList, { sn, id })) {
      businessLogger.warn(`重命名 LiveBKG 失败：未找到 id=${id} 的 LiveBKG`);
      return false;
    }
    const trimmed = name.trim();
    const request = postInterfaceLiveBkgGeneral([{ id, general: { name: trimmed } }], {
      sn,
      seq: tagSequence.next(DeviceReportTag.liveBkgRenameTag),
    });
    const isRenamed = () => readDeviceLiveBkgSourceList(sn).some((one) => one.id === id && one.name === trimmed);
    const failure = await confirmOnDevices([sn], DeviceStoreKey.liveBkgSourceList, request, isRenamed);
    if (failure) {
      tellSaveFailure('重命名 LiveBKG 失败', failure, { id, name }, `id=${id}, `);
      return false;
    }
    toast.success(say('common-action-save-success'));
    businessLogger.info(`重命名 LiveBKG 成功: id=${id}, name=${trimmed}`);
    return true;
  });

/**
 * Deletes live backgrounds. Gives the reasons of the devices that have refused, or nothing when it has worked. The list
 * shrinks when the devices report the deletion.
 */
export async function deleteLiveBKGSource(doomed: readonly DeviceKey[]): Promise<Failure | string | undefined> {
  // Some may be gone already: by another console, or by a first try that only one of their devices has refused.
  const { currentScreenLiveBkgList: list } = store.getState();
  const left = doomed.filter((item) => findKeptLiveBkg(list, item));
  if (left.length === 0) businessLogger.warn('删除 LiveBKG 源：ids 为空');
  const idsOf = (sn: string) => left.flatMap((item) => (item.sn === sn ? item.id : []));
  return listRefusals([...new Set(left.map(({ sn }) => sn))], (sn) => deleteOnDevice(sn, idsOf(sn)));
}

async function deleteOnDevice(sn: string, ids: readonly number[]): Promise<Failure | undefined> {
  const request = deleteInterfaceLiveBkg(
    ids.map((id) => ({ id })),
    { sn, seq: tagSequence.next(DeviceReportTag.liveBkgDeleteTag) },
  );
  const areGone = () => readDeviceLiveBkgSourceList(sn).every(({ id }) => !ids.includes(id));
  const failure = await confirmSources(sn, ids, request, areGone);
  if (!failure) {
    businessLogger.info(`删除 LiveBKG 源成功: 删除了 ${ids.length} 个源，ids=${ids.join(',')}`);
    return undefined;
  }
  businessLogger.error(`删除 LiveBKG 源失败: code=${failure.code}, message=${failure.message}`);
  return failure;
}
