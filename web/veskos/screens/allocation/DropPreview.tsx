import { toViewRect, type Viewport } from '../../../common/geometry/viewport';
import { getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { toBoxStyle } from '../editor/toBoxStyle';
import { connectorDragAtom } from './dragConnector';

/** Where the dragged connector would lie on this screen. */
export function DropPreview({ guid, viewport }: { guid: string; viewport: Viewport }) {
  const drag = useAtomValue(connectorDragAtom);
  if (drag?.guid !== guid || drag.plan.refusal !== undefined) return null;
  const rect = toViewRect(viewport, getOutputVisibleRect(drag.plan.output));
  return <div className="drop-preview" style={toBoxStyle(rect)} />;
}
