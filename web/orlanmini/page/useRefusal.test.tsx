// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { StrictMode } from 'react';
import { expect, test } from 'vitest';
import { toastStore } from '../../kit/toast/toast';
import { useRefusal } from './useRefusal';

test('a refusal is shown in its view, and in a message to whoever has left that', () => {
  // Strict mode runs the hook's effect, its cleanup and the effect again. The flag must be true
  // after that, or the first refusal would also raise a message.
  const { result, unmount } = renderHook(() => useRefusal('Left desk'), { wrapper: StrictMode });
  act(() => result.current[1]('It is busy.'));
  expect([result.current[0], toastStore.getState().newest]).toEqual(['It is busy.', undefined]);

  unmount();
  // Clearing the reason after leaving must stay silent, so `tell` tests the reason as well as the
  // flag.
  result.current[1](undefined);
  expect(toastStore.getState().newest).toBeUndefined();
  result.current[1]('It is busy.');
  expect(toastStore.getState().newest).toEqual({ kind: 'error', text: 'Left desk: It is busy.' });
});
