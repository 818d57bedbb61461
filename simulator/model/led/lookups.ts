/*
 * Finds cabinets, canvases, ports, screens and records for the LED handlers, and refuses when an
 * id is unknown, so callers need not deal with undefined. It also turns a selection made by
 * screen, port, canvas or cabinet into one share of cabinets per device.
 */
import type { CabinetSelection, TopologySelection } from '../../../web/veskos/api/contract/led/ledFields';
import { OnOff, ScreenType } from '../../../web/veskos/foundation/enums/screen';
import type { CabinetRecord } from '../../../web/veskos/foundation/types/cabinet';
import { requireWritable } from '../deviceStatus';
import { refuse } from '../Refusal';
import { findScreenByGuid, getShares } from '../screens/lookups';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { canvasesOf, placedCabinetIds } from './settleTopology';

/** Some cabinets of one device. */
export interface CabinetShare {
  device: DeviceState;
  /**
   * These are the device's own records and not copies, so a change to them changes the device.
   */
  cabinets: CabinetRecord[];
}

export const getCabinet = ({ cabinetList }: DeviceState, id: number) =>
  cabinetList.find(({ cabinetID }) => cabinetID === id) ?? refuse(`no cabinet ${id}`);

export const getCanvas = ({ canvasList }: DeviceState, id: number) =>
  canvasList.find(({ canvasID }) => canvasID === id) ?? refuse(`no canvas ${id}`);

export const getNetPort = ({ netPortList }: DeviceState, id: number) =>
  netPortList.find(({ netportID }) => netportID === id) ?? refuse(`no net port ${id}`);

/** The ports that back each other up: one takes over when the other fails. A screen can have switched this off. */
export const listActivePairs = ({ netportBackupPairs, screenList }: DeviceState) =>
  screenList.some(({ netportBackup }) => netportBackup.enableType === OnOff.on) ? netportBackupPairs : [];

export const getById = <Entry extends { id: number }>(entries: Entry[], id: number, kind: string) =>
  entries.find((entry) => entry.id === id) ?? refuse(`no ${kind} ${id}`);

/**
 * A screen of another type is refused like one that does not exist.
 */
export function getLedScreen(device: DeviceState, guid: string) {
  const screen = findScreenByGuid(device, guid);
  return screen?.type === ScreenType.LED ? screen : refuse(`no LED screen ${guid}`);
}

export const getWritable = (step: Step, sn: string) => requireWritable(step.getDevice(sn));

/**
 * Counts up first and then returns: after 7 comes 8. Cabinet groups and library entries of all
 * devices draw on this one counter, so a new id is not given out twice.
 */
export const nextRecordId = ({ state }: Step) => ++state.lastLedRecordId;

/**
 * Repeated ids are dropped and the order of first mention stays: 3, 1, 3 gives cabinets 3 and 1.
 * One unknown id refuses the whole share.
 */
export const shareOf = (device: DeviceState, ids: number[]): CabinetShare => ({
  device,
  cabinets: [...new Set(ids)].map((id) => getCabinet(device, id)),
});

/** The selected cabinets of all devices. A device without any is left out: in its report, no ids would mean all. */
export function selectCabinets(step: Step, selection: CabinetSelection | TopologySelection): CabinetShare[] {
  // Keyed by device, so that one reached by screen as well as by list ends up with a single share.
  const idsByDevice = new Map<DeviceState, number[]>();
  const add = (device: DeviceState, ids: number[]) =>
    idsByDevice.set(device, [...(idsByDevice.get(device) ?? []), ...ids]);

  for (const { device, screens } of getShares(step.state, selection.guidList ?? [])) {
    add(device, placedCabinetIds(screens.flatMap(({ screenId }) => canvasesOf(device, screenId))));
  }
  for (const entry of selection.list) {
    const device = step.getDevice(entry.sn);
    // The two kinds of selection spell this field differently.
    const portIds = 'netportIDs' in entry ? entry.netportIDs : entry.netPortIDs;
    add(device, entry.cabinetIDs);
    add(
      device,
      portIds.flatMap((id) => cabinetIdsOnPort(device, id)),
    );
    add(device, placedCabinetIds(entry.canvasIDs.map((id) => getCanvas(device, id))));
  }
  // Only devices with selected cabinets must be writable. Ids picked twice, such as by port and by
  // canvas, are merged in shareOf.
  return [...idsByDevice]
    .filter(([, ids]) => ids.length > 0)
    .map(([device, ids]) => shareOf(requireWritable(device), ids));
}

export const idsOf = (cabinets: { cabinetID: number }[]) => cabinets.map(({ cabinetID }) => cabinetID);

function cabinetIdsOnPort(device: DeviceState, portId: number): number[] {
  // Looking up the port first refuses an unknown id, which would otherwise just match no cabinets.
  const port = getNetPort(device, portId);
  return idsOf(device.cabinetList.filter(({ netportID }) => netportID === port.netportID));
}
