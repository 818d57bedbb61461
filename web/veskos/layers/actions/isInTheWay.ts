import { toast } from '../../../kit/toast/toast';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';

/** Tells the operator the obstacle, if there is one. True when there is. */
export function isInTheWay(obstacle: MessageId | undefined): boolean {
  if (obstacle) toast.warning(formatMessage({ id: obstacle }));
  return obstacle !== undefined;
}
