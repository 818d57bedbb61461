// The tools of the editors' toolbars, in the order in which a toolbar shows them.
import { ToolbarActionId as Action } from '../enums/messages';

export const HISTORY_TOOLS = [Action.cancel, Action.redo] as const;
export const VIEW_TOOLS = [Action.shrink, Action.enlarge, Action.fitSelect, Action.fitScreen, Action.clear] as const;
export const LOCK_TOOLS = [Action.lock, Action.unlocked] as const;
export const ORDER_TOOLS = [Action.forward, Action.backward, Action.top, Action.bottom] as const;
export const ALIGN_TOOLS = [
  Action.alignTop,
  Action.alignBottom,
  Action.alignLeft,
  Action.alignRight,
  Action.alignHorCenter,
  Action.alignVerticalCenter,
  Action.alignCenter,
] as const;

const FILL_TOOLS = [Action.horPaving, Action.verticalPaving, Action.fullScreen] as const;

export const ARRANGE_TOOLS = [...ALIGN_TOOLS, ...FILL_TOOLS] as const;
/** The tools for devices that can copy layers. */
export const ARRANGE_TOOLS_WITH_COPY = [...ALIGN_TOOLS, Action.copy, Action.mirror, ...FILL_TOOLS] as const;

/** The kinds of editors: for layers and for the multiviewer. Each is also the name of its page's route. */
export const EDITOR_KINDS = ['editor', 'mvr'] as const;
