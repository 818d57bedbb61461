// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import type { PointerEvent as ReactPointerEvent } from 'react';
import { afterEach, expect, test } from 'vitest';
import { pageStorage } from '../../foundation/storage/pageStorage';
import type { ScreenListItem } from '../../foundation/types/screenRecord';
import { useScreenStore } from '../stores/screenStore';
import { readOrderedScreens } from './screenOrder';
import { useRowDrag } from './useRowDrag';

/**
 * Each render of `Rows` puts its handler here, so that the test can start a drag without an event
 * on a row.
 */
let startDrag: ReturnType<typeof useRowDrag>['startDrag'] | undefined;

function Rows({ ids }: { ids: string }) {
  const drag = useRowDrag([...ids]);
  startDrag = drag.startDrag;
  return (
    <ul ref={drag.listRef}>
      {[...ids].map((id) => (
        <li key={id} data-screen={id} />
      ))}
    </ul>
  );
}

const list = (ids: string) =>
  useScreenStore.setState({ screenList: [...ids].map((id) => ({ id, isSuperScreen: false }) as ScreenListItem) });
/**
 * Both window events carry the same pointer id as the start, so they belong to one drag.
 */
const at = (type: string, clientY: number) => new PointerEvent(type, { clientX: 0, clientY, pointerId: 1 });

// A drop stores the order, so page storage is cleared along with the store.
afterEach(() => {
  cleanup();
  pageStorage.removeItem('screen_order');
  useScreenStore.setState(useScreenStore.getInitialState());
});

test('a row lands where it is dropped, also behind a screen that has come during the drag', () => {
  list('ab');
  const { rerender } = render(<Rows ids="ab" />);
  // The drag starts while only a and b are rendered. The rerender below brings c before the
  // pointer moves.
  startDrag?.(at('pointerdown', 0) as unknown as ReactPointerEvent, 'a');
  list('abc');
  rerender(<Rows ids="abc" />);
  // No row has a height in this document, so all of them lie above the drop.
  for (const type of ['pointermove', 'pointerup']) window.dispatchEvent(at(type, 20));
  // The drop lies below the three rows, so a goes behind c. Landing behind b, the last row at the
  // start, would give b, a, c.
  expect(readOrderedScreens().map(({ id }) => id)).toEqual(['b', 'c', 'a']);
});
