import { toast } from '../../../kit/toast/toast';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';

/** Tells the operator the obstacle, if there is one. */
export function isInTheWay(obstacle: MessageId | undefined): boolean {
  if (obstacle) toast.warning(formatMessage({ id: obstacle }));
  return obstacle !== undefined;
}
