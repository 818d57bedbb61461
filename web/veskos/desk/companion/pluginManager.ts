// The state of the companion's management window: what it knows of the plug-ins, and what it has their devices do.

import { createStore } from 'zustand/vanilla';
import { toast } from '../../../kit/toast/toast';
import { confirmChange, readAnswer, sendOnce } from '../../api/changes/confirmChange';
import { fetchCompanionPluginStatus, postPluginPower } from '../../api/endpoints/plugins';
import { DeviceOnlineState } from '../../foundation/enums/device';
import {
  PluginKind,
  PluginPowerOption,
  PluginRunState,
  PluginState,
  PluginUpgradeState,
} from '../../foundation/enums/plugins';
import { deviceDirectory } from '../../foundation/instances/currentDevice';
import { colon } from '../../foundation/messages/colon';
import { formatMessage } from '../../foundation/messages/lookup';
import { type PluginUpgradeEntry, plugInModel } from '../stores/plugInModel';
import type { CompanionDevice } from './companionDevices';

export type CompanionTab = 'switcher' | 'orlanmini';

interface PluginManager {
  /** The devices of each tab. Nothing until the main page has told of them. */
  lists: Partial<Readonly<Record<CompanionTab, readonly CompanionDevice[]>>>;
  tab: CompanionTab;
  currentSn: string | undefined;
  isEditing: boolean;
  checkedSns: readonly string[];
  /** The upgrades that have failed, until the operator has read of them. */
  upgradeErrMessage: readonly { sn: string; errCode: PluginState }[];
  isServiceAway: boolean;
}

/** @owner page */
export const pluginManagerStore = createStore<PluginManager>(() => ({
  lists: {},
  tab: 'switcher',
  currentSn: undefined,
  isEditing: false,
  checkedSns: [],
  upgradeErrMessage: [],
  isServiceAway: false,
}));

const { getState, setState } = pluginManagerStore;

export const listTabDevices = ({ lists, tab }: PluginManager) => lists[tab] ?? [];

export const findCurrentDevice = (manager: PluginManager) =>
  listTabDevices(manager).find(({ sn }) => sn === manager.currentSn);

const listAllDevices = () => Object.values(getState().lists).flatMap((devices) => devices ?? []);

export const findCompanionDevice = (sn: string) => listAllDevices().find((device) => device.sn === sn);

export const isUpgrading = (sn: string) =>
  plugInModel
    .getState()
    .plugInUpgradeResult.some((entry) => entry.sn === sn && entry.result === PluginUpgradeState.upgrade);

/** Shows a device, or the first one when it is not in the list. */
export function selectCompanionDevice(sn?: string): void {
  const devices = listTabDevices(getState());
  setState({ currentSn: (devices.find((device) => device.sn === sn) ?? devices[0])?.sn });
  followRunState();
}

export function showTab(tab: CompanionTab): void {
  setState({ tab });
  leaveEditing();
  selectCompanionDevice();
}

export const enterEditing = () => setState({ isEditing: true, checkedSns: [] });
export const leaveEditing = () => setState({ isEditing: false, checkedSns: [] });

/** Takes the new list of a tab's devices. What is known of their plug-ins stays. */
export function listDevices(tab: CompanionTab, devices: readonly CompanionDevice[]): void {
  const merged = devices.map((device) => {
    const { hasPlugIn, isStart, progressStatus } = findCompanionDevice(device.sn) ?? {};
    return { ...device, hasPlugIn, isStart, progressStatus };
  });
  const isThere = (sn: string) =>
    merged.some((device) => device.sn === sn && device.online === DeviceOnlineState.online);
  for (const { sn, deviceName } of getState().lists[tab] ?? []) {
    if (!isUpgrading(sn) || isThere(sn)) continue;
    setUpgradeEntry(sn);
    toast.error(`${deviceName}${colon()}${formatMessage({ id: 'plug-in-upgrade-lost' })}`);
  }
  setState(({ lists, checkedSns }) => ({
    lists: { ...lists, [tab]: merged },
    checkedSns: checkedSns.filter((sn) => tab !== getState().tab || merged.some((device) => device.sn === sn)),
  }));
  if (tab === getState().tab) selectCompanionDevice(getState().currentSn);
}

