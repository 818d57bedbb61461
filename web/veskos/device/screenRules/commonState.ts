// What the devices of a screen have in common. One of them may have refused a change or missed it, so none is taken to
// speak for the others.
import { isEqual } from '../../../common/isEqual';
import { isSuccess, type ServiceReply } from '../../api/client/serviceReply';
import { DEVICE_BLOCKING_STATES, DeviceBusinessState, RENEWING_STATES } from '../../foundation/enums/device';
import { MixedSwitchState } from '../../foundation/enums/editor';
import { OnOff } from '../../foundation/enums/screen';
import type { ScreenDevice } from '../../foundation/types/screenRecord';

type Presence = Pick<ScreenDevice, 'isOffline' | 'deviceStatus'>;

interface Shared<Share> {
  deviceList: readonly (Presence & { screenInfo: Share })[];
}

/** Whether a device follows what is pressed now. One that restarts or is upgraded is as good as away. */
const isPresent = ({ isOffline, deviceStatus = DeviceBusinessState.businessFree }: Presence) =>
  !isOffline && !RENEWING_STATES.includes(deviceStatus);

/** Whether a device surely takes what is pressed now. One in standby, for instance, may refuse it. */
export const isReady = (device: Presence) =>
  isPresent(device) && !DEVICE_BLOCKING_STATES.some((state) => state === device.deviceStatus);

/** Lists the devices that tell how a screen is now. What absent ones say is old, and counts only without any other. */
export function listPresent<Entry extends Presence>({ deviceList }: { deviceList: readonly Entry[] }) {
  const present = deviceList.filter(isPresent);
  return present.length > 0 ? present : deviceList;
}

export const listPresentShares = <Share>(screen: Shared<Share>): Share[] =>
  listPresent(screen).map(({ screenInfo }) => screenInfo);

/** Lists the screens that show something. Those of which all devices are away count only without any other. */
export function listAlive<Screen extends { deviceList: readonly Presence[] }>(
  screens: readonly Screen[],
): readonly Screen[] {
  const alive = screens.filter(({ deviceList }) => deviceList.some(isPresent));
  return alive.length > 0 ? alive : screens;
}

/** Whether a device of these screens is away. A move of the T-bar then stays unfinished there. */
export const isAnyAway = (screens: readonly { deviceList: readonly Presence[] }[]) =>
  screens.some(({ deviceList }) => !deviceList.every(isPresent));

/**
 * Sends a press to all devices of its screens. A service may refuse it for all when one is away or in standby, so it also
 * goes to the others by name. That happens in the same moment, since it could undo a newer press later. A device that is
 * back before this is told gets it by the request without names.
 */
export async function sendToReached(
  screens: readonly { deviceList: readonly (Presence & { sn: string })[] }[],
  send: (ofDevices: { snList?: string[] }) => Promise<ServiceReply>,
): Promise<ServiceReply> {
  const devices = screens.flatMap(({ deviceList }) => deviceList);
  const reached = devices.filter(isReady);
  const toAll = send({});
  if (reached.length === 0 || reached.length === devices.length) return toAll;
  const reply = await send({ snList: [...new Set(reached.map(({ sn }) => sn))] });
  if (isSuccess(reply)) return reply;
  // Those that are there may have done what they did not answer, whatever was said of the others.
  const replyOfAll = await toAll;
  return reply.isUnanswered && !isSuccess(replyOfAll) ? reply : replyOfAll;
}

/** Gives a value that all shares have, or nothing when they differ. */
export function readCommon<Share, Value>(screen: Shared<Share>, read: (share: Share) => Value): Value | undefined {
  const [first, ...others] = listPresentShares(screen).map(read);
  return others.every((value) => isEqual(value, first)) ? first : undefined;
}

/** Finds what one device has of a screen. */
export const findShare = <Share>(
  { deviceList }: { deviceList: readonly { sn: string; screenInfo: Share }[] },
  sn: string,
) => deviceList.find((share) => share.sn === sn)?.screenInfo;

