import { createPortal } from 'react-dom';
import { SourcePicture } from '../../inputs/live/SourcePicture';
import { useSourcePanelStore } from './sourcePanelStore';

export function DragBoxOverlay() {
  const box = useSourcePanelStore(({ dragBoxStyle }) => dragBoxStyle);
  if (!box) return null;
  const { x, y, width, height, name, source, isAllowed, reason } = box;
  return createPortal(
    <div className="drag-box" data-allowed={isAllowed} style={{ width, height, translate: `${x}px ${y}px` }}>
      {source && <SourcePicture {...source} isFilling />}
      <p role="status">{reason ?? name}</p>
    </div>,
    document.body,
  );
}
