import { askOperator } from '../../api/changes/askOperator';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { isSeen } from '../air/isScreenOnAir';
import { listScreensWithOutputs } from './useScreenOutputs';

async function ask(screens: readonly ScreenRecord[], titleId: MessageId, questionId: MessageId): Promise<boolean> {
  const names = screens.filter(isSeen).map(({ name }) => name);
  // Screens that the audience does not see need no question.
  if (names.length === 0) return true;
  return askOperator({ title: formatMessage({ id: titleId }), question: formatMessage({ id: questionId }), names });
}

/**
 * Asks before the outputs of a screen, or of the members of a group, get another timing, which interrupts their picture.
 */
export const mayInterrupt = (screen: ScreenRecord): Promise<boolean> =>
  ask(listScreensWithOutputs(screen), 'device-attribute-edid', 'screen-timing-on-air');

/** Asks before the signal of screens changes its form. Most displays then lock on to it anew. */
export const mayDisturb = (screens: readonly ScreenRecord[], titleId: MessageId): Promise<boolean> =>
  ask(screens, titleId, 'screen-colour-on-air');

/** Asks before the outputs of a screen, or of the members of a group, send their colours in another way. */
export const mayRecolour = (screen: ScreenRecord, titleId: MessageId): Promise<boolean> =>
  mayDisturb(listScreensWithOutputs(screen), titleId);
