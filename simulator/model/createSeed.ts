import { seedBench, seedBenchService } from './bench/seed';
import { seedDesk, seedDeskService } from './desk/seed';
import { seedSharedInput } from './interfaces/linkSharing';
import { seedInterfaces } from './interfaces/seed';
import { seedManySources } from './interfaces/seedManySources';
import { seedLayers } from './layers/seed';
import { seedLed, seedLedService } from './led/seed';
import { hangLargeWall } from './led/seedWorkshop';
import type { Files } from './machine';
import type { NodeSections } from './nodes/sections';
import { LED_WORKSHOP_SN, MACHINE_ROOM_SN, PROJECTION_ROOM_SN, seedNodeService, seedNodes } from './nodes/seed';
import { seedPictures } from './pictures/seed';
import { seedPresets } from './presets/seed';
import { seedScreenService, seedScreens } from './screens/seed';
import type { DeviceState, ServiceState } from './state';
import { seedSystem } from './system/seed';
import { asSent } from './transact';

/** The first input of the machine room, which is shared with the projection room. */
const SHARED_INPUT = 1;

/** What there is more of than usual, to try the console under load. */
export interface Crowd {
  /** How many large processors join the first project besides the usual devices. */
  extraDevices?: number;
  /** How many cabinets hang on one LED screen of the workshop. By default it has no screen yet. */
  cabinets?: number;
  /** How many inputs the first switcher has, in groups of five. */
  sources?: number;
}

/** The state of a service that has never been used. */
export function createSeed(
  deviceNetwork: string,
  files: Files,
  { extraDevices = 0, cabinets = 0, sources = 0 }: Crowd = {},
): ServiceState {
  const devices = seedNodes(deviceNetwork, extraDevices).map((node) => seedDevice(node, files));
  const workshop = devices.find(({ baseInfo }) => baseInfo.sn === LED_WORKSHOP_SN);
  if (workshop && cabinets > 0) hangLargeWall(workshop, cabinets, workshop.cabinetList[0]?.cabinetID ?? 1);
  if (devices[0] && sources > 0) seedManySources(devices[0], sources);
  const [machineRoom, projectionRoom] = [MACHINE_ROOM_SN, PROJECTION_ROOM_SN].map((sn) =>
    devices.find(({ baseInfo }) => baseInfo.sn === sn),
  );
  if (machineRoom && projectionRoom) seedSharedInput(machineRoom, SHARED_INPUT, projectionRoom);
  return asSent({
    devices: Object.fromEntries(devices.map((device) => [device.baseInfo.sn, device])),
    ...seedNodeService(),
    ...seedScreenService(),
    ...seedLedService(),
    ...seedDeskService(files),
    ...seedBenchService(),
    presetGroups: [],
    kept: {},
  });
}

/** Makes the state of a device. Each topic builds on the ones before it. */
export function seedDevice(node: NodeSections, files: Files): DeviceState {
  const wired = { ...node, ...seedInterfaces(node), ...seedSystem(node.baseInfo.sn), ...seedPictures(node, files) };
  const laidOut = { ...wired, ...seedScreens(wired) };
  const filled = { ...laidOut, ...seedLayers(laidOut, files) };
  return { ...filled, ...seedPresets(filled), ...seedLed(filled), ...seedDesk(node), ...seedBench(), kept: {} };
}
