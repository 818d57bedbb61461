import { OnOff } from '../enums/screen';
import type { CabinetLibraryEntry, CabinetRecord } from '../types/cabinet';
import type { DeviceRecord, SubcardRecord } from '../types/device';
import type { InterfaceRecord } from '../types/interface';
import type { LayerRecord } from '../types/layer';
import type { LayerPresetRecord } from '../types/layerPreset';
import type { LayerTemplate } from '../types/layerTemplate';
import type { OsdFont, OsdTemplate } from '../types/osd';
import type { PictureRecord } from '../types/picture';
import type { PresetRecord } from '../types/preset';
import type { DeviceScreenInfo } from '../types/screen';
import type { LiveBkgItem } from '../types/source';
import type { CanvasInfo, NetPortRecord, SubScreenRecord } from '../types/topology';
import type { DeviceStoreKey } from './deviceStoreKey';

type List<Entry = unknown> = readonly Entry[];

/** The sections that a new store has already. */
interface InitialSections {
  /** The sections whose data has been loaded, in the order in which they were marked. */
  dataLoadList: List<DeviceStoreKey>;
  subcardList: List<SubcardRecord>;
  interfaceList: List<InterfaceRecord>;
  netPortList: List<NetPortRecord>;
  /** Two empty lists until the cabinets are loaded, then the list of cabinets. */
  cabinetList: List<CabinetRecord> | { bcpList: List; rcfgxList: List };
  layerList: List<LayerRecord>;
  screenList: List<DeviceScreenInfo>;
  presetList: List<PresetRecord>;
  layerPresetList: List<LayerPresetRecord>;
  layerInPreset: List;
  fiberList: List;
  canvasList: List<CanvasInfo>;
  tbarData: List;
  pictureList: List<PictureRecord>;
  osdTemplateList: List<OsdTemplate>;
  osdFontList: List<OsdFont>;
  cabinetLibraryList: List<CabinetLibraryEntry>;
  mvrTemplateList: List<LayerTemplate>;
  subScreenList: List<SubScreenRecord>;
  sourceEchoSwitch: OnOff;
}

/** A section that is not named here is `unknown` to its readers. */
interface TypedSections extends InitialSections {
  baseInfo: DeviceRecord;
  /** The service's clock minus the page's, in milliseconds. Kept under the serial number "network". */
  clockDiff: number;
  liveBkgSourceList: List<LiveBkgItem>;
}

export type DeviceSections = {
  [Key in DeviceStoreKey]: Key extends keyof TypedSections ? TypedSections[Key] : unknown;
};

/** Every section may be absent: before it is loaded, and after the store was emptied. */
export type DeviceState = Readonly<Partial<DeviceSections>>;

export const DEVICE_STORE_DEFAULTS: Readonly<InitialSections> = {
  dataLoadList: [],
  subcardList: [],
  interfaceList: [],
  netPortList: [],
  cabinetList: { bcpList: [], rcfgxList: [] },
  layerList: [],
  screenList: [],
  presetList: [],
  layerPresetList: [],
  layerInPreset: [],
  fiberList: [],
  canvasList: [],
  tbarData: [],
  pictureList: [],
  osdTemplateList: [],
  osdFontList: [],
  cabinetLibraryList: [],
  mvrTemplateList: [],
  subScreenList: [],
  sourceEchoSwitch: OnOff.on,
};
