import { isRecord } from '../../../common/isRecord';
import { RegionUsage } from '../../foundation/enums/keyArea';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import type { PresetDetail, PresetRecord } from '../../foundation/types/preset';
import { toIpNumber } from '../../foundation/utils/toIpNumber';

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

/** Gives the regions in which all devices of a preset show it. Only there it counts as loaded. */
export const getCommonRegions = (regions: readonly RegionUsage[]): RegionUsage =>
  regions.length > 0 ? regions.reduce((common, region) => common & region, RegionUsage.both) : RegionUsage.none;

/** Whether a share still has a screen. A share whose screens are all gone cannot be loaded or shown anywhere. */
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

/** Names each preset once: as on the device with the lowest address, of those whose address is known. */
export function listUniquePresetsBySerial(
  groups: readonly { sn: string; data: readonly Pick<SceneInfo, 'serial' | 'name'>[] }[],
  devices: readonly { sn: string; ip?: string }[],
): { serial: number; name: string }[] {
  const named = new Map<number, { name: string; ip: number }>();
  for (const { sn, data } of groups) {
    const address = devices.find((device) => device.sn === sn)?.ip;
    if (!address) continue;
    const ip = toIpNumber(address);
    for (const { serial, name } of data) {
      const known = named.get(serial);
      if (!known || ip < known.ip) named.set(serial, { name, ip });
    }
  }
  return [...named].map(([serial, { name }]) => ({ name, serial }));
}

/** Leaves each preset the devices that have reported success, and drops those that no device is left of. */
export function filterPresetsByReportedDevices<Preset extends { deviceList?: readonly { sn: string }[] }>(
  presets: readonly Preset[],
  reports: readonly { code: number; sn?: string }[],
): Preset[] {
  if (reports.length === 0) return [...presets];
  const accepted = reports.flatMap(({ code, sn }) => (code === ReplyCode.success && sn ? sn : []));
  return presets
    .map((preset) => ({ ...preset, deviceList: (preset.deviceList ?? []).filter(({ sn }) => accepted.includes(sn)) }))
    .filter(({ deviceList }) => deviceList.length > 0);
}

/** Lists the screens of these shares that still exist. */
export const listPresetScreenGuids = (
  shares: readonly { screens: readonly Pick<PresetRecord['screens'][number], 'guid' | 'exist'>[] }[],
) => [...new Set(shares.flatMap(({ screens }) => screens.flatMap(({ guid, exist }) => (exist ? guid : []))))];

type Numbered = Pick<PresetRecord, 'presetId' | 'id' | 'serial'>;

/** The number by which a device knows a preset. It may be another than the serial, which all devices have in common. */
export const getPresetId = ({ presetId, id, serial }: Numbered): number => presetId || id || serial;

interface DeletedPresets {
  guids: string[];
  presetIds: number[];
  serials: number[];
}

/** Reads a device's report of deleted presets. It names each by its guid, or else by one of its numbers. */
export function getDeleteIdentifiers(body: unknown): DeletedPresets {
  const deleted: DeletedPresets = { guids: [], presetIds: [], serials: [] };
  for (const entry of [isRecord(body) && 'list' in body ? body.list : body].flat()) {
    const { guid, id, presetId = id, serial } = isRecord(entry) ? entry : { guid: entry };
    if (typeof guid === 'string' && guid) deleted.guids.push(guid);
    else if (Number(presetId) > 0) deleted.presetIds.push(Number(presetId));
    else if (Number(serial) > 0) deleted.serials.push(Number(serial));
  }
  return deleted;
}

export const isDeletedBy =
  ({ guids, presetIds, serials }: DeletedPresets) =>
  (preset: Numbered & Pick<PresetRecord, 'guid'>) =>
    guids.includes(preset.guid) || presetIds.includes(getPresetId(preset)) || serials.includes(preset.serial);
