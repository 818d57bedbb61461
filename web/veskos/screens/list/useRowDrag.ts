import { type PointerEvent, useEffect, useRef, useState } from 'react';
import { trackPointerDrag } from '../../../kit/gestures/trackPointerDrag';
import { moveScreenAcrossGroup, moveScreenInList } from './screenOrder';

/** Drags a row to another place in its list. A drop beside the list moves nothing. */
export function useRowDrag(listed: readonly string[]) {
  const listRef = useRef<HTMLUListElement>(null);
  const cancel = useRef<() => void>(undefined);
  // A screen may come or go during the drag, and the place is counted among the rows at the drop.
  const latestListed = useRef(listed);
  latestListed.current = listed;
  const [drag, setDrag] = useState<{ id: string; atIndex?: number }>();
  useEffect(() => () => cancel.current?.(), []);

  function findPlace(id: string, { clientX, clientY }: Pick<PointerEvent, 'clientX' | 'clientY'>): number | undefined {
    const list = listRef.current;
    if (!list) return undefined;
    const { left, right } = list.getBoundingClientRect();
    if (clientX < left || clientX > right) return undefined;
    return [...list.querySelectorAll<HTMLElement>(':scope > li')].filter((row) => {
      const { top, height } = row.getBoundingClientRect();
      return row.dataset.screen !== id && top + height / 2 < clientY;
    }).length;
  }

  function startDrag(press: PointerEvent, id: string): void {
    if (press.button !== 0) return;
    cancel.current = trackPointerDrag(press, {
      onMove(event) {
        const atIndex = findPlace(id, event);
        setDrag({ id, atIndex });
        if (atIndex !== undefined) listRef.current?.children[atIndex]?.scrollIntoView({ block: 'nearest' });
      },
      onDrop(event) {
        const atIndex = findPlace(id, event);
        setDrag(undefined);
        const under = document.elementFromPoint(event.clientX, event.clientY)?.closest<HTMLElement>('.listed-screen');
        if (moveScreenAcrossGroup(id, under?.dataset.screen ?? '')) return;
        if (atIndex !== undefined) moveScreenInList({ id, atIndex, listed: latestListed.current });
      },
      onCancel: () => setDrag(undefined),
    });
  }

  return { listRef, drag, startDrag };
}
