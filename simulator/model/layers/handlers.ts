import type { LAYER_ENDPOINTS } from '../../../web/veskos/api/contract/layers';
import type { Handlers } from '../handler';
import { attributeHandlers } from './attributeHandlers';
import { libraryHandlers } from './libraryHandlers';
import { placementHandlers } from './placementHandlers';

export const layerHandlers: Handlers<typeof LAYER_ENDPOINTS> = {
  ...placementHandlers,
  ...attributeHandlers,
  ...libraryHandlers,
};
