import { expect, test } from 'vitest';
import { A, startLiveLayers } from '../../../tests/support/liveLayers';
import { LayerTypeBit, RegionFlag } from '../foundation/enums/deviceData';
import { OnOff } from '../foundation/enums/screen';
import { LayerSourceType } from '../foundation/enums/source';
import {
  readDeviceInterfaceList,
  readDeviceLayerList,
  readDeviceLiveBkgSourceList,
} from '../foundation/stores/readDeviceSections';
import { isLayerLost, lostSourcesOnAirAtom } from './lostSources';

test('a source without a signal is lost with all its crops, and told while it is on air', async () => {
  const { service, send } = await startLiveLayers();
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

  // This layer shows one of the sources of a live background.
  const [background] = readDeviceLiveBkgSourceList(A);
  const layer = readDeviceLayerList(A).find(
    ({ layerIdObj: { type, sceneType, screenGuid } }) =>
      type === LayerTypeBit.bkg && sceneType === RegionFlag.PGM && screenGuid === background?.screenGuid,
  );
  if (!background || !layer) throw new Error('The device has no live background.');
  const { layerId } = layer;
  const general = { sourceId: background.id, sourceType: LayerSourceType.liveBKG };
  send(A, 'PUT layers/source', [{ layerId, source: { general } }]);
  send(A, 'PUT layers/switch', [{ layerId, enable: OnOff.on }]);
  service.cause(A, 'signal', { interfaceId: background.sourceList[0]?.id ?? 0, signal: 'none' });
  await expect.poll(lostSourcesOnAirAtom.get).toEqual({ [A]: ['Media server B'] });
});
