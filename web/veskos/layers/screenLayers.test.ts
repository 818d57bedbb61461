// @vitest-environment happy-dom
import { act, cleanup, renderHook } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { EditorLayer } from './editorTypes';
import { forgetScreenLayers, setScreenLayers, usePicturedLayers } from './screenLayers';

test('a small picture shows a change at once, and of a stream of changes a few a second and always the last', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  onTestFinished(cleanup);
  onTestFinished(forgetScreenLayers);
  const shown: (number | undefined)[] = [];
  renderHook(() => shown.push(usePicturedLayers('S', true)[0]?.layerId));
  const move = (layerId: number) => act(() => setScreenLayers('S', [{ layerId } as EditorLayer]));
  for (const layerId of [1, 2, 3]) move(layerId);
  expect(shown).toEqual([undefined, 1]);
  act(() => void vi.advanceTimersByTime(1000));
  expect(shown).toEqual([undefined, 1, 3]);
});
