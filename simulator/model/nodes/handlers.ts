import type { NODE_ENDPOINTS } from '../../../web/veskos/api/contract/nodes';
import type { Handlers } from '../handler';
import { cardHandlers } from './cardHandlers';
import { deviceListHandlers } from './deviceListHandlers';
import { maintenanceHandlers } from './maintenanceHandlers';
import { pluginHandlers } from './pluginHandlers';
import { productionTestHandlers } from './productionTestHandlers';
import { projectFileHandlers } from './projectFileHandlers';
import { serialHandlers } from './serialHandlers';
import { settingHandlers } from './settingHandlers';
import { synchronisationHandlers } from './synchronisationHandlers';

export const nodeHandlers: Handlers<typeof NODE_ENDPOINTS> = {
  ...deviceListHandlers,
  ...settingHandlers,
  ...cardHandlers,
  ...synchronisationHandlers,
  ...serialHandlers,
  ...maintenanceHandlers,
  ...pluginHandlers,
  ...productionTestHandlers,
  ...projectFileHandlers,
};
