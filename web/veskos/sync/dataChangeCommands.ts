import type { DataChangeCommandTag as Tag } from '../foundation/enums/messages';
import type { OnOff, ScreenType } from '../foundation/enums/screen';
import type { PanelFuncRecord } from '../foundation/types/businessSnapshot';
import type { KeyPositionBinding } from '../foundation/types/deskConfig';
import type { DeviceKey } from '../foundation/types/deviceKey';
import type { DeviceScreenInfo } from '../foundation/types/screen';
import type { ActiveHabitConfig } from '../worker/modelTypes';
import type { DeviceStatus } from '../worker/protocol';
import type { LayerPlace } from './keyBindings/layerOriginId';
import type { NewLayer } from './keyBindings/newLayerKeys';

/** Names the desk whose key has made a change. A small console shows that already; all other desks are told. */
export interface MiniEcho {
  shownBy?: DeviceStatus;
}

/** On which keys of each small console the objects lie, by its serial number. */
export type MiniPositions = Readonly<
  Record<string, { activeHabitConfig: Pick<ActiveHabitConfig, 'keyPositions'> } | undefined>
>;

/** A screen as its device tells it. An empty one is told by the page. */
export type ReportedScreen = Pick<DeviceScreenInfo, 'guid' | 'screenId' | 'general'> & {
  screenIdObj: { type: ScreenType };
  snList?: readonly string[];
  keyPosition?: number | readonly number[] | null;
};

export type ReportedSuperScreen = Pick<ReportedScreen, 'guid' | 'keyPosition'> & { name: string };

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
  [Tag.clearPanelBusinessTag]: undefined;
  [Tag.rePutDataChangeTag]: undefined;
  [Tag.miniConsoleReady]: undefined;
  [Tag.clearDataChangeBodyDataTag]: undefined;
  /** The route of the page. */
  [Tag.setIsClearConsoleData]: string | undefined;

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
