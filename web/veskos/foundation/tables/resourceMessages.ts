import { LayerResourceState } from '../enums/source';
import type { MessageId } from '../messages/lookup';

const MESSAGES = {
  [LayerResourceState.isResourceOver]: 'layer-resource-over-msg',
  [LayerResourceState.isMainResourceOver]: 'layer-main-resouce-number-msg',
  [LayerResourceState.isCutMoreThanFill]: 'layer-cut-fill-resource-msg',
  [LayerResourceState.isCutResourceOver]: 'layer-cut-resouce-msg',
  [LayerResourceState.isLiveBKGNoOutputResourceOver]: 'livebkg-resource-error-tip',
} as const satisfies Readonly<Partial<Record<LayerResourceState, MessageId>>>;

/** The ids of these messages. The page of the small device has their texts, too. */
type ResourceMessageId = (typeof MESSAGES)[keyof typeof MESSAGES] | 'layer-resouce-number-msg';

/** Finds the message for a state. Every state without one of its own counts as the layer limit. */
export const getLayerResourceMessageKey = (state: LayerResourceState): ResourceMessageId =>
  (MESSAGES as Readonly<Partial<Record<LayerResourceState, ResourceMessageId>>>)[state] ?? 'layer-resouce-number-msg';
