import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { IconButton } from '../../../foundation/ui/IconButton';
import { NoSelectionView } from '../../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { MAX_DRAWN_SCREENS, screenPagingAtom, turnScreenPage } from '../scene/screenPaging';
import type { RunningCanvas } from '../startLayerCanvas';
import { ViewWindowGUI } from './ViewWindowGUI';

export function CanvasOverlay({ canvas }: { canvas: RunningCanvas }) {
  const formatMessage = useFormatMessage();
  const windows = useAtomValue(canvas.windowsAtom);
  const isUnavailable = useAtomValue(canvas.unavailableAtom);
  const { guids, drawStartIndex, fullscreenGuid } = useAtomValue(screenPagingAtom);
  const drawEndIndex = drawStartIndex + MAX_DRAWN_SCREENS;

  if (isUnavailable || guids.length === 0) {
    return (
      <div className="nothing-drawn" role="status">
        <NoSelectionView
          icon="nav-operate"
          message={formatMessage({ id: isUnavailable ? 'canvas-no-webgl' : 'canvas-no-screens' })}
        />
      </div>
    );
  }
  return (
    <div className="windows" data-one-tab-stop>
      {windows.map(({ window, rect }) => (
        <ViewWindowGUI
          key={`${window.guid} ${window.sceneType}`}
          window={window}
          rect={rect}
          view={canvas.view}
          isFullscreen={fullscreenGuid !== undefined}
        />
      ))}
      {guids.length > MAX_DRAWN_SCREENS && !fullscreenGuid && (
        <div className="screen-pages">
          <IconButton
            icon={ChevronLeft}
            label={formatMessage({ id: 'command-page-up' })}
            disabled={drawStartIndex === 0}
            onClick={() => turnScreenPage(-1)}
          />
          {`${drawStartIndex + 1}–${drawEndIndex} / ${guids.length}`}
          <IconButton
            icon={ChevronRight}
            label={formatMessage({ id: 'command-page-down' })}
            disabled={drawEndIndex >= guids.length}
            onClick={() => turnScreenPage(1)}
          />
        </div>
      )}
    </div>
  );
}
