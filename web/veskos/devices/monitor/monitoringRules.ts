// The rules of the monitoring page: what is wrong where, and in which colour it is shown.
import { getPortPlace } from '../../device/cabinets/portPlace';
import { deviceManager } from '../../device/core/DeviceManager';
import { LinkState, SignalState } from '../../foundation/enums/interface';
import { AbnormalCategory } from '../../foundation/enums/monitoring';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { CabinetRecord } from '../../foundation/types/cabinet';
import type { AbnormalCounts, AlarmRecord, CabinetAbnormality, MonitorAlarm } from '../../foundation/types/monitoring';
import type { NetPortRecord } from '../../foundation/types/topology';

export const NO_POSITION = '- -';
const MAX_RECORDS = 10_000;

const listPorts = (sn: string) => deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.netPortList) ?? [];

const nameDevice = (sn: string) => deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.baseInfo)?.deviceName ?? sn;

/** Names what a record is about. A port has the number that stands on the device, as in "Wall_P1". */
export function recordPlaceLabel({ cabinetID, netportID }: Pick<AlarmRecord, 'cabinetID' | 'netportID'>, sn: string) {
  if (cabinetID !== undefined) return cabinetPositionLabel(cabinetID, sn);
  const port = listPorts(sn).find((one) => one.netportID === netportID);
  return port ? `${nameDevice(sn)}_P${port.netportIndex + 1}` : nameDevice(sn);
}

/** Names the place of a cabinet: its device, its port and its place along the cable, as in "Wall_P1_3". */
export function cabinetPositionLabel(cabinetID: number | undefined, sn: string): string {
  const list = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.cabinetList);
  const cabinet = list && !('bcpList' in list) ? indexOf(list).get(cabinetID) : undefined;
  return cabinet ? toCabinetPosition(nameDevice(sn), cabinet, listPorts(sn)) : NO_POSITION;
}

/** The cabinets of each list by their id. A log asks for thousands of positions, each among thousands of cabinets. */
const indexes = new WeakMap<readonly CabinetRecord[], Map<number | undefined, CabinetRecord>>();

function indexOf(list: readonly CabinetRecord[]) {
  const index = indexes.get(list) ?? new Map(list.map((cabinet) => [cabinet.cabinetID, cabinet]));
  indexes.set(list, index);
  return index;
}

export const toCabinetPosition = (deviceName: string, ...cabinetAndPorts: Parameters<typeof getPortPlace>) =>
  `${deviceName}_P${getPortPlace(...cabinetAndPorts).join('_')}`;

/**
 * Chooses the one thing to show that is wrong with a cabinet at this level. Heat comes first, because it does the most
 * harm.
 */
export function pickAbnormalCategory(
  states: readonly CabinetAbnormality[],
  id: number,
  level: keyof AbnormalCounts,
): AbnormalCategory {
  const status = states.find((state) => state.id === id)?.abnormalStatus;
  const { temperature, voltage, bitError } = AbnormalCategory;
  return [temperature, voltage, bitError].find((category) => (status?.[category][level] ?? 0) > 0) ?? temperature;
}

type PortColour = 'red' | 'gray' | 'green' | 'blue';

/**
 * Gives the colour of a port. `isNeeded` says that a fault of this port would show, because cabinets on a wall hang on
 * it: without a link such a port is red, and a spare one is grey.
 */
export function netportColour(linkState: LinkState, signal: SignalState, isNeeded: boolean): PortColour {
  if (linkState === LinkState.noLink) return isNeeded && signal === SignalState.noSignal ? 'red' : 'gray';
  if (isNeeded) return signal === SignalState.haveSignal ? 'green' : 'red';
  return signal === SignalState.haveSignal ? 'blue' : 'gray';
}

/** Gives the state of a port's link, with forms of its own for a port that stands by for another. */
export function netportSignalState(status: LinkState, isBackup: boolean): SignalState {
  if (status === LinkState.normalLink) return isBackup ? SignalState.haveSignalBackup : SignalState.haveSignal;
  if (status === LinkState.noLink) return isBackup ? SignalState.noSignalBackup : SignalState.noSignal;
  if (status === LinkState.astableSignal) return isBackup ? SignalState.astableSignalBackup : SignalState.astableSignal;
  const isOverloaded = status === LinkState.superLoadLink || status === LinkState.superLoadNoLink;
  if (!isOverloaded) return SignalState.disabled;
  return isBackup ? SignalState.superLoadBackup : SignalState.superLoad;
}

/**
 * The names of states in the pictures of rear panels, where they differ. The pictures know an overload only in its
 * plain form.
 */
const PANEL_STATES: Partial<Record<SignalState, string>> = {
  [SignalState.superLoad]: 'superload',
  [SignalState.superLoadBackup]: 'superload',
};

export interface NetportStatus {
  netPortId: number;
  fiberPortId: number;
  status: LinkState;
}

/**
 * Shows the state of each port on the picture of the device's rear panel. `elementField` names the field of a port that
 * holds the id of its element there; a port without one, or without a status, is left as it is.
 */
export function updateNetportPanelStates<Field extends string>(
  ports: readonly (Pick<NetPortRecord, 'netportID' | 'fiberPortId'> & { [Key in Field]?: string })[],
  elementField: Field,
  backup: { isAllBackup: boolean; pairs: readonly { backupNetportId: number }[] },
  statuses: readonly NetportStatus[],
  panel: { updatePanelState(elementId: string, state: string): void },
): void {
  for (const port of ports) {
    const elementId = port[elementField];
    const entry = statuses.find(
      ({ netPortId, fiberPortId }) => netPortId === port.netportID && fiberPortId === port.fiberPortId,
    );
    if (!elementId || !entry) continue;
    const isBackup =
      backup.isAllBackup || backup.pairs.some(({ backupNetportId }) => backupNetportId === port.netportID);
    const state = netportSignalState(entry.status, isBackup);
    panel.updatePanelState(elementId, PANEL_STATES[state] ?? SignalState[state]);
  }
}

/** A range of time, in milliseconds since 1970. Without an end it reaches until now. */
export interface TimeRange {
  start: number;
  end?: number;
}

export const isWithin = ({ time }: Pick<AlarmRecord, 'time'>, { start, end = Infinity }: TimeRange) =>
  time >= start && time <= end;

/**
 * Adds newly reported alarms to the list on the page. It keeps to the devices that the list has, and to the newest
 * records.
 */
export function mergeMonitorAlarms(
  alarms: readonly MonitorAlarm[],
  { monitorAlarmList, rangeTime }: { monitorAlarmList: readonly MonitorAlarm[]; rangeTime: TimeRange },
): MonitorAlarm[] {
  const fresh = alarms.filter(({ monitorAlarmInfo }) =>
    monitorAlarmInfo.records.some((one) => isWithin(one, rangeTime)),
  );
  return monitorAlarmList.map((shown) =>
    fresh
      .filter(({ sn }) => sn === shown.sn)
      .reduce((merged, { monitorAlarmInfo }) => merge(merged, monitorAlarmInfo), shown),
  );
}

function merge(shown: MonitorAlarm, { records, cabinetStates }: MonitorAlarm['monitorAlarmInfo']): MonitorAlarm {
  const old = shown.monitorAlarmInfo;
  const all = new Map([...old.records, ...records].map((record) => [record.id, record]));
  const states = new Map([...old.cabinetStates, ...cabinetStates].map((state) => [state.id, state]));
  return {
    ...shown,
    monitorAlarmInfo: { ...old, records: [...all.values()].slice(-MAX_RECORDS), cabinetStates: [...states.values()] },
  };
}