/** Says whether something is on in all shares of these screens, in some or in none. */
export function readLight<Share>(screens: readonly Shared<Share>[], isOn: (share: Share) => unknown): MixedSwitchState {
  const shares = listAlive(screens).flatMap(listPresentShares);
  if (!shares.some(isOn)) return MixedSwitchState.unopen;
  return shares.every(isOn) ? MixedSwitchState.opened : MixedSwitchState.mix;
}

export const isOnAll = <Share>(screen: Shared<Share>, isOn: (share: Share) => unknown) =>
  readLight([screen], isOn) === MixedSwitchState.opened;

export const isOnAny = <Share>(screen: Shared<Share>, isOn: (share: Share) => unknown) =>
  readLight([screen], isOn) !== MixedSwitchState.unopen;

/** What a device has on of one screen. */
export interface HoldShare {
  guid: string;
  freeze: OnOff;
  ftb: { enable: OnOff };
  pgmEdit: OnOff;
  preview?: OnOff;
}

/** What one press begins on all chosen screens and another one ends, with how a device tells that it has it. */
export const HOLDS = {
  freeze: ({ freeze }: Pick<HoldShare, 'freeze'>) => freeze === OnOff.on,
  black: ({ ftb }: Pick<HoldShare, 'ftb'>) => ftb.enable === OnOff.on,
  pgmEdit: ({ pgmEdit }: Pick<HoldShare, 'pgmEdit'>) => pgmEdit === OnOff.on,
  preview: ({ preview }: Pick<HoldShare, 'preview'>) => preview === OnOff.on,
};

export type Hold = keyof typeof HOLDS;

/** A press that was to end a hold on these screens. Not all of their devices may have followed. */
export interface Release {
  hold: Hold;
  guids: readonly string[];
}

/** Gives the screens with the devices that take a press. Without any, all of them count. */
function listReady<Share>(screens: readonly Shared<Share>[]): readonly Shared<Share>[] {
  const ready = screens.map(({ deviceList }) => ({ deviceList: deviceList.filter(isReady) }));
  return ready.some(({ deviceList }) => deviceList.length > 0) ? ready : screens;
}

/**
 * Whether a press ends a hold on these screens. It does when all of them have it. But where a device has not followed the
 * last press, that is repeated, if the hold was to end on all of these. `isOn` tells what the operator had seen.
 */
export function endsWithPress(
  screens: readonly (Shared<HoldShare> & { guid: string })[],
  hold: Hold,
  releases: readonly Release[],
  isOn: (share: HoldShare) => boolean = HOLDS[hold],
): boolean {
  const light = readLight(listReady(screens), isOn);
  const released = releases.filter((release) => release.hold === hold).flatMap(({ guids }) => guids);
  const isRepeated = screens.every(({ guid }) => released.includes(guid));
  return light === MixedSwitchState.opened || (light === MixedSwitchState.mix && isRepeated);
}

/** Notes for screens whether the press that is sent now ends a hold there. Gives the new `releases`. */
export function noteRelease(releases: readonly Release[], hold: Hold, guids: readonly string[], isReleased: boolean) {
  const others = releases.map((release) =>
    release.hold === hold ? { hold, guids: release.guids.filter((guid) => !guids.includes(guid)) } : release,
  );
  return isReleased ? [...others, { hold, guids }] : others;
}

/**
 * Leaves out of `releases` what has ended on all devices, also on those that are away and will come back as they were.
 * What comes on there later is another press, perhaps of another console, which no repetition may end.
 */
export const listUnfinishedReleases = (
  releases: readonly Release[],
  screens: readonly (Shared<HoldShare> & { guid: string })[],
): readonly Release[] =>
  releases.filter(({ hold, guids }) =>
    screens.some(
      (screen) => guids.includes(screen.guid) && screen.deviceList.some((one) => HOLDS[hold](one.screenInfo)),
    ),
  );
