// Gives devices, screens, sources and presets the one form in which the desk's keys show them.

import type { KeyBindState } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { LayerSourceTabLabel } from '../../foundation/enums/source';
import type { KeyPositionBinding } from '../../foundation/types/deskConfig';
import type { DeviceRecord } from '../../foundation/types/device';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { INPUT_AREA_TYPES, SOURCE_KIND_DETAIL_TYPES } from '../constants';

/** An object that keys can show. */
export interface KeyBusinessItem {
  /** The serial number of a device, the guid of a screen, the id of a source or the serial of a preset. */
  id: string;
  name: string;
  /** The positions on which the object lies, from 1. */
  keyPosition: number[];
  areaType: CommandCategory;
  state?: KeyBindState;
  /** The type of a screen or source. */
  type?: number;
  /** The devices of a screen or preset. */
  snList?: string[];
  /** The device of a source. */
  deviceSn?: string;
  /** The input of a crop. */
  parentId?: number;
  /** The tab under which a source was listed. */
  signalType?: LayerSourceTabLabel;
}

export interface DeviceKeyItem extends KeyBusinessItem, Pick<DeviceRecord, 'modelId' | 'ip' | 'sort'> {
  picturesSupport: boolean;
  bkgSupport: boolean;
}

export interface ScreenKeyItem extends KeyBusinessItem {
  /** Whether the screen has no output. */
  isEmpty: boolean;
  isSuperScreen: boolean;
}

export interface PresetKeyItem extends KeyBusinessItem {
  index: number[];
}

type Device = Pick<DeviceRecord, 'sn' | 'deviceName' | 'modelId' | 'ip' | 'sort'>;

export const toDeviceKeyItems = (devices: readonly Device[] | undefined): DeviceKeyItem[] =>
  (devices ?? []).map(({ sn, deviceName, modelId, ip, sort }) => ({
    id: sn,
    name: deviceName ?? '',
    keyPosition: [],
    areaType: CommandCategory.device,
    modelId,
    ip,
    sort,
    picturesSupport: true,
    bkgSupport: true,
  }));

type Screen = Pick<ScreenRecord, 'guid' | 'name' | 'snList' | 'type' | 'isSuperScreen'> & {
  mosaic?: { outputs?: readonly unknown[] };
};

export const toScreenKeyItems = (screens: readonly Screen[] | undefined): ScreenKeyItem[] =>
  (screens ?? []).map(({ guid, name, snList, type, mosaic, isSuperScreen }) => ({
    id: guid,
    name,
    keyPosition: [],
    areaType: CommandCategory.screen,
    snList: [...(snList ?? [])],
    type,
    isEmpty: !mosaic?.outputs?.length,
    isSuperScreen: Boolean(isSuperScreen),
  }));

export interface SourceForKeys {
  id: number | string;
  name: string;
  type: number;
  deviceSn: string;
  parentId?: number;
}

export const toInputKeyItems = (
  sources: readonly SourceForKeys[] | undefined,
  signalType: LayerSourceTabLabel,
): KeyBusinessItem[] =>
  (sources ?? []).map(({ id, name, type, deviceSn, parentId }) => ({
    id: String(id),
    name,
    keyPosition: [],
    areaType: CommandCategory.input,
    type,
    deviceSn,
    parentId,
    signalType,
  }));

interface Preset {
  serial: number;
  name: string;
  sceneInfoList?: readonly { sn: string }[];
}

export const toPresetKeyItems = (presets: readonly Preset[] | undefined): PresetKeyItem[] =>
  (presets ?? []).map(({ serial, name, sceneInfoList = [] }) => ({
    id: String(serial),
    name,
    keyPosition: [],
    areaType: CommandCategory.preset,
    index: [],
    snList: [...new Set(sceneInfoList.map(({ sn }) => sn))],
  }));

/**
 * Finds the bindings of an area. Sources also have to be of its tab and device, and may be filed under any area of
 * sources.
 */
export function filterKeyPositions(
  areaType: CommandCategory,
  bindings: readonly KeyPositionBinding[],
  tab: LayerSourceTabLabel,
  originId: string | undefined,
  detailTypes: typeof SOURCE_KIND_DETAIL_TYPES = SOURCE_KIND_DETAIL_TYPES,
): KeyPositionBinding[] {
  if ([CommandCategory.screen, CommandCategory.layer, CommandCategory.preset].includes(areaType)) {
    return bindings.filter(({ businessType }) => businessType === areaType);
  }
  if (!INPUT_AREA_TYPES.includes(areaType)) return [];
  const types: readonly number[] = detailTypes[tab] ?? [];
  return bindings.filter(
    (binding) =>
      INPUT_AREA_TYPES.includes(binding.businessType) &&
      types.includes(binding.businessDetailType) &&
      binding.originId === originId,
  );
}

/** The kinds of signal that the keys of sources can show, as the small console names them. */
export enum PanelSignalType {
  INPUT = 3,
  PGM = 303,
  GALLERY = 305,
  LOGO = 306,
  BKG = 307,
}

const SIGNAL_TYPES: Partial<Record<LayerSourceTabLabel, PanelSignalType>> = {
  [LayerSourceTabLabel.InputSource]: PanelSignalType.INPUT,
  [LayerSourceTabLabel.Screen]: PanelSignalType.PGM,
  [LayerSourceTabLabel.Gallery]: PanelSignalType.GALLERY,
  [LayerSourceTabLabel.Bkg]: PanelSignalType.BKG,
  [LayerSourceTabLabel.LogoPicture]: PanelSignalType.LOGO,
};

/** Gives the kinds of signal for these tabs. Without a tab that keys can show, that is inputs. */
export function toSignalTypes(tabs: readonly LayerSourceTabLabel[] = []): PanelSignalType[] {
  const types = tabs.flatMap((tab) => SIGNAL_TYPES[tab] ?? []);
  return types.length > 0 ? types : [PanelSignalType.INPUT];
}

/** The tabs by the kinds of signal of the small console. */
export const MINI_SIGNAL_KIND_TO_TAB = Object.fromEntries(
  Object.entries(SIGNAL_TYPES).map(([tab, kind]) => [kind, tab]),
) as Readonly<Record<PanelSignalType, LayerSourceTabLabel>>;

/** Gives the name and address of a device, which are empty when it is not known. */
export const toDeviceIdentity = (device: { ip?: string; name?: string } | undefined) => ({
  ip: device?.ip ?? '',
  name: device?.name ?? '',
});
