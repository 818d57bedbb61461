// Uniform control lets devices load and switch screens in step. The setting belongs to the models of the open project,
// and each device keeps it with the time of its last change. One setting is made here of what they tell.

import { create } from 'zustand';
import { createQueue } from '../../../common/createQueue';
import { isEqual } from '../../../common/isEqual';
import { repeatChange } from '../../api/changes/repeatChange';
import { type ChangeReply, cancelledReply, type Failure } from '../../api/client/serviceReply';
import { putProjectUnionSwitch } from '../../api/endpoints/station';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { ownedBy } from '../../api/stores/owners';
import { lasting } from '../../api/stores/terms';
import type { ModelId } from '../../foundation/enums/device';
import { OnOff } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import { afterBatch } from '../../foundation/stores/changeBatch';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { getCurrentProjectId, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import type { OneCtrlMultiEntry, UniformControl } from '../../foundation/types/deviceSettings';
import { stopAll } from '../../foundation/utils/stopAll';
import { readMissed } from '../reread/rereadSection';
import type { Description } from '../utils/xml/readers';
import { deviceManager, givesData } from './DeviceManager';

interface UniformControlState {
  /** The settings of the open project, one for each model. */
  curWorkInfo: { advanceCtrl: readonly UniformControl[] };
  /** Whether any model of the project switches in step. */
  isEnabled: boolean;
  /** The entries from which the last request was made. */
  entries: readonly Omit<OneCtrlMultiEntry, 'isSupportSelectMaster'>[];
}

export interface UniformDeviceType {
  modelId: ModelId;
  isSupportUniform: boolean;
  /** Whether the operator chooses which device leads. */
  isSupportSelectMaster: boolean;
}

type Entries = readonly OneCtrlMultiEntry[];
type Settings = readonly UniformControl[];

export const useMultiDeviceSync = ownedBy(
  'project',
  create<UniformControlState>(() => ({ curWorkInfo: { advanceCtrl: [] }, isEnabled: false, entries: [] })),
);

/** Gives the newest first. Of two with the same time the later one counts, so that what is shown is also what is sent. */
const byAge = (entries: Entries) => entries.toSorted((a, b) => a.updateTime - b.updateTime).reverse();
const findShared = (entries: Entries) => byAge(entries).find((entry) => !entry.isSupportSelectMaster);

/** Makes a model's setting. Models whose primary device cannot be chosen follow the newest setting among them. */
const toSetting = (entry: OneCtrlMultiEntry, shared: OneCtrlMultiEntry | undefined) => {
  const { enable = OnOff.off, master = '' } = (entry.isSupportSelectMaster ? entry : shared)?.advanceCtrl[0] ?? {};
  return { modelId: entry.modelId, enable, masterDevice: master };
};

/** Says for each model of the project what its description offers. */
export function listUniformDeviceTypes(): UniformDeviceType[] {
  const types = new Map<ModelId, UniformDeviceType>();
  for (const { sn, modelId } of useDeviceListStore.getState().deviceList) {
    const description = readDeviceXml(sn);
    if (description) types.set(modelId, toUniformDeviceType(modelId, description));
  }
  return [...types.values()];
}

export const toUniformDeviceType = (modelId: ModelId, description: Description): UniformDeviceType => ({
  modelId,
  isSupportUniform: description?.supports('Features.Device.OneCtrlMulti') ?? false,
  isSupportSelectMaster: Boolean(
    description?.feature()?.child('Features.Device.OneCtrlMulti.SelectMasterMode')?.number('Value'),
  ),
});

function withMasterChoice(entries: Entries, sn?: string): Entries {
  const types = new Map(listUniformDeviceTypes().map((type) => [type.modelId, type]));
  return entries.map((entry) => {
    if (entry.isSupportSelectMaster !== undefined) return entry;
    const type = types.get(entry.modelId) ?? toUniformDeviceType(entry.modelId, sn ? readDeviceXml(sn) : undefined);
    return { ...entry, isSupportSelectMaster: type.isSupportSelectMaster ? OnOff.on : OnOff.off };
  });
}

export function resolveModelAdvanceCtrl(entries: Entries, sn: string): UniformControl[] {
  const complete = withMasterChoice(entries, sn);
  const shared = findShared(complete);
  return complete.map((entry) => toSetting(entry, shared));
}

/** Puts the settings that devices tell into the list. Of two for one model, the later one counts. */
export function mergeAdvanceCtrl(advanceCtrl: Settings, entries: Entries, sn: string): UniformControl[] {
  const merged = new Map(advanceCtrl.map((setting) => [setting.modelId, setting]));
  for (const setting of resolveModelAdvanceCtrl(entries, sn)) {
    merged.set(setting.modelId, { ...merged.get(setting.modelId), ...setting });
  }
  return [...merged.values()];
}

export const anyAdvanceCtrlEnabled = (advanceCtrl: Settings) => advanceCtrl.some(({ enable }) => Boolean(enable));

export function applyOneCtrlMultiReport(entries: Entries, sn: string): void {
  if (!getCurrentProjectId() || entries.length === 0) {
    useMultiDeviceSync.setState({ isEnabled: false });
    return;
  }
  const advanceCtrl = mergeAdvanceCtrl(useMultiDeviceSync.getState().curWorkInfo.advanceCtrl, entries, sn);
  logger.info('一控多数据更新', { updateSn: sn, advanceCtrl });
  showSettings(advanceCtrl);
}

type Change = Partial<Pick<UniformControl, 'enable' | 'masterDevice'>>;

/** A change of a model's setting that the devices of this model have not told yet. */
interface Ahead {
  modelId: ModelId;
  change: Change;
  /** The time of the newest setting that they had told when the service took the change. Absent until it does. */
  toldUntil?: number;
}

/** The changes that are ahead of what the devices tell, oldest first. */
const aheads = ownedBy('project', new Set<Ahead>());

/** Gives the time of the newest setting that the devices of a model have told. */
const readToldTime = (modelId: ModelId) =>
  Math.max(...listEntries().flatMap((entry) => (entry.modelId === modelId ? entry.updateTime : [])));

/** Puts changes on top of settings that were told before them. */
function withChanges(settings: Settings, changes: Iterable<Ahead>): UniformControl[] {
  const merged = new Map(settings.map((setting) => [setting.modelId, setting]));
  for (const { modelId, change } of changes) {
    merged.set(modelId, { enable: OnOff.off, masterDevice: '', ...merged.get(modelId), ...change, modelId });
  }
  return [...merged.values()];
}

/**
 * Shows settings, with the changes that are ahead of them. The next request, which has the settings of all models, would
 * otherwise take these back.
 */
function showSettings(settings: Settings): void {
  for (const one of aheads) {
    // A newer setting may have an earlier time, as the clock that gives it can be set back.
    if (one.toldUntil !== undefined && readToldTime(one.modelId) !== one.toldUntil) aheads.delete(one);
  }
  const advanceCtrl = withChanges(settings, aheads);
  useMultiDeviceSync.setState({ curWorkInfo: { advanceCtrl }, isEnabled: anyAdvanceCtrlEnabled(advanceCtrl) });
}

/** Makes the request, with one setting for each model, in the order of the model ids. */
export function buildOneCtrlMultiRequest(entries: Entries) {
  const newestFirst = byAge(withMasterChoice(entries).filter(({ modelId }) => modelId));
  const shared = findShared(newestFirst);
  const newest = newestFirst
    .filter(({ modelId }, at) => newestFirst.findIndex((entry) => entry.modelId === modelId) === at)
    .sort((a, b) => a.modelId - b.modelId);
  const advanceCtrl = newest.map((entry) => toSetting(entry, shared));
  useMultiDeviceSync.setState({
    entries: newest.map(({ modelId, nodeId, updateTime }, at) => {
      const { enable = OnOff.off, masterDevice = '' } = advanceCtrl[at] ?? {};
      return { modelId, nodeId, updateTime, advanceCtrl: [{ enable, master: masterDevice }] };
    }),
  });
  return { projectId: getCurrentProjectId() ?? '', advanceCtrl };
}

type UniformControlBody = ReturnType<typeof buildOneCtrlMultiRequest>;

/**
 * Sends the settings of all models, each time as they are then: another console may have changed some of them. Reports of
 * that may have got lost, so what the page may lack is read before each request.
 */
async function push(occasion: string, build: () => UniformControlBody | undefined): Promise<Failure | undefined> {
  if (!getCurrentProjectId()) return undefined;
  const isOpen = lasting();
  const failure = await repeatChange(async (): Promise<ChangeReply> => {
    await readMissedSettings();
    const body = isOpen() ? build() : undefined;
    if (!body) return cancelledReply();
    logger.info(`一控多数据界面${occasion}下发>>>`, body);
    return putProjectUnionSwitch(body);
  });
  if (failure) logger.error('设置一控多工作模式失败', failure);
  return failure;
}

const readMissedSettings = () =>
  Promise.all(
    useDeviceListStore.getState().deviceList.map(({ sn }) => readMissed(sn, DeviceStoreKey.oneCtrlMultiStatus)),
  );

/** Sends one request at a time. Each has the settings of all models, so an older one may not come after a newer one. */
const inTurn = createQueue(lasting, cancelledReply());

/** Tells the devices that were away of what has changed meanwhile. */
export const pushUniformControlOnEnter = () => inTurn(() => push('进入', readWholeUniformControl));

/**
 * Changes the setting of these models. It is shown at once. After a refusal the page shows what the devices hold, and
 * the result is the reply with which it was refused.
 */
export async function changeUniformControl(modelIds: readonly ModelId[], change: Change): Promise<Failure | undefined> {
  const own = modelIds.map((modelId): Ahead => ({ modelId, change }));
  for (const one of own) aheads.add(one);
  showSettings(listPresent(useMultiDeviceSync.getState().curWorkInfo.advanceCtrl));
  const failure = await inTurn(() => sendChange(own));
  if (failure) {
    for (const one of own) aheads.delete(one);
    showSettings(readToldSettings());
  }
  return failure;
}

/** Sends a change with the settings of all models. Changes that were made after it are left to their own requests. */
async function sendChange(own: readonly Ahead[]): Promise<Failure | undefined> {
  const failure = await push('操作', () => {
    const due = [...aheads];
    const first = due.findIndex((one) => own.includes(one));
    const { advanceCtrl: shown } = useMultiDeviceSync.getState().curWorkInfo;
    const settings = withChanges(mergeAdvanceCtrl(shown, listEntries(), ''), due.slice(0, first));
    return toBody(withChanges(listPresent(settings), own));
  });
  if (failure) return failure;
  const told = readToldSettings();
  for (const one of own) {
    const isTold = told.some(
      (setting) => setting.modelId === one.modelId && isEqual({ ...setting, ...one.change }, setting),
    );
    if (isTold) aheads.delete(one);
    else one.toldUntil = readToldTime(one.modelId);
  }
  return undefined;
}

const toBody = (settings: Settings): UniformControlBody => ({
  projectId: getCurrentProjectId() ?? '',
  advanceCtrl: settings.map((one) => ({ ...one, masterDevice: one.masterDevice ?? '' })),
});

const readToldSettings = () => mergeAdvanceCtrl([], listEntries(), '');

/**
 * Leaves out models whose devices have all left the project. A primary device that has left it stays: the page says that
 * it is missing, until the operator chooses another one.
 */
function listPresent(settings: Settings): Settings {
  const { deviceList } = useDeviceListStore.getState();
  return settings.filter(({ modelId }) => deviceList.some((device) => device.modelId === modelId));
}

/**
 * Lists what the devices of the project tell, oldest first. A device without uniform control may tell that it is off,
 * which says nothing about the others.
 */
const listEntries = () =>
  byAge(
    useDeviceListStore
      .getState()
      .deviceList.filter(({ sn }) => readDeviceXml(sn)?.supports('Features.Device.OneCtrlMulti') !== false)
      .flatMap(({ sn }) => deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.oneCtrlMultiStatus) ?? []),
  ).reverse();

