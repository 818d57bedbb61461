import type { Rectangle } from '../../../common/geometry/shapes';
import type { LayerAlignType, LayerCopyType, LayerPavingType, LayerZOrderType } from '../../foundation/enums/layer';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { LayerRef } from './layerRefs';

/**
 * A layer's new rectangle, in pixels of the device. Its `x` and `y` include the position of the screen's own window.
 */
export interface WindowEntry {
  layerId: number;
  sn: string;
  window: Rectangle;
}

/** One step of a drag, of a held key or of a field's slider. */
export interface WindowChange {
  data: readonly WindowEntry[];
  /** "stop" carries the last rectangles. "cancel" returns the layers to where the gesture found them. */
  phase: 'move' | 'stop' | 'cancel';
  /** The layers that the hand has taken. When one of them ends, no later step may begin with its id anew. */
  refs?: readonly LayerRef[];
}

/** Each action with its parameters. All but the first and the last work on the selected layers. */
export interface LayerActionParams {
  layerSelect: { selectedLayerIds: readonly DeviceKey[] };
  layerZOrder: LayerZOrderType;
  layerCopy: LayerCopyType;
  layerDelete: undefined;

  layerPaving: LayerPavingType;
  layerAlignPosition: LayerAlignType;
  layerFullScreen: undefined;
  layerFullCanvas: undefined;
  layerFullInterface: undefined;
  layerFollowCanvas: undefined;
  layerPoint: undefined;
  layerOutputPaving: undefined;
  layerWindowReset: undefined;
  layerLock: undefined;

  sourceRemoteCtl: readonly DeviceKey[];
}

export type LayerActionType = keyof LayerActionParams;

export type LayerAction = {
  [Type in LayerActionType]: LayerActionParams[Type] extends undefined
    ? { type: Type; params?: undefined }
    : { type: Type; params: LayerActionParams[Type] };
}[LayerActionType];

export type LayerActionHandlers = { [Type in LayerActionType]: (params: LayerActionParams[Type]) => unknown };
