/*
 * Draws columns of colours as one flat run of buttons and keeps a single one of them in the Tab
 * order. Focusing a button makes it the tab stop, and arrow keys move the focus by index, so the
 * buttons must stay in the order of `colors`.
 */
import { type CSSProperties, type KeyboardEvent, useState } from 'react';
import { joinClasses } from '../joinClasses';

interface SwatchesProps {
  label: string;
  className: string;
  /**
   * Columns from left to right, each from top to bottom. A colour may occur only once, since it
   * serves as React key and as tab stop.
   */
  columns: readonly (readonly string[])[];
  /** How many columns there is room for. */
  places?: number;
  /**
   * Must be in upper case, because the swatches are converted to that before they are compared.
   */
  currentHex: string;
  onPick: (hex: string) => void;
}

/** A grid of colours, which is one stop of the Tab key. Arrow keys move through it; Enter and Space pick. */
export function Swatches({ label, className, columns, places = 10, currentHex, onPick }: SwatchesProps) {
  const colors = columns.flat();
  // The first column sets the height for all. An empty grid counts as one row.
  const rowCount = columns[0]?.length || 1;
  const current = colors.find((hex) => hex.toUpperCase() === currentHex);
  const [focused, setFocused] = useState<string>();
  // The focused colour may have left the list since, and then the current or the first one takes
  // over, so that Tab can still enter the grid.
  const tabStop = colors.find((hex) => hex === focused) ?? current ?? colors[0];

  function moveFocus(event: KeyboardEvent<HTMLElement>, index: number) {
    const offset = { ArrowUp: -1, ArrowDown: 1, ArrowLeft: -rowCount, ArrowRight: rowCount }[event.key];
    if (offset === undefined) return;
    event.preventDefault();
    event.stopPropagation();
    // With 5 rows, ArrowRight goes from index 7 to 12. ArrowLeft from index 2 gives -3, where
    // there is no button, and the focus stays.
    event.currentTarget.parentElement?.querySelectorAll('button')[index + offset]?.focus();
  }

  return (
    <fieldset
      className={joinClasses('fenn-swatches', className)}
      aria-label={label}
      style={{ '--rows': rowCount, '--places': places } as CSSProperties}
    >
      {colors.map((hex, index) => (
        <button
          key={hex}
          type="button"
          className="fenn-color-chip"
          style={{ '--color': hex } as CSSProperties}
          title={hex}
          aria-label={hex}
          aria-pressed={hex === current}
          tabIndex={hex === tabStop ? 0 : -1}
          onFocus={() => setFocused(hex)}
          onKeyDown={(event) => moveFocus(event, index)}
          onClick={() => onPick(hex)}
        />
      ))}
    </fieldset>
  );
}
