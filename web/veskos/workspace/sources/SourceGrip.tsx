import type { KeyboardEvent, ReactNode } from 'react';
import { toast } from '../../../kit/toast/toast';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { LibrarySource } from '../../inputs/sources/librarySource';
import { putWithoutPointer } from './putWithoutPointer';

/** Set while sources are being chosen. A click then chooses this one, and it cannot be dragged. */
export interface SourceChoice {
  isChosen: boolean;
  onToggle(): void;
}

interface SourceGripProps {
  source: LibrarySource;
  /** Why the source cannot be used now. */
  obstacle: string | undefined;
  choice: SourceChoice | undefined;
  /** What the source is, in lines. How to use it stands below them. */
  tip: readonly string[];
  /** What is read out, where that is not the content. */
  label?: string;
  /** Follows the pointer that has gone down on the source. */
  press(event: PointerEvent, source: LibrarySource): void;
  onClick: (() => void) | undefined;
  children: ReactNode;
}

/** The part of a source's card that is dragged to where the source is wanted. Enter puts it there without a pointer. */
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
      onClick={onClick}
      onPointerDown={({ nativeEvent }) => {
        if (choice) return;
        if (obstacle) toast.warning(obstacle);
        else press(nativeEvent, source);
      }}
      // A card that took the focus from the mouse would make a second layer at the next Enter.
      onMouseDown={(event) => event.preventDefault()}
      onContextMenu={(event) => event.preventDefault()}
      onKeyDown={putOnPreview}
    >
      {children}
    </button>
  );
}
