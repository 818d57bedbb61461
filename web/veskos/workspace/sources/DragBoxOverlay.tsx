import { createPortal } from 'react-dom';
import { LayerSourceType } from '../../foundation/enums/source';
import { LiveBkgPicture } from './liveBkg/LiveBkgPicture';
import { useSourcePanelStore } from './sourcePanelStore';
import { TilePicture } from './TilePicture';

export function DragBoxOverlay() {
  const box = useSourcePanelStore(({ dragBoxStyle }) => dragBoxStyle);
  if (!box) return null;
  const { x, y, width, height, name, source, isAllowed, reason } = box;
  return createPortal(
    <div className="drag-box" data-allowed={isAllowed} style={{ width, height, translate: `${x}px ${y}px` }}>
      {source?.sourceType === LayerSourceType.liveBKG && <LiveBkgPicture {...source} />}
      {source && source.sourceType !== LayerSourceType.liveBKG && <TilePicture source={source} isFilling />}
      <p role="status">{reason ?? name}</p>
    </div>,
    document.body,
  );
}
