import { ConfigUseState } from '../../foundation/enums/deskConfig';
import type { MessageId } from '../../foundation/messages/lookup';
import type { CustomConfigEntry } from '../../foundation/types/deskConfig';

/** An action on several configurations at once, after they have been ticked. */
export type ConfigAction = 'delete' | 'share' | 'export';

const OBSTACLES_OF_DEFAULT: Record<ConfigAction, MessageId> = {
  delete: 'default-config-not-allow-delete',
  share: 'default-config-not-allow-share',
  export: 'default-config-not-allow-export',
};

/** Why a configuration cannot take part in an action. */
export function findActionObstacle(
  { isDefault, state }: CustomConfigEntry,
  action: ConfigAction,
): MessageId | undefined {
  if (isDefault) return OBSTACLES_OF_DEFAULT[action];
  return action === 'delete' && state === ConfigUseState.used ? 'used-config' : undefined;
}
