/*
 * Renders the row of tools above the screen views. Alignments and arrangements go through
 * changeOutputs with the guid of the selected screen, and read the selected keys only when the
 * change is worked out. Zooming and fitting go to the canvas controller found under the same guid,
 * by functions that the buttons and the keyboard shortcuts share. Whether a tool is greyed out
 * hangs on an obstacle text, which also explains the reason in its tooltip.
 */
import {
  AlignEndHorizontal,
  AlignEndVertical,
  AlignHorizontalJustifyStart,
  AlignStartHorizontal,
  AlignStartVertical,
  AlignVerticalJustifyStart,
  Hand,
} from 'lucide-react';
import { useShallow } from 'zustand/react/shallow';
import { ZOOM_STEP } from '../../../common/geometry/viewport';
import { ToolbarActionId as Action, getToolbarTooltipId } from '../../foundation/enums/messages';
import { LOCK_TOOLS, VIEW_TOOLS } from '../../foundation/tables/toolGroups';
import { IconButton } from '../../foundation/ui/IconButton';
import { keepOnCanvas } from '../../foundation/ui/keepOnCanvas';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { Toolbar } from '../../foundation/ui/Toolbar';
import { TOOL_ICONS } from '../../foundation/ui/toolIcons';
import { useShortcuts } from '../../foundation/ui/useShortcuts';
import { getCanvasController } from '../canvas/ScreenCanvasController';
import { changeOutputs } from '../mosaic/changeOutputs';
import { useScreenStore } from '../stores/screenStore';
import { alignOutputs, arrangeOutputs } from './alignOutputs';
import { readSelectedKeys } from './outputSelection';
import { QuickGridButton } from './QuickGridButton';
import { getDisabledToolbarButtons } from './toolbarRules';
import { useEditFacts } from './useEditFacts';

interface ToolbarProps {
  isPanning: boolean;
  onPanning(isPanning: boolean): void;
}

/**
 * Each row holds the action, its icon, the axis along which outputs move and the end they line up
 * with: the right edge is the end of x, the bottom the end of y. The action also forms the message
 * id, so a new row needs a text under top-toolbar- and its action. Without "as const" the axis and
 * side would widen to plain strings.
 */
const ALIGNMENTS = [
  [Action.screenAlignLeft, AlignStartVertical, 'x', 'start'],
  [Action.screenAlignRight, AlignEndVertical, 'x', 'end'],
  [Action.screenAlignTop, AlignStartHorizontal, 'y', 'start'],
  [Action.screenAlignBottom, AlignEndHorizontal, 'y', 'end'],
] as const;

/**
 * These rows have no side, as arrangeOutputs takes only an axis.
 */
const ARRANGEMENTS = [
  [Action.screenArrangementLeft, AlignHorizontalJustifyStart, 'x'],
  [Action.screenArrangementTop, AlignVerticalJustifyStart, 'y'],
] as const;

/**
 * Reads the store at the moment of the call and not through a hook, so that the functions below
 * can stand outside the component and still reach the screen selected now. Without a controller
 * for it, the optional calls do nothing.
 */
const currentView = () => getCanvasController(useScreenStore.getState().selectedId);
/**
 * The factor is the reciprocal of the one for zooming in, so a step out and a step in cancel: a
 * step of 1.25 would give 0.8 here.
 */
const zoomOut = () => currentView()?.handleZoom(1 / ZOOM_STEP);
const zoomIn = () => currentView()?.handleZoom(ZOOM_STEP);
const fitSelected = () => currentView()?.handleFitSelected();
const fitAll = () => currentView()?.handleCanvasReset();

/**
 * Looked up by the action of each view tool. Action.clear has no entry, which is why the toolbar
 * skips it when it draws VIEW_TOOLS; another tool added to that table needs an entry here.
 */
const VIEW_RUNS = {
  [Action.shrink]: zoomOut,
  [Action.enlarge]: zoomIn,
  [Action.fitSelect]: fitSelected,
  [Action.fitScreen]: fitAll,
};

