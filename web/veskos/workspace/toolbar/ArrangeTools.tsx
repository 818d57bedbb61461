import {
  AlignCenterHorizontal,
  AlignCenterVertical,
  AlignEndHorizontal,
  AlignEndVertical,
  AlignStartHorizontal,
  AlignStartVertical,
  ArrowDown,
  ArrowDownToLine,
  ArrowUp,
  ArrowUpToLine,
  Columns2,
  Crosshair,
  Expand,
  Layers,
  MoveHorizontal,
  MoveVertical,
} from 'lucide-react';
import { LayerAlignType } from '../../foundation/enums/layer';
import { layerDispatcher } from '../../layers/actions/layerDispatcher';
import type { ToolObstacles } from '../../layers/placement/toolbarState';
import { ToolGroup } from './ToolMenu';
import { toolbarActionHandlers as handlers } from './toolbarActionHandlers';

const ALIGNMENTS = [
  ['top-toolbar-align-top', AlignStartHorizontal, LayerAlignType.alignTop],
  ['top-toolbar-align-bottom', AlignEndHorizontal, LayerAlignType.alignBottom],
  ['top-toolbar-align-left', AlignStartVertical, LayerAlignType.alignLeft],
  ['top-toolbar-align-right', AlignEndVertical, LayerAlignType.alignRight],
  ['top-toolbar-align-hor-center', AlignCenterVertical, LayerAlignType.alignHorCenter],
  ['top-toolbar-align-vertical-center', AlignCenterHorizontal, LayerAlignType.alignVerticalCenter],
  ['top-toolbar-align-center', Crosshair, LayerAlignType.alignCenter],
] as const;

export function ArrangeTools({ obstacles }: { obstacles: ToolObstacles }) {
  const { raise, lower, move, resize, pave } = obstacles;
  return (
    <>
      <ToolGroup
        labelId="layer-tool-order"
        icon={Layers}
        tools={[
          { labelId: 'top-toolbar-forward', icon: ArrowUp, obstacleId: raise, run: handlers.onForward },
          { labelId: 'top-toolbar-backward', icon: ArrowDown, obstacleId: lower, run: handlers.onBackward },
          { labelId: 'top-toolbar-top', icon: ArrowUpToLine, obstacleId: raise, run: handlers.onTop },
          { labelId: 'top-toolbar-bottom', icon: ArrowDownToLine, obstacleId: lower, run: handlers.onBottom },
        ]}
      />
      <ToolGroup
        labelId="layer-tool-align"
        icon={AlignStartVertical}
        tools={ALIGNMENTS.map(([labelId, icon, type]) => ({
          labelId,
          icon,
          obstacleId: move,
          run: () => handlers.onAlign(type),
        }))}
      />
      <ToolGroup
        labelId="layer-tool-fill"
        icon={Expand}
        tools={[
          { labelId: 'top-toolbar-hor-paving', icon: MoveHorizontal, obstacleId: pave, run: handlers.onHorPaving },
          {
            labelId: 'top-toolbar-vertical-paving',
            icon: MoveVertical,
            obstacleId: pave,
            run: handlers.onVerticalPaving,
          },
          { labelId: 'top-toolbar-full-screen', icon: Expand, obstacleId: resize, run: handlers.onFullScreen },
          {
            labelId: 'layer-tool-fill-outputs',
            icon: Columns2,
            obstacleId: resize,
            run: () => layerDispatcher({ type: 'layerOutputPaving' }),
          },
        ]}
      />
    </>
  );
}
