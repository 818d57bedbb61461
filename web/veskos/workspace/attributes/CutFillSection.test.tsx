// @vitest-environment happy-dom
import { cleanup, fireEvent, render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { PageLanguageProvider } from '../../foundation/ui/PageLanguage';
import { cutCurveSetting } from '../../layers/attributes/cutFill';
import type { EditorLayer } from '../../layers/editorTypes';
import { CutFillSection } from './CutFillSection';

const hand = vi.hoisted(() => ({ move: vi.fn(), release: vi.fn(), cancel: vi.fn(), set: vi.fn() }));
const curve = { start: { x: 0, y: 0 }, end: { x: 255, y: 255 } };
const cut = { sn: 'A', layerId: 2, source: { general: {} }, cutFill: { curve }, layerIdObj: {} };
vi.mock('../../../kit/form/useHand', () => ({ useHand: () => hand }));
vi.mock('../../../kit/form/SectionRows', () => ({ SectionRows: () => null }));
vi.mock('../../../kit/form/SettingSection', () => ({
  SettingSection: ({ children }: { children: ReactNode }) => children,
}));
vi.mock('../../layers/lookups/layerPicture', async (original) => ({
  ...(await original<object>()),
  findCutLayer: () => cut,
}));

afterEach(cleanup);

test('only the main button drags the curve of a cut', () => {
  vi.spyOn(cutCurveSetting, 'findObstacle').mockReturnValue(undefined);
  render(<CutFillSection layers={[{} as EditorLayer]} />, { wrapper: PageLanguageProvider });
  const point = document.querySelector('[data-end=start]') ?? expect.unreachable();
  const drag = (button: number) => {
    fireEvent.pointerDown(point, { button, pointerId: 1, clientX: 0, clientY: 0 });
    fireEvent.pointerMove(window, { pointerId: 1, clientX: 40, clientY: 0 });
    fireEvent.pointerUp(window, { pointerId: 1, clientX: 40, clientY: 0 });
  };
  drag(2);
  expect(hand.move).not.toHaveBeenCalled();
  drag(0);
  expect(hand.move).toHaveBeenCalledOnce();
});
