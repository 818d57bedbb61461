// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { DragThumbManager } from './DragThumbManager';

/** Opens a page with two targets, the second of which holds a picture, and an element without an index. */
function openPage() {
  document.body.innerHTML = '<p></p><div data-idx="4"></div><div data-idx="7"><b></b></div>';
  // Matches come in document order, so the picture is last. The second target itself is not
  // selected, as it is only to be found through its picture.
  const [ground, first, picture] = [...document.querySelectorAll('p, [data-idx="4"], b')];
  // Stands in for layout: the x of a touch alone picks the element, and an x without an entry,
  // such as 9, hits nothing.
  const under: Record<number, Element | undefined> = { 1: ground, 2: first, 3: picture };
  document.elementFromPoint = (x) => under[x] ?? null;
  const [allowed, unallowed] = [new Image(), new Image()];
  const manager = new DragThumbManager<string>({
    allowedDragThumb: allowed,
    unallowedDragThumb: unallowed,
    layoutNodes: [...document.querySelectorAll('div')],
    targetIndex: -1,
  });
  const readTile = () => {
    // A tile counts as shown only if it is in the page and displayed, since a drag mounts both
    // tiles hidden.
    const shown = [allowed, unallowed].filter(({ style, isConnected }) => isConnected && style.display === 'block');
    return shown.map((tile) => `${tile === allowed ? 'green' : 'red'} ${tile.style.left}`).join();
  };
  return { manager, readTile };
}

test('the tile follows the finger and says at once whether it is over a target', () => {
  const { manager, readTile } = openPage();
  const targets: number[] = [];
  manager.__watch('targetIndex', (index) => targets.push(index));
  manager.dragStart('a source', 2);
  expect(manager.get('dragSource')).toEqual({ source: 'a source', targetIndex: 2 });
  const seen = [1, 2, 3, 3, 9].map((x) => {
    manager.touchMove({ x, y: 5 });
    return readTile();
  });
  expect(seen).toEqual(['red 1px', 'green 2px', 'green 3px', 'green 3px', 'red 9px']);
  // The second touch at 3 writes nothing, because a found target is written only when it changes.
  // The start adds no -1 either, as the index already was -1.
  expect(targets).toEqual([-1, 0, 1, -1]);
  manager.dragEnd();
  expect(readTile()).toBe('');
});

test('a drag begins without the tile and the target of the one before', () => {
  const { manager, readTile } = openPage();
  manager.dragStart('one');
  manager.touchMove({ x: 2, y: 5 });
  manager.dragEnd();
  manager.dragStart('two');
  expect([readTile(), manager.get('targetIndex')]).toEqual(['', -1]);
  // The same point as in the first drag, on purpose: unless mounting reset the last position, the
  // tile would count as unmoved and stay hidden.
  manager.touchMove({ x: 2, y: 5 });
  expect(readTile()).toBe('green 2px');
});

test('watchers hear of each write to their key until they leave', () => {
  const { manager } = openPage();
  const [first, second] = [vi.fn(), vi.fn()];
  for (const watcher of [first, first, second]) manager.__watch('targetIndex', watcher);
  manager.set('targetIndex', 1, false);
  expect(first.mock.calls).toEqual([
    [1, false],
    [1, false],
  ]);
  // One call removes both registrations of the watcher, so its count stays at 2. The other watcher
  // hears 1 and 0 before the key is cleared.
  manager.unwatch('targetIndex', first);
  manager.set('targetIndex', 0);
  manager.__clearWatch('targetIndex');
  manager.set('targetIndex', 1);
  expect([first.mock.calls.length, second.mock.calls.length]).toEqual([2, 2]);
});
