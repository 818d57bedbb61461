import type { KeyboardEvent, ReactNode } from 'react';
import { toast } from '../../../kit/toast/toast';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { LibrarySource } from '../../inputs/sources/librarySource';
import { pressBarredTile } from './pressSource';
import { putWithoutPointer } from './putWithoutPointer';

/** The choice while several sources are being chosen. A click then chooses this one, and it cannot be dragged. */
export interface SourceChoice {
  isChosen: boolean;
  onToggle(): void;
}

interface SourceGripProps {
  source: LibrarySource;
  /** Why the source cannot be used now. */
  obstacle: string | undefined;
  choice: SourceChoice | undefined;
  /** The lines that say what the source is. How to use it stands below them. */
  tip: readonly string[];
  /** The text that is read out, where that is not the content. */
  label?: string;
  /** Follows the pointer that has gone down on the source. */
  press(event: PointerEvent, source: LibrarySource): void;
  onClick: (() => void) | undefined;
  children: ReactNode;
}

/**
 * The part of a source's card that is dragged to where the source is wanted. Enter puts it there without a pointer, also
 * after a click on the card. After a drag, the card has lost the focus, so that Enter makes no second layer.
 */
export function SourceGrip({ source, obstacle, choice, tip, label, press, onClick, children }: SourceGripProps) {
  const formatMessage = useFormatMessage();

  function putOnPreview(event: KeyboardEvent): void {
    if (event.key !== 'Enter' || choice) return;
    event.preventDefault();
    if (obstacle) toast.warning(obstacle);
    else if (!event.repeat) putWithoutPointer(source);
  }

  return (
    <button
      type="button"
      className="grip"
      aria-label={label}
      aria-disabled={Boolean(obstacle)}
      aria-pressed={choice?.isChosen}
      title={[...tip, obstacle ?? formatMessage({ id: 'source-library-how' })].join('\n')}
      // The second click of a double click would take the choice back.
      onClick={({ detail }) => !(choice && detail > 1) && onClick?.()}
      onPointerDown={({ nativeEvent }) => {
        if (choice) return;
        if (obstacle) pressBarredTile(nativeEvent, obstacle);
        else press(nativeEvent, source);
      }}
      onContextMenu={(event) => event.preventDefault()}
      onKeyDown={putOnPreview}
    >
      {children}
    </button>
  );
}
