import type { LayerOnScreen } from '../device/layerRules/layerLookup';
import type { OsdType } from '../foundation/enums/layer';
import type { OnOff, ScreenLoadingType } from '../foundation/enums/screen';
import type { LayerSourceType } from '../foundation/enums/source';
import type { OnDevice } from '../foundation/types/deviceKey';
import type { LayerRecord, ScreenResources } from '../foundation/types/layer';
import type { FailedBackupSwitch } from '../foundation/types/sourceBackup';

export type EditorLayer = OnDevice<LayerRecord>;

/** Where a layer is, or is to be. */
export type LayerOnDevice = OnDevice<LayerOnScreen>;

export interface SelectScreensModel {
  /** Their guids. */
  selectScreenslist: readonly string[];
}

/** A screen whose cut, take or T-bar is under way. */
export interface ScreenBlock {
  guid: string;
  loadingType: ScreenLoadingType;
}

type RegionResources = ScreenResources['resources'][number];

export interface NamedRegionResources extends RegionResources {
  subcards: (RegionResources['subcards'][number] & { slotName: string })[];
}

/** The layer places of one screen, on all its devices. */
export interface ScreenResourceGroup {
  guid: string;
  deviceList: {
    sn: string;
    deviceName: string;
    resourceList: { screenId: number; resources: NamedRegionResources[] }[];
  }[];
}

/** Why a device could not switch over to its backup sources. */
export interface HotBackupMutex {
  nodeInfo: { sn: string };
  switchInfo: readonly FailedBackupSwitch[];
}

export interface BkgPanelInfo {
  bkgEnable: OnOff;
  /** A picture, a colour or live sources. */
  bkgType: LayerSourceType;
}

export interface OsdPanelInfo {
  osdEnable: OnOff;
  osdType: OsdType;
}
