import { OnOff } from '../foundation/enums/screen';
import type { PanelFuncRecord } from '../foundation/types/businessSnapshot';
import type { TemporaryBinding } from './keyBindings/temporaryBindings';

/** What the worker has noted of the open project beside the page's data, and ends with it. */
interface ProjectState {
  /** The newest empty screen, until its key is known to the habit. It has devices once it has become a true one. */
  emptyScreenInfo: { uid: string; name: string; snList: readonly string[] } | undefined;
  /** One entry for each layer that the page makes for keys, with the origin that its bindings will have. */
  awaitedLayers: readonly { number: number; originId: string; positions: readonly number[] }[];
  /** The serials of the presets in the operator's order. Without any, there is no such order. */
  sceneListSort: readonly number[];
  temporaryBindingData: readonly TemporaryBinding[];
  /** Whether the function keys are dark too, until there is something to show. */
  isCleared: boolean;
}

/** What the keys show beside the page's data, which the business model has. */
export interface ShowState extends ProjectState {
  funcList: readonly PanelFuncRecord[];
  saveEnable: OnOff;
}

export const createProjectState = (): ProjectState => ({
  emptyScreenInfo: undefined,
  awaitedLayers: [],
  sceneListSort: [],
  temporaryBindingData: [],
  isCleared: true,
});

export const createShowState = (): ShowState => ({ ...createProjectState(), funcList: [], saveEnable: OnOff.off });
