import type { ActiveRegion } from '../foundation/enums/businessSnapshot';
import { OnOff } from '../foundation/enums/screen';
import type { PanelFuncRecord, PanelInputRecord, PanelLayerRecord } from '../foundation/types/businessSnapshot';
import type { TemporaryBinding } from './keyBindings/temporaryBindings';
import type { ScreenFacts } from './payload/managedScreens';
import type { ScreenOrder } from './payload/sortPanelScreens';

/**
 * What is known of the open project, and ends with it. Records and lists are replaced and never changed in place:
 * snapshots share them.
 */
interface ProjectState {
  projectSnList: readonly string[];
  /**
   * The devices whose layers and presets are on their way. What lies beside them gets no free key before, or the first
   * device to answer would win.
   */
  loadingSnList: readonly string[];

  /** The screens by guid, with the multiviewers and the disabled ones. */
  screens: Map<string, ScreenFacts>;
  activeScreen: { uid: string; region: ActiveRegion } | undefined;
  orderData: ScreenOrder | undefined;
  /** The last screen that was created from a key, as it was before a device reported it. */
  emptyScreenInfo: ScreenFacts | undefined;

  /** The layers by serial number, so that a report costs no more than its own device's layers. */
  layers: Map<string, readonly PanelLayerRecord[]>;
  /** The number that the page has given to its list of layers, and to the region whose layers lie on the keys. */
  layersNumber: number;
  /** One entry for each layer that the page makes for keys, with the origin that its bindings will have. */
  awaitedLayers: readonly { number: number; originId: string; positions: readonly number[] }[];

  /** The sources of the tab that the keys show. The tab of the screens is not kept here. */
  inputs: readonly PanelInputRecord[];

  /** The serials of the presets in the operator's order. Without any, there is no such order. */
  sceneListSort: readonly number[];

  temporaryBindingData: readonly TemporaryBinding[];
  /** Whether the desk is dark, with its function keys, until the page has something to show. */
  isCleared: boolean;
  /**
   * Whether the page is still reading the show. Meanwhile the desk keeps what it shows: half a show would put out the
   * keys of the other half.
   */
  isLoading: boolean;
}

export interface ShowState extends ProjectState {
  funcList: readonly PanelFuncRecord[];
  saveEnable: OnOff;
  isSelected13Select8MvrInterface: boolean;
}

export const createProjectState = (): ProjectState => ({
  projectSnList: [],
  loadingSnList: [],
  screens: new Map(),
  activeScreen: undefined,
  orderData: undefined,
  emptyScreenInfo: undefined,
  layers: new Map(),
  layersNumber: 0,
  awaitedLayers: [],
  inputs: [],
  sceneListSort: [],
  temporaryBindingData: [],
  isCleared: true,
  isLoading: false,
});

export const createShowState = (): ShowState => ({
  ...createProjectState(),
  funcList: [],
  saveEnable: OnOff.off,
  isSelected13Select8MvrInterface: false,
});
