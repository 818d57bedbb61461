// A device that has missed a switch or a preset shows another look than the rest of its screen. No further switch brings them
// together, since each exchanges what differs. Only presets do, one for each region that differs.
import { ownedBy } from '../../api/stores/owners';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { createAtom } from '../../foundation/stores/atom';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { findScreens } from './switchTargets';

type Regions = readonly RegionFlag[];

const { PVW, PGM } = RegionFlag;

/** The devices that show something else than the rest of a screen, and the regions in which they do. */
export const leftBehindAtom = ownedBy(
  'project',
  createAtom<readonly { guid: string; sn: string; regions: Regions }[]>('left-behind', []),
);

/** What a switch makes of the regions that differ, and which ones differ on a device that has missed it. */
const WAYS = {
  /** The regions change places. */
  swap: { after: (old: Regions) => old.map((region) => (region === PVW ? PGM : PVW)), missed: [PVW, PGM] },
  /** The programme gets the look of the preview. */
  copy: { after: (old: Regions) => (old.includes(PVW) ? [PVW, PGM] : []), missed: [PGM] },
  /** The preview gets the look of the programme. */
  match: { after: (old: Regions) => (old.includes(PGM) ? [PVW, PGM] : []), missed: [PVW] },
};

export type SwitchWay = keyof typeof WAYS;

/** Notes that devices have switched these screens. The `missing` ones have not. */
export const noteSwitched = (screens: readonly ScreenRecord[], way: SwitchWay, missing: readonly string[]) =>
  change(screens, (sn, old) => (missing.includes(sn) ? [...old, ...WAYS[way].missed] : WAYS[way].after(old)));

/** Notes that these devices have loaded a preset into a region of screens. The others have not. */
export const noteLoaded = (guids: readonly string[], region: RegionFlag, loaded: readonly string[]) =>
  change(findScreens(guids), (sn, old) =>
    loaded.includes(sn) ? old.filter((differing) => differing !== region) : [...old, region],
  );

function change(screens: readonly ScreenRecord[], toRegions: (sn: string, old: Regions) => Regions): void {
  const left = leftBehindAtom.get();
  const others = left.filter(({ guid }) => !screens.some((screen) => screen.guid === guid));
  const changed = screens.flatMap(({ guid, deviceList }) =>
    deviceList.map(({ sn }) => {
      const old = left.find((one) => one.guid === guid && one.sn === sn)?.regions ?? [];
      return { guid, sn, regions: [...new Set(toRegions(sn, old))] };
    }),
  );
  leftBehindAtom.set([...others, ...changed].filter(({ regions }) => regions.length > 0));
}
