import { toast } from '../../../kit/toast/toast';
import { formatMessage } from '../../foundation/messages/lookup';
import { isSameWindow, type WindowKey } from '../canvas/scene/canvasScene';

/**
 * Whether another screen than the marked one lies under the pointer at a drop, which the operator is then told. While
 * the pointer rests, a key of the desk can bring one there, and the drop was not meant for it.
 */
export function isDropOvertaken(marked: WindowKey, there: WindowKey | undefined): boolean {
  return tellIf(!there || !isSameWindow(marked, there));
}

/**
 * Whether a drop would change another layer than the marked one, by their names. The operator is then told. A take on
 * the desk brings other layers under the resting pointer, and so does another console.
 */
export const isOtherLayerThere = (marked: string | undefined, there: string | undefined): boolean =>
  tellIf(marked !== there);

function tellIf(isOvertaken: boolean): boolean {
  if (isOvertaken) toast.warning(formatMessage({ id: 'source-drop-overtaken' }));
  return isOvertaken;
}
