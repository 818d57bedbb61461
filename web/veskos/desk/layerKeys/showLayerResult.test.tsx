import '../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { keyOf, select, shown, startLiveLayers, untilSent } from '../../../../tests/support/liveLayers';
import { LayerCommandCode } from '../../foundation/enums/commands';
import { useEditorStore } from '../../layers/layerEditorStore';
import { ResultAction } from '../../worker/protocol';
import { LayerAttributePanel } from '../../workspace/attributes/LayerAttributePanel';
import { showLayerResult } from './showLayerResult';

vi.mock('../../foundation/logging/logger');

afterEach(cleanup);

test('what is being typed for a layer goes to that one when a key of the desk selects the next', async () => {
  const { held } = await startLiveLayers();
  select('Keynote');
  const { container } = render(<LayerAttributePanel />);
  const pressKeyOf = (name: string) =>
    act(() =>
      showLayerResult({
        tag: LayerCommandCode.layerSelect,
        data: { action: ResultAction.finish, extra: keyOf(shown(name)) },
      } as Parameters<typeof showLayerResult>[0]),
    );
  const field = container.querySelector<HTMLInputElement>('#layer-x') ?? expect.unreachable();
  const before = shown('Presenter').window;
  act(() => field.focus());
  fireEvent.change(field, { target: { value: '77' } });
  pressKeyOf('Keynote');
  expect(document.activeElement).toBe(field);

  pressKeyOf('Presenter');
  await untilSent();
  expect(useEditorStore.getState().selectedLayerData.map(({ general }) => general.name)).toEqual(['Presenter']);
  expect([held('Keynote')?.window.x, held('Presenter')?.window]).toEqual([77, before]);
});
