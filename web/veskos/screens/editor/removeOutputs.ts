import { formatMessage } from '../../foundation/messages/lookup';
import { askOperator } from '../../foundation/ui/askOperator';
import { describeLoss } from '../air/describeLoss';
import { deleteOutputs, isAmong } from '../mosaic/changeOutputs';
import { findEditableScreen } from '../mosaic/findEditObstacle';

/** Takes outputs off a screen, by whatever key or button. The operator is asked first if the audience loses something. */
export async function removeOutputs(guid: string, keys: readonly string[]): Promise<boolean> {
  const screen = findEditableScreen(guid);
  if (!screen) return false;
  const outputs = screen.mosaic.outputs.filter(isAmong(keys));
  const losses = new Set(outputs.flatMap((output) => describeLoss(screen, output) ?? []));
  const isWanted =
    losses.size === 0 ||
    (await askOperator({
      title: formatMessage({ id: 'common-delete' }),
      question: [...losses].join(' '),
      names: outputs.map(({ name }) => name),
    }));
  return isWanted && deleteOutputs(guid, keys);
}
