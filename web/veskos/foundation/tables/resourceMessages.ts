import { LayerResourceState } from '../enums/source';
import type { MessageId } from '../messages/lookup';

const MESSAGES: Readonly<Partial<Record<LayerResourceState, MessageId>>> = {
  [LayerResourceState.isResourceOver]: 'layer-resource-over-msg',
  [LayerResourceState.isMainResourceOver]: 'layer-main-resouce-number-msg',
  [LayerResourceState.isCutMoreThanFill]: 'layer-cut-fill-resource-msg',
  [LayerResourceState.isCutResourceOver]: 'layer-cut-resouce-msg',
  [LayerResourceState.isLiveBKGNoOutputResourceOver]: 'livebkg-resource-error-tip',
};

/** Every other state is told as the layer limit. */
export const getLayerResourceMessageKey = (state: LayerResourceState): MessageId =>
  MESSAGES[state] ?? 'layer-resouce-number-msg';
