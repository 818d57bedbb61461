import { type KeyboardEvent, type PointerEvent, useCallback, useEffect, useRef, useState } from 'react';
import { hostListDrags, trackListDrag } from '../../../../kit/gestures/trackListDrag';
import type { DragHandlers } from '../../../../kit/gestures/trackPointerDrag';

const ARROWS = ['ArrowLeft', 'ArrowRight', 'ArrowUp', 'ArrowDown'];

/**
 * Moves the tiles of a list by a pointer, or by the space bar and the arrow keys. While one is held, the others make
 * room for it. The list keeps its elements in order, and only shows them in another one, so that the focus stays.
 */
export function useTileOrder(ids: readonly number[], move: (id: number, targetId: number) => void) {
  const listRef = useRef<HTMLUListElement | null>(null);
  const cancel = useRef<() => void>(undefined);
  const [held, setHeld] = useState<{ id: number; at: number }>();
  const order = held ? ids.filter((id) => id !== held.id).toSpliced(held.at, 0, held.id) : ids;
  // A pointer is followed over many drawings, and a tile may come or go meanwhile.
  const latest = useRef({ ids, order, held });
  latest.current = { ids, order, held };
  useEffect(() => () => cancel.current?.(), []);

  function drop(): void {
    const { ids: listed, held: dropped } = latest.current;
    setHeld(undefined);
    const target = dropped && listed.includes(dropped.id) ? listed[dropped.at] : undefined;
    if (dropped && target !== undefined && target !== dropped.id) move(dropped.id, target);
  }

  const hostTiles = useCallback((list: HTMLUListElement) => {
    listRef.current = list;
    return hostListDrags(list);
  }, []);

  /** Follows a press on a tile. The browser tells of a click after a drag too, on the tile that has followed it. */
  function startDrag(press: PointerEvent, id: number, onClick: () => void): void {
    const handlers: DragHandlers = {
      onStart: () => setHeld({ id, at: latest.current.ids.indexOf(id) }),
      onMove({ clientX, clientY }) {
        const tiles = [...(listRef.current?.children ?? [])];
        const under = tiles.findIndex((tile) => {
          const { left, right, top, bottom } = tile.getBoundingClientRect();
          return left <= clientX && clientX < right && top <= clientY && clientY < bottom;
        });
        const at = latest.current.order.indexOf(latest.current.ids[under] ?? id);
        if (at >= 0) setHeld({ id, at });
      },
      onDrop: drop,
      onCancel: () => setHeld(undefined),
      onClick,
    };
    cancel.current = trackListDrag(press.nativeEvent, handlers, { scrolls: 'both' });
  }

  function pressKey(event: KeyboardEvent, id: number): void {
    if (event.target !== event.currentTarget) return;
    if (event.key === ' ') {
      event.preventDefault();
      if (held) drop();
      else setHeld({ id, at: ids.indexOf(id) });
    } else if (held && event.key === 'Escape') setHeld(undefined);
    else if (held && ARROWS.includes(event.key)) {
      // The arrow keys must not lead to the neighbours meanwhile.
      event.preventDefault();
      const tops = [...(listRef.current?.children ?? [])].map((tile) => tile.getBoundingClientRect().top);
      const columns = tops.filter((top) => top === Math.min(...tops)).length;
      const step = [-1, 1, -columns, columns][ARROWS.indexOf(event.key)] ?? 0;
      if (held.at + step in ids) setHeld({ id, at: held.at + step });
    }
  }

  return { hostTiles, order, held, startDrag, pressKey, letGo: () => setHeld(undefined) };
}
