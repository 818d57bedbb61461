/*
 * Listens for drags on the element that holds the returned `place` ref, and keeps in `isOver`
 * whether files hover there. A drop clears that state and hands the files to the newest `onDrop`.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';

/** Lets the operator drop files from the desktop on an element. */
export function useFileDrop<Place extends HTMLElement>(onDrop: (files: readonly File[]) => void) {
  const place = useRef<Place>(null);
  const [isOver, setOver] = useState(false);
  const take = useEffectEvent((files: readonly File[]) => onDrop(files));

  useEffect(() => {
    // Read once after mounting, so the element must exist by then.
    const element = place.current;
    const ending = new AbortController();
    const listen = (type: 'dragover' | 'dragleave' | 'drop', react: (event: DragEvent) => void) =>
      element?.addEventListener(
        type,
        (event) => {
          // Dragged text is ignored.
          if (event.dataTransfer?.types.includes('Files')) react(event);
        },
        { signal: ending.signal },
      );
    listen('dragover', (event) => {
      // Without this the browser refuses the drop.
      event.preventDefault();
      setOver(true);
    });
    // Moving onto a child also fires this event, so the state stays true there.
    listen('dragleave', ({ relatedTarget }) =>
      setOver(relatedTarget instanceof Node && element?.contains(relatedTarget) === true),
    );
    listen('drop', (event) => {
      event.preventDefault();
      setOver(false);
      take([...(event.dataTransfer?.files ?? [])]);
    });
    return () => ending.abort();
  }, []);

  return { place, isOver };
}
