import { expect, test } from 'vitest';
import { A, shown, startLiveLayers } from '../../../../../tests/support/liveLayers';
import { LayerSourceType } from '../../../foundation/enums/source';
import { readDeviceScreenList } from '../../../foundation/stores/readDeviceSections';
import { changeScreenShares } from '../../../screens/model/changeScreenShares';
import { readScreen } from '../../../screens/stores/screenStore';
import { toCanvasLayer } from './toCanvasLayer';

test('a live background follows the size of its screen, although its own record stays the same', async () => {
  await startLiveLayers();
  const record = shown('Keynote');
  const { source, layerIdObj } = record;
  const live = {
    ...record,
    source: { ...source, general: { ...source.general, sourceType: LayerSourceType.liveBKG } },
  };
  const before = toCanvasLayer(live);
  expect(before.window).toEqual(readScreen(layerIdObj.screenGuid)?.mosaic.window);
  expect(toCanvasLayer(live)).toBe(before);

  const share = readDeviceScreenList(A).find(({ guid }) => guid === layerIdObj.screenGuid);
  changeScreenShares(A, (one) => {
    if (one !== share) return one;
    const [first, ...others] = one.mosaic.outputs;
    if (!first) throw new Error('The screen has no output.');
    const moved = { ...first, pos: { ...first.pos, x: first.pos.x + 5000 } };
    return { ...one, mosaic: { ...one.mosaic, outputs: [moved, ...others] } };
  });
  const after = toCanvasLayer(live).window;
  expect(after).toEqual(readScreen(layerIdObj.screenGuid)?.mosaic.window);
  expect(after).not.toEqual(before.window);
});
