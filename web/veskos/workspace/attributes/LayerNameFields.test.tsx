import '../../../../tests/support/drawnInProcess';
import { act, cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { select, shown, startLiveLayers } from '../../../../tests/support/liveLayers';
import { getLayerAttrSupport } from '../../layers/attributes/layerFeatureSupport';
import { LayerNameFields } from './LayerNameFields';
import type { LayerOffer } from './layerAttrTabs';

afterEach(cleanup);

test('a layer that was selected without the service can be named once that is back', async () => {
  const { wsWorker } = await startLiveLayers();
  act(() => wsWorker.emit('CONNECTION_CHANGE', false));
  select('Keynote');
  const offer = getLayerAttrSupport([shown('Keynote')]) as LayerOffer;
  const fields = [...render(<LayerNameFields offer={offer} />).container.querySelectorAll('input')];
  const listBarred = () => fields.map(({ disabled }) => disabled);
  expect(listBarred()).toEqual([true, true]);
  await act(async () => wsWorker.emit('CONNECTION_CHANGE', true));
  await expect.poll(listBarred).toEqual([false, false]);
});
