import { toast } from '../../../kit/toast/toast';
import { ConsoleKeyCode } from '../../foundation/enums/desk';
import { formatMessage } from '../../foundation/messages/lookup';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import type { KeyButton } from '../../foundation/types/deskKeys';
import { isControlKey } from '../keys/paging';
import type { DeskItem } from '../panel/itemDrag';
import { findObjectOnKey, freeKey, layOnKey } from './habitEdits';

type Config = Pick<CustomConfig, 'areaList'> | undefined;

const isUnbindItem = (item: DeskItem) => 'keyMode' in item && item.keyMode === ConsoleKeyCode.unbind;

/**
 * Whether a key takes an item. It takes objects of the kind that its area shows. It can be freed only of what the habit
 * itself has laid there.
 */
export function acceptsInHabit(item: DeskItem, key: KeyButton): boolean {
  if (isControlKey(key)) return false;
  if (isUnbindItem(item)) return findObjectOnKey(key) !== undefined;
  return 'keyPosition' in item && item.areaType === key.areaType;
}

/** Lays an item on a key of the habit that is shown, or frees the key. Gives whether that has worked. */
export async function dropInHabit(item: DeskItem, key: KeyButton, config: Config): Promise<boolean> {
  const failure = 'keyPosition' in item ? await layOnKey(item, key, config) : await freeKey(key, config);
  if (failure) toast.error(formatMessage({ id: 'keyPosition' in item ? 'bind-failed' : 'unbind-failed' }));
  return !failure;
}