/** Notes what has become known of a device's plug-in. One that now runs has its page loaded anew. */
export function writePluginState(
  sn: string,
  change: Partial<Pick<CompanionDevice, 'hasPlugIn' | 'isStart' | 'progressStatus'>>,
): void {
  const before = findCompanionDevice(sn);
  if (!before) return;
  const { lists, currentSn } = getState();
  // A list that is still on its way stays unknown, or its tab would say that there are no devices.
  const write = (devices: readonly CompanionDevice[] | undefined) =>
    devices?.map((device) => (device.sn === sn ? { ...device, ...change } : device));
  setState({ lists: { switcher: write(lists.switcher), orlanmini: write(lists.orlanmini) } });
  if (sn !== currentSn) return;
  const hasStarted = change.isStart === PluginRunState.start && before.isStart !== PluginRunState.start;
  if (hasStarted) plugInModel.getState().setRefreshTime(Date.now());
  followRunState();
}

/** Shows the starting overlay while the device on display starts its plug-in. */
function followRunState(): void {
  plugInModel.getState().setIsLoading(findCurrentDevice(getState())?.isStart === PluginRunState.starting);
}

/**
 * Asks the devices how their plug-ins are. Each answer counts at once: until a silent device is given up, the others may
 * have reported something newer.
 */
export async function refreshPluginStates(snList: readonly string[]): Promise<void> {
  await Promise.all(snList.map(refreshPluginState));
  askAgainLater();
}

const nameState = (device: CompanionDevice | undefined) =>
  [device?.hasPlugIn, device?.isStart, device?.progressStatus].join();

async function refreshPluginState(sn: string): Promise<void> {
  const device = findCompanionDevice(sn);
  if (!device) return;
  const before = nameState(device);
  const asked = { ...device, hasPlugIn: undefined, isStart: undefined, progressStatus: undefined };
  const [answer] = await fetchCompanionPluginStatus<CompanionDevice>([sn], [asked]);
  // A device that does not answer keeps what is known of it.
  if (answer?.hasPlugIn === undefined) return;
  const known = findCompanionDevice(sn);
  // A report came before the answer, which may be about the state until then.
  if (nameState(known) !== before) return refreshPluginState(sn);
  const { hasPlugIn, isStart, progressStatus } = answer;
  const isStarting = known?.isStart === PluginRunState.starting;
  // While a device starts its plug-in, it still says that the plug-in is off.
  const keepsState = isStarting && isStart === PluginState.exit;
  writePluginState(sn, { hasPlugIn, progressStatus, ...(!keepsState && { isStart: toRunState(isStart) }) });
  const isUnderWay = progressStatus === PluginState.upgrade;
  if (isUnderWay && !isUpgrading(sn)) setUpgradeEntry(sn, { result: PluginUpgradeState.upgrade, rate: 0 });
  // The end of the upgrade was reported while nobody listened. If a package is still on its way to the device, the
  // upgrade has not begun there yet.
  if (!isUnderWay && isUpgrading(sn) && !plugInModel.getState().plugInUpgradeSn.includes(sn)) setUpgradeEntry(sn);
}

const ASK_AGAIN_MS = 5000;
let nextAsking: ReturnType<typeof setTimeout> | undefined; // @owner page

/** Asks the devices again after a pause, as one may still be starting when it is asked for the first time. */
function askAgainLater(): void {
  clearTimeout(nextAsking);
  const unknown = listAllDevices().filter(
    ({ online, hasPlugIn }) => online === DeviceOnlineState.online && hasPlugIn === undefined,
  );
  if (unknown.length === 0) return;
  nextAsking = setTimeout(() => void refreshPluginStates(unknown.map(({ sn }) => sn)), ASK_AGAIN_MS);
}

/** A plug-in that is being upgraded or has failed does not run, unless it was its end that has failed. */
export function toRunState(status: number | undefined): number | undefined {
  if (status === PluginState.closeFailed) return PluginRunState.start;
  const isKept = status === undefined || status === PluginState.start || status === PluginRunState.starting;
  return isKept ? status : PluginRunState.end;
}

interface PowerChange {
  sn: string;
  option: PluginPowerOption;
}

const toRequest = (option: PluginPowerOption, snList: readonly string[]) => ({
  options: snList.map((sn) => ({ sn, option, pluginType: PluginKind.companion })),
});

const FAILED = {
  [PluginPowerOption.start]: 'plug-in-start-failed',
  [PluginPowerOption.exit]: 'plug-in-exit-failed',
} as const;

const isRunning = (sn: string) => findCompanionDevice(sn)?.isStart === PluginRunState.start;

/**
 * Lists the devices that did not do as asked. A service that refuses names none, and then it is all of them. Without an
 * answer they may have done it, so they are asked. That tells at once whether a plug-in has ended, but not whether it is
 * starting.
 */
