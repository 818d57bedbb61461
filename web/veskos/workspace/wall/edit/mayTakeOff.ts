import { formatMessage } from '../../../foundation/messages/lookup';
import { askOperator } from '../../../foundation/ui/askOperator';
import { isSeen } from '../../../screens/air/isScreenOnAir';
import { readScreen } from '../../../screens/stores/screenStore';

/** Asks before so many cabinets leave a wall that the audience sees. */
export async function mayTakeOff(guid: string, num: number): Promise<boolean> {
  const screen = readScreen(guid);
  if (num === 0 || !screen || !isSeen(screen)) return true;
  const count = formatMessage({ id: 'box-maintain-select-data' }, { num });
  return askOperator({
    title: formatMessage({ id: 'common-delete' }),
    question: formatMessage({ id: 'wall-take-off-on-air' }),
    names: [`${screen.name} · ${count}`],
  });
}
