import type { Point, Size } from '../../../common/geometry/shapes';
import { isEqual } from '../../../common/isEqual';
import { trackListDrag } from '../../../kit/gestures/trackListDrag';
import type { DragHandlers } from '../../../kit/gestures/trackPointerDrag';
import { toast } from '../../../kit/toast/toast';
import { ownedBy } from '../../api/stores/owners';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { formatMessage } from '../../foundation/messages/lookup';
import { createAtom } from '../../foundation/stores/atom';
import { getCanvasController } from '../canvas/ScreenCanvasController';
import { useScreenStore } from '../stores/screenStore';
import type { Connector } from './connectors';
import { dropConnector } from './dropConnector';
import { type ConnectorDrop, type DropPlan, planDrop } from './planDrop';

export interface ConnectorDrag {
  connector: Connector;
  /** The place of the pointer on the page. `boxSize` is in the same pixels. */
  pointer: Point;
  boxSize: Size;
  /** The guid of the screen under the pointer. */
  guid: string | undefined;
  plan: ReturnType<typeof planDrop>;
}

const DEFAULT_SCALE = 0.05;
/** The largest width of the dragged box. A larger one would hide where it is going. */
const MAX_BOX_WIDTH_PX = 160;

export const connectorDragAtom = ownedBy('project', createAtom<ConnectorDrag | undefined>('connector-drag', undefined));

/** Follows a press on a connector of the bar. Gives the function that cancels it. */
export function dragConnector(press: PointerEvent, connector: Connector): () => void {
  const end = () => connectorDragAtom.set(undefined);
  const handlers: DragHandlers = {
    onMove: ({ clientX: x, clientY: y }) => onBottomInterfaceDragMove(connector, { x, y }),
    onDrop({ clientX: x, clientY: y }) {
      const shown = connectorDragAtom.get();
      end();
      const drop = findDrop(connector, { x, y });
      if (!drop) return;
      if (shown && isEqual(shown.pointer, { x, y }) && isOvertaken(shown, drop)) {
        toast.warning(formatMessage({ id: 'output-editor-screen-changed' }));
      } else void dropConnector(drop);
    },
    onCancel: end,
  };
  return trackListDrag(press, handlers, { scrolls: 'horizontal' });
}

/**
 * Whether a drop would do something else than the operator was shown. While the pointer rests, another console or a key
 * of the desk can bring another screen or output under it.
 */
function isOvertaken({ guid, plan }: ConnectorDrag, drop: ConnectorDrop): boolean {
  const now = planDrop(drop);
  if (now.refusal !== undefined) return false;
  const isSameOutput = plan.refusal === undefined && findReplaced(plan) === findReplaced(now);
  return guid !== drop.guid || !isSameOutput;
}

const findReplaced = ({ replaced }: DropPlan) => replaced && bottomInterfaceKey(replaced);

function onBottomInterfaceDragMove(connector: Connector, pointer: Point): void {
  const drop = findDrop(connector, pointer);
  const { width, height } = connector.size;
  const viewScale = drop && getCanvasController(drop.guid)?.getCanvasContext().scale;
  const scale = Math.min(viewScale ?? DEFAULT_SCALE, MAX_BOX_WIDTH_PX / width);
  connectorDragAtom.set({
    connector,
    pointer,
    boxSize: { width: width * scale, height: height * scale },
    guid: drop?.guid,
    plan: drop ? planDrop(drop) : { refusal: formatMessage({ id: 'output-editor-drop-on-screen' }) },
  });
}

function findDrop(connector: Connector, pointer: Point): ConnectorDrop | undefined {
  for (const { id: guid } of useScreenStore.getState().controlScreenList) {
    const target = getCanvasController(guid)?.findDropTarget(pointer);
    if (target) return { guid, connector, ...target };
  }
  return undefined;
}
