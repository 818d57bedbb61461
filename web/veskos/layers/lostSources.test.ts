import { expect, test } from 'vitest';
import { A, startLiveLayers } from '../../../tests/support/liveLayers';
import { LayerSourceType } from '../foundation/enums/source';
import { readDeviceInterfaceList } from '../foundation/stores/readDeviceSections';
import { isLayerLost, lostSourcesOnAirAtom } from './lostSources';

test('a source without a signal is lost with all its crops, and told while it is on air', async () => {
  const { service } = await startLiveLayers();
  const input = readDeviceInterfaceList(A).find(({ general }) => general.name === 'Camera 1');
  if (!input) throw new Error('The device has no such input.');
  const { interfaceId, crops } = input;
  const sources = [
    { sourceType: LayerSourceType.input, sourceId: interfaceId },
    { sourceType: LayerSourceType.crop, sourceId: crops[0]?.cropId ?? 0 },
    // A picture of the gallery may have the same id.
    { sourceType: LayerSourceType.BKG, sourceId: interfaceId },
  ];
  const readLost = () =>
    sources.map((reference) => {
      const general = { ...reference, sourceName: '' };
      return isLayerLost({ sn: A, source: { general, primary: reference } });
    });
  expect(readLost()).toEqual([false, false, false]);

  service.cause(A, 'signal', { interfaceId, signal: 'none' });
  await expect.poll(lostSourcesOnAirAtom.get).toEqual({ [A]: ['Camera 1'] });
  expect(readLost()).toEqual([true, true, false]);
  service.cause(A, 'signal', { interfaceId, signal: 'good' });
  await expect.poll(lostSourcesOnAirAtom.get).toEqual({});
});
