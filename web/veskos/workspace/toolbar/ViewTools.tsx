import { Focus, RotateCcw, Scan, ZoomIn, ZoomOut } from 'lucide-react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useShortcuts } from '../../foundation/ui/useShortcuts';
import { canvasScaleAtom } from '../canvas/canvasHost';
import { type Tool, ToolButton, ToolMenu } from './ToolMenu';
import { toolbarActionHandlers as handlers } from './toolbarActionHandlers';

const FIT: Tool = { labelId: 'top-toolbar-fit-screen', icon: Scan, run: handlers.onFitScreen };
const FIT_SELECTED: Tool = { labelId: 'top-toolbar-fit-select', icon: Focus, run: handlers.onFitSelected };
const RESET: Tool = { labelId: 'layer-tool-reset-view', icon: RotateCcw, run: handlers.onResetView };

export function ViewTools({ offersReset }: { offersReset: boolean }) {
  const formatMessage = useFormatMessage();
  const figure = `${Math.round(useAtomValue(canvasScaleAtom) * 100)} %`;
  useShortcuts({
    // On many keyboards the plus sign needs Shift, and its key alone gives the equals sign.
    'Ctrl++': handlers.onEnlarge,
    'Ctrl+Shift++': handlers.onEnlarge,
    'Ctrl+=': handlers.onEnlarge,
    'Ctrl+-': handlers.onShrink,
    'Ctrl+F': handlers.onFitScreen,
    'Ctrl+D': handlers.onFitSelected,
  });
  const label = formatMessage({ id: 'layer-tool-zoom' });
  return (
    <>
      <ToolButton labelId="top-toolbar-shrink" icon={ZoomOut} run={handlers.onShrink} />
      <ToolMenu tools={offersReset ? [FIT, FIT_SELECTED, RESET] : [FIT, FIT_SELECTED]}>
        <KitButton
          type="text"
          className="zoom-figure"
          aria-label={`${label} ${figure}`}
          aria-haspopup="menu"
          title={label}
        >
          {figure}
        </KitButton>
      </ToolMenu>
      <ToolButton labelId="top-toolbar-enlarge" icon={ZoomIn} run={handlers.onEnlarge} />
      <ToolButton {...FIT} />
    </>
  );
}
