import { Ban } from 'lucide-react';
import { createPortal } from 'react-dom';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { connectorDragAtom } from './dragConnector';
import './connectorDragBox.css';

/** The connector under the pointer: green where it may be dropped, red with the reason where not. */
export function ConnectorDragBox() {
  const formatMessage = useFormatMessage();
  const drag = useAtomValue(connectorDragAtom);
  if (!drag) return null;
  const { connector, pointer, boxSize, plan } = drag;
  const isAllowed = plan.refusal === undefined;
  const note = isAllowed
    ? plan.replaced && formatMessage({ id: 'output-editor-replace' }, { name: plan.replaced.name })
    : plan.refusal;
  return createPortal(
    <div
      className="connector-drag-box"
      data-allowed={isAllowed}
      style={{ left: pointer.x, top: pointer.y, ...boxSize }}
    >
      {!isAllowed && <Ban size={14} aria-hidden />}
      <b>{connector.alias}</b>
      {note && <p role="status">{note}</p>}
    </div>,
    document.body,
  );
}
