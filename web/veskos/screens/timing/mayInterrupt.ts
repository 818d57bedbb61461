import { formatMessage } from '../../foundation/messages/lookup';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { askOperator } from '../../foundation/ui/askOperator';
import { isSeen } from '../air/isScreenOnAir';
import { listScreensWithOutputs } from './useScreenOutputs';

/**
 * Asks before the outputs of a screen, or of the members of a group, get another timing, which interrupts their picture.
 * Screens that the audience does not see need no question.
 */
export async function mayInterrupt(screen: ScreenRecord): Promise<boolean> {
  const names = listScreensWithOutputs(screen)
    .filter(isSeen)
    .map(({ name }) => name);
  if (names.length === 0) return true;
  const title = formatMessage({ id: 'device-attribute-edid' });
  return askOperator({ title, question: formatMessage({ id: 'screen-timing-on-air' }), names });
}
