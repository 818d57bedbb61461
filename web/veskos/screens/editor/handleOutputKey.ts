import type { Point } from '../../../common/geometry/shapes';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { changeOutputs, deleteOutputs } from '../mosaic/changeOutputs';
import { useScreenStore } from '../stores/screenStore';
import { moveOutputs } from './moveOutputs';
import { readSelectedKeys, selectOutputs } from './outputSelection';

type KeyStroke = Pick<KeyboardEvent, 'key' | 'shiftKey' | 'ctrlKey' | 'metaKey' | 'repeat'>;

const LARGE_STEP_PX = 10;
const DIRECTIONS: Readonly<Record<string, Point | undefined>> = {
  ArrowLeft: { x: -1, y: 0 },
  ArrowRight: { x: 1, y: 0 },
  ArrowUp: { x: 0, y: -1 },
  ArrowDown: { x: 0, y: 1 },
};

/** Carries out a key for the current screen. True when the key has a meaning here. */
export function handleOutputKey({ key, shiftKey, ctrlKey, metaKey, repeat }: KeyStroke): boolean {
  const { currentScreen, mosaicDrafts } = useScreenStore.getState();
  if (!currentScreen || currentScreen.isSuperScreen) return false;
  const { guid, mosaic } = currentScreen;
  if ((ctrlKey || metaKey) && key.toUpperCase() === 'A') {
    selectOutputs(guid, mosaic.outputs.map(bottomInterfaceKey));
    return true;
  }

  const keys = readSelectedKeys();
  if (keys.length === 0) return false;
  const direction = DIRECTIONS[key];
  if (direction) {
    const step = shiftKey ? LARGE_STEP_PX : 1;
    const offset = { x: direction.x * step, y: direction.y * step };
    // A held key waits for the devices at each step, or the wall would go on moving after it is let go.
    if (!(repeat && mosaicDrafts[guid])) void changeOutputs(guid, (outputs) => moveOutputs(outputs, keys, offset));
  } else if (key === 'Delete') void deleteOutputs(guid, keys);
  else if (key === 'Escape') selectOutputs(guid, []);
  else return false;
  return true;
}
