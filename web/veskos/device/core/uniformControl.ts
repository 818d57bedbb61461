// Uniform control lets devices load and switch screens in step. The setting belongs to the models of the open project,
// and each device keeps it with the time of its last change. One setting is made here of what they tell.
import { create } from 'zustand';
import { createQueue } from '../../../common/createQueue';
import { type Failure, failedReply, toFailure } from '../../api/client/serviceReply';
import { putProjectUnionSwitch } from '../../api/endpoints/station';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import type { ModelId } from '../../foundation/enums/device';
import { OnOff } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import { afterBatch } from '../../foundation/stores/changeBatch';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { getCurrentProjectId, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { OneCtrlMultiEntry, UniformControl } from '../../foundation/types/deviceSettings';
import { stopAll } from '../../foundation/utils/stopAll';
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

export const useMultiDeviceSync = create<UniformControlState>(() => ({
  curWorkInfo: { advanceCtrl: [] },
  isEnabled: false,
  entries: [],
}));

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

/** The changes that the service has not answered yet, oldest first. */
const underWay = new Set<{ modelIds: readonly ModelId[]; change: Change }>();

/**
 * Shows settings, with the changes that are under way. What the devices tell meanwhile is older than these, and the
 * next request, which has the settings of all models, would take them back.
 */
function showSettings(settings: Settings): void {
  const advanceCtrl = settings.map((setting): UniformControl => {
    const newer = [...underWay].filter(({ modelIds }) => modelIds.includes(setting.modelId));
    return Object.assign({ ...setting }, ...newer.map(({ change }) => change));
  });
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

async function push(body: UniformControlBody): Promise<Failure | undefined> {
  const failure = toFailure(await putProjectUnionSwitch(body));
  if (failure) logger.error('设置一控多工作模式失败', failure);
  return failure;
}

/** Tells the devices that were away of what has changed meanwhile. */
export async function pushUniformControlOnEnter(body: UniformControlBody): Promise<Failure | undefined> {
  if (!getCurrentProjectId()) return undefined;
  logger.info('一控多数据界面进入下发>>>', body);
  return push(body);
}

export async function pushUniformControlOnChange(body: UniformControlBody): Promise<Failure | undefined> {
  if (!getCurrentProjectId()) return undefined;
  logger.info('一控多数据界面操作下发>>>', body);
  return push(body);
}

/** Each request has the settings of all models, so one that arrives late would take newer changes back. */
const inTurn = createQueue();

/**
 * Changes the setting of these models. It is shown at once. After a refusal the page shows what the devices hold, and
 * the result is the reply with which it was refused.
 */
export function changeUniformControl(modelIds: readonly ModelId[], change: Change): Promise<Failure | undefined> {
  const known = new Map(useMultiDeviceSync.getState().curWorkInfo.advanceCtrl.map((one) => [one.modelId, one]));
  for (const modelId of modelIds) {
    known.set(modelId, { enable: OnOff.off, masterDevice: '', ...known.get(modelId), ...change, modelId });
  }
  const own = { modelIds, change };
  underWay.add(own);
  showSettings(keepPresent([...known.values()]));
  return inTurn(async () => {
    if (!underWay.has(own)) return failedReply('the project was closed');
    const advanceCtrl = keepPresent(useMultiDeviceSync.getState().curWorkInfo.advanceCtrl);
    const failure = await pushUniformControlOnChange({ projectId: getCurrentProjectId() ?? '', advanceCtrl });
    underWay.delete(own);
    if (failure) showSettings(mergeAdvanceCtrl([], listEntries(), ''));
    return failure;
  });
}

/** Leaves out the models whose devices have all left the project, or the service would refuse their primary device. */
function keepPresent(settings: Settings) {
  const present = new Set(useDeviceListStore.getState().deviceList.map(({ modelId }) => modelId));
  return settings
    .filter(({ modelId }) => present.has(modelId))
    .map((one) => ({ ...one, masterDevice: one.masterDevice ?? '' }));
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
          !deviceManager.isDeviceDataDirty(sn, DeviceStoreKey.oneCtrlMultiStatus))),
  );
  const entries = listEntries();
  return isWhole && entries.length > 0 ? buildOneCtrlMultiRequest(entries) : undefined;
}

/** Forgets what these devices have told of their cascade. Their settings are read again as soon as they answer. */
export function markOneCtrlMultiStale(snList: readonly string[]): void {
  const listed = useDeviceListStore.getState().deviceList.filter(({ sn }) => sn && snList.includes(sn));
  for (const { sn } of listed) {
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
    useProjectDeviceStore.subscribe(({ project }, before) => {
      if (project?.identify !== before.project?.identify) {
        underWay.clear();
        useMultiDeviceSync.setState(useMultiDeviceSync.getInitialState());
      }
    }),
    useDeviceListStore.subscribe(({ deviceList }, before) => {
      if (deviceList === before.deviceList) return;
      const gone = before.deviceList.filter(
        (old) => givesData(old) && deviceList.some((now) => now.sn === old.sn && !givesData(now)),
      );
      if (gone.length > 0) markOneCtrlMultiStale(gone.map(({ sn }) => sn));
    }),
  );
}
