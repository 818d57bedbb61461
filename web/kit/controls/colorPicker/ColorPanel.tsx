/*
 * Lays out the pop-over from top to bottom: a no-fill button, the palette, the recent colours and
 * a folded section with the full picker. It holds no colour of its own. Swatches and the no-fill
 * button act on `picked`, which the owner shares with the full picker, so that all of them work on
 * one colour.
 */
import { type ReactNode, type Ref, useContext } from 'react';
import { KitComponentConfigContext } from '../../config/componentConfig';
import { useKitMessage } from '../../config/useKitMessage';
import { KitButton, KitCollapse } from '../buttonAndCollapse';
import { joinClasses } from '../joinClasses';
import { readColor, toHex } from './colorValue';
import { COLOR_PALETTE } from './palette';
import { Swatches } from './Swatches';
import type { usePickedColor } from './usePickedColor';

interface ColorPanelProps {
  picked: ReturnType<typeof usePickedColor>;
  isLarge: boolean;
  fullPicker: ReactNode;
  /**
   * Called on Escape. The owner closes the pop-over here and puts the focus back, as the panel
   * can't close itself.
   */
  onEscape: () => void;
  ref: Ref<HTMLDivElement>;
}

/** The content of the colour picker's pop-over. */
export function ColorPanel({ picked, isLarge, fullPicker, onEscape, ref }: ColorPanelProps) {
  const message = useKitMessage();
  // A region can rule out transparency, and the no-fill button is then left out.
  const { transparentHidden } = useContext(KitComponentConfigContext);

  function pick(hex: string) {
    const color = readColor(hex);
    // A text that can't be read as a colour leaves the current one untouched.
    if (!color) return;
    // A click on a swatch is a whole gesture, so it reports both the change and its completion, in
    // the order in which the full picker reports a drag and its end.
    picked.change(color);
    picked.complete(color);
  }

  // Both grids share these, so a colour that occurs in the palette and among the recent ones is
  // marked as current in both.
  const swatches = { currentHex: toHex(picked.color), onPick: pick };
  return (
    <div
      ref={ref}
      role="dialog"
      aria-label={message('control.color')}
      tabIndex={-1}
      className={joinClasses('color-content-body', isLarge && 'color-content-body-large')}
      // React would hand clicks to the row of the picker, although the pop-over lies elsewhere in the document.
      onClick={(event) => event.stopPropagation()}
      onKeyDown={(event) => {
        if (event.key !== 'Escape') return;
        // Keeps the key from handlers further out, so that one Escape closes the pop-over and not
        // also what surrounds it.
        event.stopPropagation();
        onEscape();
      }}
    >
      {!transparentHidden && (
        <div className="color-fill">
          <KitButton
            id="transparent-button"
            block
            size={isLarge ? 'middle' : 'small'}
            icon={<span className="fenn-color-chip color-indicator-transparent" />}
            onClick={picked.clear}
          >
            {message('color.picker.noFill')}
          </KitButton>
        </div>
      )}
      <Swatches {...swatches} label={message('control.palette')} className="palette" columns={COLOR_PALETTE} />
      <div className="title">{message('color.block.use')}</div>
      <Swatches
        {...swatches}
        label={message('color.block.use')}
        className="recent"
        columns={picked.recent}
        places={picked.recentLength}
      />
      <KitCollapse ghost accordion size="small" expandIconPosition="end">
        <KitCollapse.Panel key="more" header={message('color.block.more')}>
          {fullPicker}
        </KitCollapse.Panel>
      </KitCollapse>
    </div>
  );
}