async function listFailed(
  option: PluginPowerOption,
  request: ReturnType<typeof postPluginPower>,
  asked: readonly string[],
): Promise<string[]> {
  const ask = async () => void (await refreshPluginStates(asked));
  if (option === PluginPowerOption.exit) {
    const failure = await confirmChange(request, ask, () => !asked.some(isRunning));
    if (failure) return failure.isInDoubt ? asked.filter(isRunning) : [...asked];
  } else {
    const failure = await sendOnce(request);
    if (failure?.isInDoubt) void ask();
    if (failure) return failure.isInDoubt ? [] : [...asked];
  }
  return ((await readAnswer(request))?.failSNList ?? []).map((entry) => (typeof entry === 'string' ? entry : entry.sn));
}

function applyPower(option: PluginPowerOption, snList: readonly string[]): void {
  for (const sn of snList) {
    if (option === PluginPowerOption.exit) writePluginState(sn, { isStart: PluginRunState.end });
    // The device's report can overtake the reply.
    else if (findCompanionDevice(sn)?.isStart !== PluginRunState.start) {
      writePluginState(sn, { isStart: PluginRunState.starting });
      clearTimeout(startTimers.get(sn));
      startTimers.set(
        sn,
        setTimeout(() => void endStarting(sn), STARTING_TIME_MS),
      );
    }
  }
}

const STARTING_TIME_MS = 60_000;
const startTimers = new Map<string, ReturnType<typeof setTimeout>>(); // @owner page

/** Asks a device that has not told how its start went. The report may have been lost, or there is none to come. */
async function endStarting(sn: string): Promise<void> {
  const isStarting = () => findCompanionDevice(sn)?.isStart === PluginRunState.starting;
  if (isStarting()) await refreshPluginStates([sn]);
  if (!isStarting()) return;
  writePluginState(sn, { isStart: PluginRunState.end });
  toast.error(
    `${findCompanionDevice(sn)?.deviceName}${colon()}${formatMessage({ id: FAILED[PluginPowerOption.start] })}`,
  );
}

/** Starts the plug-in of one device, or ends it. */
export async function startOrExitPlugin({ sn, option }: PowerChange): Promise<void> {
  if (option === PluginPowerOption.start && sn === getState().currentSn) plugInModel.getState().setIsLoading(true);
  await deviceDirectory.getDeviceToken(sn);
  const failed = await listFailed(option, postPluginPower(toRequest(option, [sn]), { sn }), [sn]);
  if (failed.length === 0) {
    applyPower(option, [sn]);
  } else {
    toast.error(formatMessage({ id: FAILED[option] }));
    followRunState();
  }
}

/** Starts or ends the plug-ins of the checked devices that are not in this state yet. */
export async function startOrExitChecked(option: PluginPowerOption): Promise<void> {
  // A plug-in that is still starting can be ended too.
  const wanted =
    option === PluginPowerOption.start ? [PluginRunState.end] : [PluginRunState.start, PluginRunState.starting];
  const devices = listTabDevices(getState()).filter(
    ({ sn, isStart, hasPlugIn }) =>
      // Another console may have begun to upgrade a device since it was checked.
      getState().checkedSns.includes(sn) && hasPlugIn && wanted.includes(Number(isStart)) && !isUpgrading(sn),
  );
  if (devices.length === 0) return;
  const snList = devices.map(({ sn }) => sn);
  const isCurrent = snList.some((sn) => sn === getState().currentSn);
  if (option === PluginPowerOption.start && isCurrent) plugInModel.getState().setIsLoading(true);
  const failed = await listFailed(option, postPluginPower(toRequest(option, snList)), snList);
  applyPower(
    option,
    snList.filter((sn) => !failed.includes(sn)),
  );
  if (failed.length > 0) {
    const names = devices.filter(({ sn }) => failed.includes(sn)).map(({ deviceName, ip }) => `${deviceName}(${ip})`);
    toast.error(names.join(',') + formatMessage({ id: FAILED[option] }));
    followRunState();
    return;
  }
  plugInModel.getState().setRefreshTime(Date.now());
  leaveEditing();
}

/** Replaces the upgrade entry of a device, or removes it. */
export function setUpgradeEntry(sn: string, entry?: Omit<PluginUpgradeEntry, 'sn'>): void {
  const { plugInUpgradeResult, setPlugInUpgradeResult } = plugInModel.getState();
  const others = plugInUpgradeResult.filter((one) => one.sn !== sn);
  setPlugInUpgradeResult(entry ? [...others, { sn, ...entry }] : others);
}
