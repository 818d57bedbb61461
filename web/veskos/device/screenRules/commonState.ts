// What the devices of a screen have in common. One of them may have refused a change or missed it, so none is taken to
// speak for the others.
import { isEqual } from '../../../common/isEqual';
import { MixedSwitchState } from '../../foundation/enums/editor';
import { OnOff } from '../../foundation/enums/screen';

interface Shared<Share> {
  deviceList: readonly { screenInfo: Share; isOffline?: boolean }[];
}

/** Lists the shares that tell how a screen is now. Those of offline devices are old, and count only without any other. */
export function listPresentShares<Share>({ deviceList }: Shared<Share>): Share[] {
  const present = deviceList.filter(({ isOffline }) => !isOffline);
  return (present.length > 0 ? present : deviceList).map(({ screenInfo }) => screenInfo);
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
  const shares = screens.flatMap(listPresentShares);
  if (!shares.some(isOn)) return MixedSwitchState.unopen;
  return shares.every(isOn) ? MixedSwitchState.opened : MixedSwitchState.mix;
}

export const isOnAll = <Share>(screen: Shared<Share>, isOn: (share: Share) => unknown) =>
  readLight([screen], isOn) === MixedSwitchState.opened;

export const isOnAny = <Share>(screen: Shared<Share>, isOn: (share: Share) => unknown) =>
  readLight([screen], isOn) !== MixedSwitchState.unopen;

/**
 * Whether a press of freeze or black ends it on these screens. It does when all of them have it. But where a device has
 * not followed the last press, that is repeated: `releasedScreens` names the screens on which it was to end.
 */
export function endsWithPress<Share>(
  screens: readonly (Shared<Share> & { guid: string })[],
  isOn: (share: Share) => unknown,
  releasedScreens: readonly string[],
): boolean {
  const torn = screens.filter((screen) => readLight([screen], isOn) === MixedSwitchState.mix);
  return torn.length > 0
    ? torn.every(({ guid }) => releasedScreens.includes(guid))
    : readLight(screens, isOn) === MixedSwitchState.opened;
}

/** Notes for screens whether the press that is sent now ends freeze or black there. Gives the new `releasedScreens`. */
export const noteRelease = (releasedScreens: readonly string[], guids: readonly string[], isReleased: boolean) => [
  ...releasedScreens.filter((guid) => !guids.includes(guid)),
  ...(isReleased ? guids : []),
];

type Held = Shared<{ freeze: OnOff; ftb: { enable: OnOff } }> & { guid: string };

/**
 * Leaves out of `releasedScreens` where freeze and black have ended on all devices. What comes on there later is another
 * press, perhaps of another console, which no repetition may end.
 */
export const listUnfinishedReleases = (releasedScreens: readonly string[], screens: readonly Held[]) =>
  releasedScreens.filter((guid) =>
    screens.some(
      (screen) =>
        screen.guid === guid && isOnAny(screen, ({ freeze, ftb }) => freeze === OnOff.on || ftb.enable === OnOff.on),
    ),
  );
