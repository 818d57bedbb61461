import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import { listWritable } from '../deviceStatus';
import { refuse } from '../Refusal';
import type { DeviceState, ServiceState } from '../state';

/** The records that one device has of some screens. */
export interface Share {
  device: DeviceState;
  screens: DeviceScreenInfo[];
}

export const findScreen = ({ screenList }: Pick<DeviceState, 'screenList'>, screenId: number) =>
  screenList.find((screen) => screen.screenId === screenId);

export const getScreen = (device: Pick<DeviceState, 'screenList'>, screenId: number) =>
  findScreen(device, screenId) ?? refuse(`no screen ${screenId}`);

export const findScreenByGuid = ({ screenList }: Pick<DeviceState, 'screenList'>, guid: string) =>
  screenList.find((screen) => screen.guid === guid);

export const getScreenByGuid = (device: Pick<DeviceState, 'screenList'>, guid: string) =>
  findScreenByGuid(device, guid) ?? refuse(`no screen ${guid}`);

export const findScreenOfOutput = ({ screenList }: Pick<DeviceState, 'screenList'>, interfaceId: number) =>
  screenList.find(({ mosaic }) => mosaic.outputs.some((output) => output.interfaceId === interfaceId));

/** The screens that a guid means. A super screen stands for its members, and any other screen for itself. */
export const membersOf = ({ superScreens }: ServiceState, guid: string): string[] =>
  superScreens.find((group) => group.guid === guid)?.normalScreenList.map((member) => member.guid) ?? [guid];

/** The records of these screens, device by device. Refuses an unknown guid. */
export function getShares(state: ServiceState, guids: string[]): Share[] {
  const wanted = guids.flatMap((guid) => membersOf(state, guid));
  const shares = Object.values(state.devices)
    .map((device) => ({ device, screens: device.screenList.filter(({ guid }) => wanted.includes(guid)) }))
    .filter(({ screens }) => screens.length > 0);
  const unknown = wanted.find((guid) => !shares.some(({ device }) => findScreenByGuid(device, guid)));
  return unknown === undefined ? shares : refuse(`no screen ${unknown}`);
}

/** Like `getShares`, but only of devices that take changes. With serial numbers only those devices are meant. */
export function getWritableShares(state: ServiceState, guids: string[], snList?: string[]): Share[] {
  const shares = getShares(state, guids).filter(({ device }) => snList?.includes(device.baseInfo.sn) ?? true);
  return listWritable(shares, ({ device }) => device);
}

/** The entry of a request for this screen, under its own guid or that of its super screen. */
export function entryFor<Entry>(
  state: ServiceState,
  screen: DeviceScreenInfo,
  entries: Entry[],
  guidOf: (entry: Entry) => string,
): Entry {
  return (
    entries.findLast((entry) => membersOf(state, guidOf(entry)).includes(screen.guid)) ??
    refuse(`no screen ${screen.guid}`)
  );
}

export const findSuperScreenOf = ({ superScreens }: ServiceState, memberGuid: string) =>
  superScreens.find(({ normalScreenList }) => normalScreenList.some(({ guid }) => guid === memberGuid));

/** The records of one normal screen. The guid of a super screen is refused. */
export const getOwnShares = (state: ServiceState, guid: string) =>
  getWritableShares(state, [guid]).map(({ device }) => ({ device, screen: getScreenByGuid(device, guid) }));
