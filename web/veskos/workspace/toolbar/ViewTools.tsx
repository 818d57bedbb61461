/*
 * Draws the zoom tools of the canvas: buttons to shrink, enlarge and fit, with the current scale
 * between them as the button of a menu. The buttons, the menu and the shortcuts share the same
 * handlers, so each way leads to the same action. The scale and the grid are read from atoms, and
 * the selection from the editor store.
 */
import { RotateCcw } from 'lucide-react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { ToolbarActionId as Action, getToolbarTooltipId } from '../../foundation/enums/messages';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { VIEW_TOOLS } from '../../foundation/tables/toolGroups';
import { keepOnCanvas } from '../../foundation/ui/keepOnCanvas';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { TOOL_ICONS } from '../../foundation/ui/toolIcons';
import { useShortcuts } from '../../foundation/ui/useShortcuts';
import { useEditorStore } from '../../layers/layerEditorStore';
import { canvasScaleAtom, isGridShownAtom } from '../canvas/canvasHost';
import { type Tool, ToolButton, ToolMenu } from './ToolMenu';
import { toolbarActionHandlers as handlers } from './toolbarActionHandlers';

/**
 * The keys of this table are the type that toTool accepts, so an action must have a row here
 * before it can become a tool.
 */
const RUNS = {
  [Action.shrink]: handlers.onShrink,
  [Action.enlarge]: handlers.onEnlarge,
  [Action.fitSelect]: handlers.onFitSelected,
  [Action.fitScreen]: handlers.onFitScreen,
};

/**
 * Label, icon and handler are all looked up by the action, which keeps the button and the menu
 * entry of an action alike.
 */
const toTool = (action: keyof typeof RUNS): Tool => ({
  labelId: getToolbarTooltipId(action),
  icon: TOOL_ICONS[action],
  run: RUNS[action],
});

// The tools for the view. Clearing stands beside deleting, because it asks first as that does.
const VIEWS = VIEW_TOOLS.filter((action) => action !== Action.clear).map(toTool);
/**
 * Kept apart from VIEWS because it joins the menu only when offersReset is true.
 */
const RESET: Tool = { labelId: 'layer-tool-reset-view', icon: RotateCcw, run: handlers.onResetView };

export function ViewTools({ offersReset }: { offersReset: boolean }) {
  const formatMessage = useFormatMessage();
  // A scale of 0.666 is shown as "67 %".
  const figure = `${Math.round(useAtomValue(canvasScaleAtom) * 100)} %`;
  useShortcuts({
    // On many keyboards the plus sign needs Shift, and its key alone gives the equals sign, so both count.
    'Ctrl++': handlers.onEnlarge,
    'Ctrl+Shift++': handlers.onEnlarge,
    'Ctrl+=': handlers.onEnlarge,
    'Ctrl+-': handlers.onShrink,
    'Ctrl+F': handlers.onFitScreen,
    'Ctrl+D': handlers.onFitSelected,
  });
  // Reduced to a boolean, since one selected layer or five make no difference here.
  const hasSelection = useEditorStore(({ selectedLayerData }) => selectedLayerData.length > 0);
  // The tool is recognised by its handler, so RUNS and this comparison must name the same
  // function. It is copied rather than changed, because VIEWS belongs to the module and outlives
  // the render.
  const views = VIEWS.map(
    (tool): Tool =>
      tool.run === handlers.onFitSelected && !hasSelection ? { ...tool, obstacleId: 'layer-tool-no-selection' } : tool,
  );
  // Built during the render, unlike the other tools, because its check mark follows the atom.
  const grid: Tool = {
    labelId: getToolbarTooltipId(Action.grid),
    icon: TOOL_ICONS[Action.grid],
    isOn: useAtomValue(isGridShownAtom),
    // Reads the atom at the click, so the switch does not depend on the value of the last render.
    run: () => isGridShownAtom.set(!isGridShownAtom.get()),
  };
  const label = formatMessage({ id: 'layer-tool-zoom' });
  return (
    <>
      <ToolButton {...toTool(Action.shrink)} />
      <ToolMenu tools={[...views, ...(offersReset ? [RESET] : []), grid]}>
        <KitButton
          type="text"
          className="zoom-figure"
          aria-label={`${label} ${figure}`}
          aria-haspopup="menu"
          title={label}
          onMouseDown={keepOnCanvas}
        >
          {figure}
        </KitButton>
      </ToolMenu>
      <ToolButton {...toTool(Action.enlarge)} />
      <ToolButton {...toTool(Action.fitScreen)} />
    </>
  );
}
