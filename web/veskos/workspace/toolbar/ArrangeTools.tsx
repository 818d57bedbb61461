import { AlignStartVertical, Columns2, Expand, Layers } from 'lucide-react';
import { ALIGN_TOOLS, ARRANGE_TOOLS, ARRANGE_TOOLS_WITH_COPY, ORDER_TOOLS } from '../../foundation/tables/toolGroups';
import { placementActions } from '../../layers/placement/placementActions';
import type { ToolObstacles } from '../../layers/placement/toolbarState';
import type { OptionalMenu } from './hiddenMenus';
import { type LayerToolId, toLayerTool } from './layerTools';
import { ToolButton, ToolGroup } from './ToolMenu';

interface ArrangeToolsProps {
  obstacles: ToolObstacles;
  hidden: Record<OptionalMenu, boolean>;
}

const without = <Id extends LayerToolId, Other extends Id>(tools: readonly Id[], others: readonly Other[]) =>
  tools.filter((tool): tool is Exclude<Id, Other> => !others.some((other) => other === tool));

const FILL_TOOLS = without(ARRANGE_TOOLS, ALIGN_TOOLS);
const COPY_TOOLS = without(ARRANGE_TOOLS_WITH_COPY, ARRANGE_TOOLS);

/** The tools that place layers. The many ways to order, to align and to fill stand in a menu each. */
export function ArrangeTools({ obstacles, hidden }: ArrangeToolsProps) {
  const toTools = (actions: readonly LayerToolId[]) => actions.map((action) => toLayerTool(action, obstacles));
  const fillOutputs = {
    labelId: 'layer-tool-fill-outputs',
    icon: Columns2,
    obstacleId: obstacles.resize,
    run: () => placementActions.layerOutputPaving(),
  } as const;
  return (
    <>
      <ToolGroup labelId="layer-tool-order" icon={Layers} tools={toTools(ORDER_TOOLS)} />
      <ToolGroup labelId="layer-tool-align" icon={AlignStartVertical} tools={toTools(ALIGN_TOOLS)} />
      {toTools(COPY_TOOLS.filter((action) => !hidden[action])).map((tool) => (
        <ToolButton key={tool.labelId} {...tool} />
      ))}
      <ToolGroup labelId="layer-tool-fill" icon={Expand} tools={[...toTools(FILL_TOOLS), fillOutputs]} />
    </>
  );
}