export function LcdScreenTopToolbar({ isPanning, onPanning }: ToolbarProps) {
  const formatMessage = useFormatMessage();
  // The selector builds a new object at each call, so useShallow compares the fields instead.
  // Without it the result would look changed at every read. A field that getDisabledToolbarButtons
  // needs must be picked here, or the buttons would not follow its changes.
  const state = useScreenStore(
    useShallow(({ currentScreen, selectInterfaces, currentSpliceMode, selectedId, screenLock, setScreenLock }) => ({
      currentScreen,
      selectInterfaces,
      currentSpliceMode,
      selectedId,
      screenLock,
      setScreenLock,
    })),
  );
  useEditFacts();
  useShortcuts({ 'Ctrl+-': zoomOut, 'Ctrl+=': zoomIn, 'Ctrl++': zoomIn, 'Ctrl+D': fitSelected, 'Ctrl+F': fitAll });

  const { selectedId: guid, screenLock } = state;
  // Taken by position: the first tool gives the icon for a locked screen, the second for an
  // unlocked one.
  const [locked, unlocked] = LOCK_TOOLS;
  const disabled = getDisabledToolbarButtons(state);
  // Panning and the view tools need no more than a current screen. Fitting the selection is the
  // exception and takes its own entry from the disabled table.
  const noScreen = state.currentScreen ? undefined : formatMessage({ id: 'output-editor-no-screen' });
  // Makes the props that the tools share, except the lock, which has no obstacle. A label "Pan"
  // with the obstacle "No screen" gives a disabled button with both texts in its title, on two
  // lines. Only undefined enables a tool: an empty text would disable it without giving a reason.
  function tool(label: string, obstacle?: string) {
    const title = obstacle ? `${label}\n${obstacle}` : label;
    return { label, disabled: obstacle !== undefined, title, onMouseDown: keepOnCanvas };
  }

  return (
    <div className="lcd-screen-top-toolbars">
      <Toolbar label={formatMessage({ id: 'output-editor-toolbar' })}>
        <QuickGridButton
          screen={state.currentScreen}
          {...tool(formatMessage({ id: 'output-editor-grid' }), disabled.layout)}
        />
        <hr />
        {ALIGNMENTS.map(([action, icon, axis, side]) => (
          <IconButton
            key={action}
            icon={icon}
            {...tool(formatMessage({ id: `top-toolbar-${action}` }), disabled.screenAlign)}
            onClick={() => void changeOutputs(guid, (outputs) => alignOutputs(outputs, readSelectedKeys(), axis, side))}
          />
        ))}
        <hr />
        {ARRANGEMENTS.map(([action, icon, axis]) => (
          <IconButton
            key={action}
            icon={icon}
            {...tool(formatMessage({ id: `top-toolbar-${action}` }), disabled.screenArrangement)}
            onClick={() => void changeOutputs(guid, (outputs) => arrangeOutputs(outputs, readSelectedKeys(), axis))}
          />
        ))}
        <hr />
        <IconButton
          icon={TOOL_ICONS[screenLock ? locked : unlocked]}
          label={formatMessage({ id: 'top-toolbar-lock' })}
          title={formatMessage({ id: screenLock ? 'top-toolbar-locked' : 'top-toolbar-unlocked' })}
          aria-pressed={screenLock}
          onMouseDown={keepOnCanvas}
          onClick={() => state.setScreenLock(!screenLock)}
        />
        <span className="spring" />
        <IconButton
          icon={Hand}
          {...tool(formatMessage({ id: 'output-editor-pan' }), noScreen)}
          aria-pressed={isPanning}
          onClick={() => onPanning(!isPanning)}
        />
        {VIEW_TOOLS.map(
          (action) =>
            action !== Action.clear && (
              <IconButton
                key={action}
                icon={TOOL_ICONS[action]}
                {...tool(
                  formatMessage({ id: getToolbarTooltipId(action) }),
                  action === Action.fitSelect ? disabled[action] : noScreen,
                )}
                onClick={VIEW_RUNS[action]}
              />
            ),
        )}
      </Toolbar>
    </div>
  );
}
