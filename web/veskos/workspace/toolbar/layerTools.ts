/*
 * Builds the toolbar's tools for the selected layers. A table pairs each action with a handler and
 * with the name of the obstacle that can block it. The obstacles are worked out elsewhere and
 * passed in, so the table stays fixed while the state of the tools changes with each call.
 */
import { LayerAlignType } from '../../foundation/enums/layer';
import { ToolbarActionId as Action, getToolbarTooltipId } from '../../foundation/enums/messages';
import { TOOL_ICONS } from '../../foundation/ui/toolIcons';
import type { ToolObstacles } from '../../layers/placement/toolbarState';
import type { Tool } from './ToolMenu';
import { toolbarActionHandlers as handlers } from './toolbarActionHandlers';

/**
 * The closure holds the type, because a tool is run without arguments. The const assertion keeps
 * the pair a tuple with the literal 'move', as the check on the table requires.
 */
const aligns = (type: LayerAlignType) => ['move', () => handlers.onAlign(type)] as const;

/** What each tool does to the selected layers, after the name of the obstacle that disables it. */
const LAYER_TOOLS = {
  [Action.forward]: ['raise', handlers.onForward],
  [Action.backward]: ['lower', handlers.onBackward],
  [Action.top]: ['raise', handlers.onTop],
  [Action.bottom]: ['lower', handlers.onBottom],
  [Action.alignTop]: aligns(LayerAlignType.alignTop),
  [Action.alignBottom]: aligns(LayerAlignType.alignBottom),
  [Action.alignLeft]: aligns(LayerAlignType.alignLeft),
  [Action.alignRight]: aligns(LayerAlignType.alignRight),
  [Action.alignHorCenter]: aligns(LayerAlignType.alignHorCenter),
  [Action.alignVerticalCenter]: aligns(LayerAlignType.alignVerticalCenter),
  [Action.alignCenter]: aligns(LayerAlignType.alignCenter),
  [Action.copy]: ['copy', handlers.onCopy],
  [Action.mirror]: ['copy', handlers.onMirror],
  [Action.horPaving]: ['pave', handlers.onHorPaving],
  [Action.verticalPaving]: ['pave', handlers.onVerticalPaving],
  [Action.fullScreen]: ['resize', handlers.onFullScreen],
} as const satisfies Partial<Record<Action, readonly [keyof ToolObstacles, () => unknown]>>;

/**
 * Follows the keys of the table, so a new row is accepted by toLayerTool at once.
 */
export type LayerToolId = keyof typeof LAYER_TOOLS;

/**
 * Several actions share an obstacle: mirror reads the one for copy, so both are disabled together
 * and for the same reason. When that entry is undefined the tool is enabled.
 */
export const toLayerTool = (action: LayerToolId, obstacles: ToolObstacles): Tool => {
  const [obstacle, run] = LAYER_TOOLS[action];
  return { labelId: getToolbarTooltipId(action), icon: TOOL_ICONS[action], obstacleId: obstacles[obstacle], run };
};
