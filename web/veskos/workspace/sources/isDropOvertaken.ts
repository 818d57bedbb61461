import { toast } from '../../../kit/toast/toast';
import { formatMessage } from '../../foundation/messages/lookup';
import { isSameWindow, type WindowKey } from '../canvas/scene/canvasScene';

/**
 * Whether another screen than the marked one lies under the pointer at a drop, which the operator is then told. While
 * the pointer rests, a key of the desk can bring one there, and the drop was not meant for it.
 */
export function isDropOvertaken(marked: WindowKey, there: WindowKey | undefined): boolean {
  if (there && isSameWindow(marked, there)) return false;
  toast.warning(formatMessage({ id: 'source-drop-overtaken' }));
  return true;
}
