// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { toast } from '../../../kit/toast/toast';
import { LayerSourceType } from '../../foundation/enums/source';
import { PageLanguageProvider } from '../../foundation/ui/PageLanguage';
import { SourceGrip } from './SourceGrip';

afterEach(cleanup);

const source = { sn: 'A', sourceId: 1, sourceType: LayerSourceType.input, name: 'Camera', width: 1, height: 1 };

test('a double click leaves a source chosen, as in a merged source or in the gallery', () => {
  const onToggle = vi.fn();
  const rest = { source, obstacle: undefined, tip: [], press: () => {}, onClick: onToggle };
  render(
    <SourceGrip {...rest} choice={{ isChosen: false, onToggle }}>
      Camera
    </SourceGrip>,
    { wrapper: PageLanguageProvider },
  );
  for (const detail of [1, 2]) fireEvent.click(screen.getByRole('button'), { detail });
  expect(onToggle).toHaveBeenCalledOnce();
});

test.each([
  ['a click', 'mouse', { x: 0, y: 0 }, 1],
  ['a drag', 'mouse', { x: 40, y: 40 }, 1],
  ['a finger that pulls it out', 'touch', { x: 40, y: 0 }, 1],
  ['a finger that scrolls the list', 'touch', { x: 0, y: 40 }, 0],
])('%s on a source that cannot be used is told why, unless it means the list', (_, pointerType, to, count) => {
  const warn = vi.spyOn(toast, 'warning').mockReturnValue(undefined as never);
  const rest = { source, tip: [], choice: undefined, press: () => {}, onClick: undefined };
  render(
    <SourceGrip {...rest} obstacle="busy">
      Camera
    </SourceGrip>,
    { wrapper: PageLanguageProvider },
  );
  const pointer = { pointerId: 1, isPrimary: true, button: 0, pointerType };
  fireEvent.pointerDown(screen.getByRole('button'), { ...pointer, clientX: 0, clientY: 0 });
  for (const part of [0.5, 1])
    fireEvent.pointerMove(window, { ...pointer, clientX: to.x * part, clientY: to.y * part });
  fireEvent.pointerUp(window, { ...pointer, clientX: to.x, clientY: to.y });
  expect(warn).toHaveBeenCalledTimes(count);
});
