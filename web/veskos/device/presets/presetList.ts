import { RegionUsage } from '../../foundation/enums/keyArea';
import type { PresetDetail, PresetRecord } from '../../foundation/types/preset';

/** One device's share of a preset. Each device stores only its own part. */
export interface SceneInfo extends PresetRecord {
  sn: string;
  /** The layers and settings of the share. Missing until they have been read. */
  detail?: PresetDetail;
}

/** A preset as the operator sees it. It consists of the shares of all devices that have the same serial. */
export interface AggregatedPreset {
  serial: number;
  name: string;
  currentRegion: RegionUsage;
  sceneInfoList: SceneInfo[];
}

/** A preset is loaded in a region only when all its devices show it there. */
export const getCommonRegions = (regions: readonly RegionUsage[]): RegionUsage =>
  regions.length > 0 ? regions.reduce((common, region) => common & region, RegionUsage.both) : RegionUsage.none;

/** True when a share still has a screen. A share whose screens are all gone cannot be loaded or shown anywhere. */
export const isLoadable = ({ screens }: Pick<PresetRecord, 'screens'>) => screens.some(({ exist }) => exist);

/** Joins the shares of all devices into presets, sorted by serial. Each preset has the name of its first share. */
export function aggregatePresets(shares: readonly SceneInfo[]): AggregatedPreset[] {
  const presets = new Map<number, Omit<AggregatedPreset, 'currentRegion'>>();
  for (const share of shares) {
    const { serial, name } = share;
    const preset = presets.get(serial) ?? { serial, name, sceneInfoList: [] };
    preset.sceneInfoList.push(share);
    presets.set(serial, preset);
  }
  return [...presets.values()]
    .sort((a, b) => a.serial - b.serial)
    .map((preset) => ({
      ...preset,
      currentRegion: getCommonRegions(preset.sceneInfoList.filter(isLoadable).map((share) => share.currentRegion)),
    }));
}

export function groupPresetScenesBySn(presets: readonly AggregatedPreset[]): { sn: string; data: SceneInfo[] }[] {
  const shares = presets.flatMap(({ sceneInfoList }) => sceneInfoList);
  return [...new Set(shares.map(({ sn }) => sn))].map((sn) => ({ sn, data: shares.filter((one) => one.sn === sn) }));
}

/** Lists the screens of these shares that still exist. */
export const listPresetScreenGuids = (shares: readonly Pick<PresetRecord, 'screens'>[]) => [
  ...new Set(shares.flatMap(({ screens }) => screens.flatMap(({ guid, exist }) => (exist ? guid : [])))),
];
