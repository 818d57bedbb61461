import { Columns2, Frame, Grid2x2, Maximize, RotateCcw, ScanEye, SquareDashed } from 'lucide-react';
import { useShallow } from 'zustand/react/shallow';
import { LayerScaleMode } from '../../foundation/enums/layer';
import { ScreenType } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { type LayerEditorState, useEditorStore } from '../../layers/layerEditorStore';
import { layerLayouts } from '../../layers/layouts/layoutLibrary';
import { placementActions } from '../../layers/placement/placementActions';
import { supportsScaleMode } from '../../layers/placement/scaleMode';
import type { ToolObstacles } from '../../layers/placement/toolbarState';
import { ToolButton } from '../toolbar/ToolMenu';

const { followCanvas } = LayerScaleMode;

const pickTraits = ({ selectedLayerData: layers, activatedScreenData: screen }: LayerEditorState) => ({
  hasLayout: screen !== undefined && layers.some(({ sn }) => layerLayouts.findApplied(sn, screen)),
  canFollow: layers.some((layer) => supportsScaleMode(layer, followCanvas)),
  follows: layers[0]?.scale.mode === followCanvas,
});

export function PlacementButtons({ screen, obstacles }: { screen: ScreenRecord; obstacles: ToolObstacles }) {
  useAtomValue(layerLayouts.atom);
  const { hasLayout, canFollow, follows } = useEditorStore(useShallow(pickTraits));
  const isLed = screen.type === ScreenType.LED;
  const { resize, shape, point } = obstacles;
  return (
    <div className="placement-buttons">
      <ToolButton
        labelId="top-toolbar-full-screen"
        icon={Maximize}
        obstacleId={resize}
        run={() => placementActions.layerFullScreen()}
      />
      {(hasLayout || !isLed) && (
        <ToolButton
          labelId={hasLayout ? 'layer-tool-fill-cell' : 'layer-tool-fill-outputs'}
          icon={hasLayout ? Grid2x2 : Columns2}
          obstacleId={resize}
          run={() => placementActions.layerFullInterface()}
        />
      )}
      {isLed && (
        <ToolButton
          labelId="layer-tool-fill-canvas"
          icon={Frame}
          obstacleId={resize}
          run={() => placementActions.layerFullCanvas()}
        />
      )}
      {canFollow && (
        <ToolButton
          labelId="layer-tool-follow-canvas"
          icon={SquareDashed}
          isPressed={follows}
          obstacleId={resize}
          run={() => placementActions.layerFollowCanvas()}
        />
      )}
      <ToolButton
        labelId="layer-tool-point"
        icon={ScanEye}
        obstacleId={point}
        run={() => {
          logger.info('点对点');
          void placementActions.layerPoint();
        }}
      />
      <ToolButton
        labelId="layer-tool-reset-window"
        icon={RotateCcw}
        obstacleId={shape}
        run={() => placementActions.layerWindowReset()}
      />
    </div>
  );
}
