/*
 * Offers grids for the outputs of a screen in a popover, either common ones or one with typed
 * sides. Every choice gets its props from the same helper, which disables grids that do not fit
 * the number of outputs and, on a click, closes the popover, applies the grid and resets the view.
 */
import { Popover } from 'antd';
import { Grid2x2 } from 'lucide-react';
import { type MouseEventHandler, useState } from 'react';
import { clamp } from '../../../common/clamp';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitInputNumber } from '../../../kit/controls/numberInput';
import { applyByEnter } from '../../../kit/form/applyByEnter';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { IconButton } from '../../foundation/ui/IconButton';
import { keepOnCanvas } from '../../foundation/ui/keepOnCanvas';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { getCanvasController } from '../canvas/ScreenCanvasController';
import { applyQuickGrid, fitsGrid, type GridTemplate, MAX_GRID_SIDE } from './quickGrid';

interface QuickGridButtonProps {
  screen: ScreenRecord | undefined;
  label: string;
  title: string;
  disabled: boolean;
  onMouseDown: MouseEventHandler;
}

const COMMON_GRIDS = [
  [1, 1],
  [1, 2],
  [1, 3],
  [1, 4],
  [2, 1],
  [2, 2],
  [3, 1],
  [4, 1],
] as const;

/**
 * The first entry is the key in the custom state, the second the message id of its field. The
 * state says "col" where the stored splice says "column".
 */
const SIDES = [
  ['row', 'top-toolbar-layout-row'],
  ['col', 'top-toolbar-layout-column'],
] as const;

/**
 * A disabled button hides the popover without changing isOpen, so it shows again if the button is
 * enabled before it was closed.
 */
export function QuickGridButton({ screen, ...button }: QuickGridButtonProps) {
  const [isOpen, setOpen] = useState(false);
  return (
    <Popover
      trigger="click"
      placement="bottomLeft"
      arrow={false}
      destroyOnHidden
      open={isOpen && !button.disabled}
      onOpenChange={setOpen}
      content={screen && <GridChoice key={screen.guid} screen={screen} onDone={() => setOpen(false)} />}
    >
      <IconButton icon={Grid2x2} aria-expanded={isOpen} {...button} />
    </Popover>
  );
}

/**
 * Keyed by the guid and destroyed when hidden, so the typed sides start anew from the stored
 * splice for another screen and at each opening.
 */
function GridChoice({ screen: { guid, mosaic }, onDone }: { screen: ScreenRecord; onDone(): void }) {
  const formatMessage = useFormatMessage();
  // Uses || and not ??, so that a stored 0 becomes 1 too, the least the fields allow: 0 rows and 3
  // columns start as 1×3.
  const [custom, setCustom] = useState({ row: mosaic.splice?.row || 1, col: mosaic.splice?.column || 1 });
  const count = mosaic.outputs.length;

  const offer = (template: GridTemplate) => ({
    disabled: !fitsGrid(template, count),
    title: fitsGrid(template, count) ? undefined : formatMessage({ id: 'output-editor-grid-too-small' }, { count }),
    onMouseDown: keepOnCanvas,
    // The grid is not awaited: the view is reset as soon as the change has been started, whether
    // or not it succeeds later.
    onClick() {
      onDone();
      void applyQuickGrid(guid, template);
      getCanvasController(guid)?.handleCanvasReset();
    },
  });

  // Emptying a number field passes an empty string, which is ignored, so the last number stays in
  // force. Other values are clamped from 1 to MAX_GRID_SIDE before they reach the state.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: The keys are those of the fields in it.
    <div className="quick-grid narrow-fields" onKeyDown={applyByEnter}>
      {COMMON_GRIDS.map(([row, col]) => (
        <KitButton key={`${row} ${col}`} {...offer({ row, col })}>{`${row}×${col}`}</KitButton>
      ))}
      <h3 className="group-title">{formatMessage({ id: 'top-toolbar-layout-custom' })}</h3>
      {SIDES.map(([side, id]) => (
        <KitInputNumber
          key={side}
          aria-label={formatMessage({ id })}
          prefix={formatMessage({ id })}
          style={{ width: '100%' }}
          min={1}
          max={MAX_GRID_SIDE}
          value={custom[side]}
          onChange={(value) => value !== '' && setCustom({ ...custom, [side]: clamp(value, 1, MAX_GRID_SIDE) })}
        />
      ))}
      <KitButton type="primary" className="apply" {...offer(custom)}>
        {formatMessage({ id: 'common-action-apply' })}
      </KitButton>
    </div>
  );
}
