import { expect, test } from 'vitest';
import { A, MAIN, select, startLiveLayers } from '../../../../tests/support/liveLayers';
import { LayerAspectRatio } from '../../foundation/enums/layer';
import { setSelectedLayersAspectRatio } from '../../layers/attributes/layerAspect';
import { resetLayerAspectRatios } from './resetLayerAspectRatios';

test('a ratio that is chosen while the request for the reset is lost stays, and those of the other layers are reset', async () => {
  const { answer, held } = await startLiveLayers();
  answer.mockImplementationOnce(async () => {
    select('Keynote');
    await setSelectedLayersAspectRatio(LayerAspectRatio.OneToOne);
    return 'disconnect';
  });
  await resetLayerAspectRatios(MAIN, A);
  expect(['Keynote', 'Presenter'].map((name) => held(name)?.aspectRatio.aspectRatio)).toEqual([
    LayerAspectRatio.OneToOne,
    LayerAspectRatio.Custom,
  ]);
});
