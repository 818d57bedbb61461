import type { Rectangle } from '../../common/geometry/shapes';
import type { LayerOnScreen } from '../device/layerRules/layerLookup';
import type { ConnectorCapacity, RegionFlag } from '../foundation/enums/deviceData';
import type { ScreenLoadingType } from '../foundation/enums/screen';
import type { OnDevice } from '../foundation/types/deviceKey';
import type { LayerRecord, ScreenResources } from '../foundation/types/layer';
import type { FailedBackupSwitch } from '../foundation/types/sourceBackup';

/** A layer together with the serial number of its device. Layer ids are unique per device only. */
export type EditorLayer = OnDevice<LayerRecord>;

/** The place of a layer: its device, and the region of a screen. The layer need not exist yet. */
export type LayerOnDevice = OnDevice<LayerOnScreen>;

export interface SelectScreensModel {
  /** The guids of the selected screens. */
  selectScreenslist: readonly string[];
}

/** What a screen is busy with. */
export type ScreenHold = Exclude<ScreenLoadingType, ScreenLoadingType.none>;

export interface ScreenBlock {
  guid: string;
  loadingType: ScreenHold;
  /** The regions whose layers are being replaced. The page does not know yet which layers the ids there name. */
  exchanging: readonly RegionFlag[];
}

type RegionResources = ScreenResources['resources'][number];

export interface NamedRegionResources extends RegionResources {
  /** Only plug-ins tell for sources of which capacity the places of a card are meant. */
  subcards: (RegionResources['subcards'][number] & { slotName: string; capacityMode?: ConnectorCapacity })[];
}

/** The layer places of one screen on all its devices: how many there are, and how many are in use. */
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

/** A cell of a layout, relative to its screen. It lies on one device's share of that screen. */
export interface LayoutCell extends Rectangle {
  guid: string;
  sn: string;
}
