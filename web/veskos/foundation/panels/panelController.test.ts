// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { ThreeDController } from './controllers';
import { useController } from './useController';

test('a controller forwards to what its panel installed last, and gives null for the rest', () => {
  const controller = new ThreeDController();
  // The operations work without their controller because each is an arrow function that looks up
  // the installed one at call time.
  const { getThreeD, setThreeD } = controller;
  expect(getThreeD()).toBeNull();

  controller.__setProxy({ getThreeD: () => ({ enable: 1 }) });
  expect([getThreeD(), new ThreeDController().getThreeD()]).toEqual([{ enable: 1 }, null]);

  const installed = vi.fn();
  // This replaces the whole earlier proxy, so getThreeD gives null again.
  controller.__setProxy({ setThreeD: installed });
  setThreeD({ enable: 0 });
  expect([getThreeD(), installed.mock.calls]).toEqual([null, [[{ enable: 0 }]]]);
});

// Without a given controller the view makes its own. In both cases the controller passed on the
// second drawing is ignored, since the state is initialized only once.
test.for([new ThreeDController(), undefined])('a view keeps its first controller: case %#', (given) => {
  const view = renderHook((controller) => useController(ThreeDController, controller), { initialProps: given });
  const first = view.result.current;
  view.rerender(new ThreeDController());
  expect(first).toBeInstanceOf(ThreeDController);
  expect(view.result.current).toBe(given ?? first);
});