/**
 * Makes the body of the request for a page that opens. Gives nothing until every device that can be asked has told its
 * setting: an incomplete one would switch uniform control off.
 */
export function readWholeUniformControl(): UniformControlBody | undefined {
  const asked = useDeviceListStore
    .getState()
    .deviceList.filter((device) => givesData(device))
    .map(({ sn }) => ({ sn, description: readDeviceXml(sn) }));
  const isWhole = asked.every(
    ({ sn, description }) =>
      description &&
      (!description.supports('Features.Device.OneCtrlMulti') ||
        (deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.oneCtrlMultiStatus) &&
          !deviceManager.isReadingDue(sn, DeviceStoreKey.oneCtrlMultiStatus))),
  );
  const entries = listEntries();
  if (!isWhole || entries.length === 0) return undefined;
  // A change that was just made may not have been told yet, and would be taken back.
  return toBody(listPresent(withChanges(buildOneCtrlMultiRequest(entries).advanceCtrl, aheads)));
}

/** Forgets what these devices have told of their cascade. All is read again as soon as they answer. */
export function markOneCtrlMultiStale(snList: readonly string[]): void {
  for (const { sn } of useDeviceListStore.getState().deviceList) {
    if (!sn || !snList.includes(sn)) continue;
    deviceManager.markDeviceDataDirty(sn, [DeviceStoreKey.oneCtrlMultiStatus, DeviceStoreKey.linkStatus]);
    deviceManager.updateDeviceStoreByKey(sn, DeviceStoreKey.linkStatus, undefined);
  }
}

/** Keeps the setting in step with what the devices tell. Returns a function that stops this. */
export function followUniformControl(): () => void {
  let changedSn = '';
  const refresh = () => applyOneCtrlMultiReport(listEntries(), changedSn);
  return stopAll(
    deviceManager.watchSection(DeviceStoreKey.oneCtrlMultiStatus, (sn, entries) => {
      if (!entries) return;
      changedSn = sn;
      afterBatch(refresh);
    }),
    useDeviceListStore.subscribe(({ deviceList }, before) => {
      if (deviceList === before.deviceList) return;
      const isGone = (old: DeviceRecord) =>
        givesData(old) && deviceList.some((now) => now.sn === old.sn && !givesData(now));
      markOneCtrlMultiStale(before.deviceList.filter(isGone).map(({ sn }) => sn));
    }),
  );
}
