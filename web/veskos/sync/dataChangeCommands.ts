import type { RegionFlag } from '../foundation/enums/deviceData';
import type { DataChangeCommandTag as Tag } from '../foundation/enums/messages';
import type { OnOff } from '../foundation/enums/screen';
import type { LayerSourceTabLabel } from '../foundation/enums/source';
import type {
  PanelDeviceRecord,
  PanelFuncRecord,
  PanelInputRecord,
  PanelLayerRecord,
} from '../foundation/types/businessSnapshot';
import type { KeyPositionBinding } from '../foundation/types/deskConfig';
import type { DeviceKey } from '../foundation/types/deviceKey';
import type { ActiveHabitConfig } from '../worker/modelTypes';
import type { DeviceStatus } from '../worker/protocol';
import type { LayerPlace } from './keyBindings/layerOriginId';
import type { NewLayer } from './keyBindings/newLayerKeys';
import type { ReportedScreen, ReportedSuperScreen, ScreenFacts } from './payload/managedScreens';
import type { ScreenOrder } from './payload/sortPanelScreens';

/** Names the desk whose key has made a change. A small console shows that already; all other desks are told. */
export interface MiniEcho {
  shownBy?: DeviceStatus;
}

/** On which keys of each small console the objects lie, by its serial number. */
export type MiniPositions = Readonly<
  Record<string, { activeHabitConfig: Pick<ActiveHabitConfig, 'keyPositions'> } | undefined>
>;

export interface InitialData {
  /** The page is still reading what the keys show. */
  isLoading?: boolean;
  allScreenList: readonly ScreenFacts[];
  /** Absent while the layers are not loaded. */
  panelAllLayers?: readonly PanelLayerRecord[];
  /** Names the list of layers. The keys tell the page with it which list the desk showed. */
  layersNumber?: number;
  /** The devices that have not given their layers or presets yet. */
  loadingSnList?: readonly string[];
  projectSnList: readonly string[];
  orderData?: ScreenOrder;
  sceneListSort?: readonly number[];
  saveEnable: OnOff;
}

export interface PanelDeviceChange {
  selectDevice?: PanelDeviceRecord;
  sourceList?: readonly PanelInputRecord[];
}

export interface ScreenActivation extends PanelDeviceChange {
  activatedScreen?: { guid: string; sceneType: RegionFlag };
  panelAllLayers?: readonly PanelLayerRecord[];
  layersNumber?: number;
}

/** A screen that this console has created, as the device tells it. */
export interface CreatedScreen {
  screen: ReportedScreen | ReportedSuperScreen;
  /** The device that reports it. */
  sn: string;
  /** Whether it was created by a press on a free key of the desk. */
  isOnKey: boolean;
}

/** The layers of a device that are gone. */
export interface DeletedLayers {
  sn: string;
  ids: readonly number[];
  /** Whether a preset has put others in their place. */
  isReplaced?: boolean;
}

/** The screens whose layers on a device have been exchanged by a cut, by guid. */
export interface CutScreens {
  sn: string;
  guids: readonly string[];
}

/** A layer that the page makes for keys of the desk. */
export interface AwaitedLayer {
  /** Names the layer until it is there. */
  number: number;
  place: LayerPlace;
  /** The keys that were pressed for it. */
  positions?: readonly number[];
  /** The layer whose keys it takes over. */
  successorOf?: DeviceKey;
}

/** The commands of the page, and what each one carries. */
export interface DataChangePayloads {
  [Tag.initDataChangeTag]: InitialData;
  [Tag.clearPanelBusinessTag]: undefined;
  [Tag.rePutDataChangeTag]: undefined;
  [Tag.miniConsoleReady]: undefined;
  [Tag.clearDataChangeBodyDataTag]: undefined;
  /** The route of the page. */
  [Tag.setIsClearConsoleData]: string | undefined;

  [Tag.activeScreenTag]: ScreenActivation;
  [Tag.selectScreenTag]: { guidList?: readonly string[] } & MiniEcho;
  /** The guids of the screens. */
  [Tag.deleteScreenTag]: readonly string[];
  [Tag.createEmptyScreenTag]: ReportedScreen;
  [Tag.createdScreenTag]: CreatedScreen;

  [Tag.selectLayerTag]: { selectedLayerIds?: readonly DeviceKey[] } & MiniEcho;

  [Tag.deletedLayersTag]: DeletedLayers;
  [Tag.layersCutTag]: CutScreens;
  [Tag.awaitLayerTag]: AwaitedLayer;
  /** Without a layer it could not be made. */
  [Tag.layerMadeTag]: { number: number; layer: NewLayer | undefined };

  [Tag.changeDeviceTag]: PanelDeviceChange;
  [Tag.changeSignalTypeTag]: { signalType: LayerSourceTabLabel; sourceList?: readonly PanelInputRecord[] };
  [Tag.mvrModeChangeTag]: { allScreenList: readonly ScreenFacts[] };
  [Tag.isSelected13Select8MvrInterfaceTag]: { isSelected13Select8MvrInterface: boolean };

  [Tag.sceneSortTag]: { storList?: readonly number[] };
  [Tag.appendSceneBindDataTag]: KeyPositionBinding;
  /** The serials of the presets. */
  [Tag.deletedPresetsTag]: readonly number[];

  [Tag.funcListTag]: readonly PanelFuncRecord[];
  [Tag.saveTag]: { enable: OnOff };
  [Tag.lockPanelTag]: { enable: OnOff };

  [Tag.setMiniBindingPosition]: MiniPositions;
}

export type PageCommandTag = keyof DataChangePayloads;
