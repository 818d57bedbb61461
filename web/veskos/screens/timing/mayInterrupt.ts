import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { askOperator } from '../../foundation/ui/askOperator';
import { isSeen } from '../air/isScreenOnAir';
import { listScreensWithOutputs } from './useScreenOutputs';

/** Gives the names of the screen, or of the members of a group, that the audience sees. */
const listSeenNames = (screen: ScreenRecord) =>
  listScreensWithOutputs(screen)
    .filter(isSeen)
    .map(({ name }) => name);

async function ask(names: readonly string[], titleId: MessageId, questionId: MessageId): Promise<boolean> {
  // Screens that the audience does not see need no question.
  if (names.length === 0) return true;
  return askOperator({ title: formatMessage({ id: titleId }), question: formatMessage({ id: questionId }), names });
}

/**
 * Asks before the outputs of a screen, or of the members of a group, get another timing, which interrupts their picture.
 */
export const mayInterrupt = (screen: ScreenRecord): Promise<boolean> =>
  ask(listSeenNames(screen), 'device-attribute-edid', 'screen-timing-on-air');

/** Asks before these screens send another signal. Most displays then lock on to it anew. */
export const askBeforeRelock = (names: readonly string[], titleId: MessageId): Promise<boolean> =>
  ask(names, titleId, 'screen-colour-on-air');

/** Asks before the outputs of a screen send their colours in another way. */
export const mayRecolour = (screen: ScreenRecord, titleId: MessageId): Promise<boolean> =>
  askBeforeRelock(listSeenNames(screen), titleId);
