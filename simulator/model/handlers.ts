import type { Endpoints } from '../../web/veskos/api/contract/index';
import { deskHandlers } from './desk/handlers';
import type { Handlers } from './handler';
import { interfaceHandlers } from './interfaces/handlers';
import { layerHandlers } from './layers/handlers';
import { ledHandlers } from './led/handlers';
import { nodeHandlers } from './nodes/handlers';
import { pictureHandlers } from './pictures/handlers';
import { presetHandlers } from './presets/handlers';
import { screenHandlers } from './screens/handlers';
import { systemHandlers } from './system/handlers';

export const HANDLERS: Handlers<Endpoints> = {
  ...nodeHandlers,
  ...interfaceHandlers,
  ...screenHandlers,
  ...layerHandlers,
  ...presetHandlers,
  ...pictureHandlers,
  ...systemHandlers,
  ...ledHandlers,
  ...deskHandlers,
};
