import { createPortal } from 'react-dom';
import { SourcePicture } from '../../inputs/live/SourcePicture';
import { useSourcePanelStore } from './sourcePanelStore';

export function DragBoxOverlay() {
  const box = useSourcePanelStore(({ dragBoxStyle }) => dragBoxStyle);
  if (!box) return null;
  const { x, y, width, height, source, isAllowed, reason } = box;
  return createPortal(
    <div className="drag-box" data-allowed={isAllowed} style={{ width, height, translate: `${x}px ${y}px` }}>
      <SourcePicture {...source} />
      <p role="status">{reason ?? source.name}</p>
    </div>,
    document.body,
  );
}
