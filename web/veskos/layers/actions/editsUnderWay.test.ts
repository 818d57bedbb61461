import { expect, test, vi } from 'vitest';
import { layerEditsSettled, noteLayerGesture } from './editsUnderWay';

test('a take ends the gestures on layers of its own devices, and leaves the others in the hand', async () => {
  const begin = (...snList: string[]) => {
    let finish = (_isDone: boolean) => {};
    const settled = new Promise<boolean>((resolve) => {
      finish = resolve;
    });
    const end = vi.fn(() => {
      finish(true);
      return settled;
    });
    noteLayerGesture({ end, settled }, snList);
    return end;
  };
  const [own, shared, other] = [begin('A'), begin('A', 'B'), begin('B')];
  expect(await layerEditsSettled(['A'])).toBe(true);
  expect([own, shared, other].map(({ mock }) => mock.calls.length)).toEqual([1, 1, 0]);
  expect(await layerEditsSettled()).toBe(true);
  expect(other).toHaveBeenCalledOnce();
});
