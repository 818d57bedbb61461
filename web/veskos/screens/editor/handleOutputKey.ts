import { readArrowStep } from '../../../kit/gestures/arrowSteps';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { askToDeleteOutputs, changeOutputs } from '../mosaic/changeOutputs';
import { useScreenStore } from '../stores/screenStore';
import { moveOutputs } from './moveOutputs';
import { readSelectedKeys, selectOutputs } from './outputSelection';

type KeyStroke = Pick<KeyboardEvent, 'key' | 'shiftKey' | 'ctrlKey' | 'metaKey' | 'repeat'>;

/** For the current screen. True when the key has a meaning here. */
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
  const offset = readArrowStep({ key, shiftKey });
  if (offset) {
    // A held key goes at the pace of the devices, or the wall would go on moving after it is let go.
    if (!(repeat && mosaicDrafts[guid])) void changeOutputs(guid, (outputs) => moveOutputs(outputs, keys, offset));
  } else if (key === 'Delete') {
    // A key that is held must not ask again and again.
    if (!repeat) void askToDeleteOutputs(guid, keys);
  } else if (key === 'Escape') selectOutputs(guid, []);
  else return false;
  return true;
}
