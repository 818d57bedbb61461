import { ToolbarActionId } from '../enums/messages';

/** Actions in the order in which a toolbar shows them. */
export type ToolGroup = readonly ToolbarActionId[];

export const ALIGN_TOOLS: ToolGroup = [
  ToolbarActionId.alignTop,
  ToolbarActionId.alignBottom,
  ToolbarActionId.alignLeft,
  ToolbarActionId.alignRight,
  ToolbarActionId.alignHorCenter,
  ToolbarActionId.alignVerticalCenter,
  ToolbarActionId.alignCenter,
];
export const HISTORY_TOOLS: ToolGroup = [ToolbarActionId.cancel, ToolbarActionId.redo];
export const VIEW_TOOLS: ToolGroup = [
  ToolbarActionId.shrink,
  ToolbarActionId.enlarge,
  ToolbarActionId.fitSelect,
  ToolbarActionId.fitScreen,
  ToolbarActionId.clear,
];
export const LOCK_TOOLS: ToolGroup = [ToolbarActionId.lock, ToolbarActionId.unlocked];
export const ORDER_TOOLS: ToolGroup = [
  ToolbarActionId.forward,
  ToolbarActionId.backward,
  ToolbarActionId.top,
  ToolbarActionId.bottom,
];

const FILL_TOOLS: ToolGroup = [ToolbarActionId.horPaving, ToolbarActionId.verticalPaving, ToolbarActionId.fullScreen];
export const ARRANGE_TOOLS: ToolGroup = [...ALIGN_TOOLS, ...FILL_TOOLS];
export const ARRANGE_TOOLS_WITH_COPY: ToolGroup = [
  ...ALIGN_TOOLS,
  ToolbarActionId.copy,
  ToolbarActionId.mirror,
  ...FILL_TOOLS,
];

/** The layer editor and the multiviewer editor. */
export const EDITOR_KINDS = ['editor', 'mvr'] as const;
