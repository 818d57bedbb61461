// A device that has missed a switch or a preset shows another look than the rest of its screen. No further switch brings them
// together, since each exchanges what differs. Only presets do, one for each region that differs.
import { isEqual } from '../../../common/isEqual';
import { ownedBy } from '../../api/stores/owners';
import { isOwnReport, listenToReports, type SignedReport } from '../../device/reports/reportBus';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { createAtom } from '../../foundation/stores/atom';
import { readDeviceLayerList } from '../../foundation/stores/readDeviceSections';
import type { LayerRecord } from '../../foundation/types/layer';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import type { SwitchRun } from './SwitchRun';
import { canFollow, devicesOf, findScreens } from './switchTargets';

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

/** Notes which devices have missed a switch of these screens, once it is over. Call this in the turn of its request. */
export function followSwitch(
  { outcome, doubted }: Pick<SwitchRun, 'outcome' | 'doubted'>,
  screens: readonly ScreenRecord[],
  way: SwitchWay,
): void {
  const snList = devicesOf(screens);
  const readLayers = (sn: string) =>
    readDeviceLayerList(sn).filter(({ layerIdObj }) => screens.some(({ guid }) => guid === layerIdObj.screenGuid));
  const before = new Map(snList.map((sn) => [sn, readLayers(sn)]));
  const hasMissed = (sn: string) => !canFollow(sn) || (doubted.includes(sn) && isEqual(readLayers(sn), before.get(sn)));
  void outcome.then((isConfirmed) => {
    const missing = snList.filter(hasMissed);
    // A refused switch has changed nothing anywhere.
    if ((!isConfirmed && doubted.length === 0) || missing.length === snList.length) return;
    change(screens, (sn, old) => (missing.includes(sn) ? [...old, ...WAYS[way].missed] : WAYS[way].after(old)));
  });
}

/** Notes that these devices have loaded a preset into a region of screens. The others have not. */
export const noteLoaded = (guids: readonly string[], region: RegionFlag, loaded: readonly string[]) =>
  change(findScreens(guids), (sn, old) =>
    loaded.includes(sn) ? old.filter((differing) => differing !== region) : [...old, region],
  );

/** Notes that a device has followed what another console did to screens. Those that cannot follow now have missed it. */
const noteFollowed = (
  guids: readonly string[],
  sn: string,
  after: (old: Regions) => Regions,
  missed: readonly RegionFlag[],
): void =>
  change(findScreens(guids), (one, old) => (one === sn ? after(old) : canFollow(one) ? old : [...old, ...missed]));

/** Notes that a device has followed a switch of another console. */
export const noteOthersWay = (guids: readonly string[], sn: string, way: SwitchWay) =>
  noteFollowed(guids, sn, WAYS[way].after, WAYS[way].missed);

/**
 * Follows the presets of other consoles, which also bring devices together, or part them. Gives the function that ends it.
 */
export const followOthersLoads = () =>
  listenToReports({
    [DeviceReportTag.scenePlayTag](report: SignedReport<{ createLayers?: readonly LayerRecord[] }>) {
      const { protocolHeader: header, protocolData } = report;
      if (isOwnReport(header)) return;
      const places = (protocolData.createLayers ?? []).map(({ layerIdObj }) => layerIdObj);
      for (const region of [PVW, PGM]) {
        const guids = places.flatMap(({ sceneType, screenGuid }) => (sceneType === region ? screenGuid : []));
        noteFollowed(guids, header.sn, (old) => old.filter((one) => one !== region), [region]);
      }
    },
  });

function change(screens: readonly ScreenRecord[], toRegions: (sn: string, old: Regions) => Regions): void {
  const left = leftBehindAtom.get();
  const others = left.filter(({ guid }) => !screens.some((screen) => screen.guid === guid));
  // A screen with a single device has no rest from which that could differ.
  const shared = screens.filter(({ deviceList }) => deviceList.length > 1);
  const changed = shared.flatMap(({ guid, deviceList }) =>
    deviceList.map(({ sn }) => {
      const old = left.find((one) => one.guid === guid && one.sn === sn)?.regions ?? [];
      return { guid, sn, regions: [...new Set(toRegions(sn, old))] };
    }),
  );
  leftBehindAtom.set([...others, ...changed].filter(({ regions }) => regions.length > 0));
}
