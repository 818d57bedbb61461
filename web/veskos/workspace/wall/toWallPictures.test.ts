/*
 * Checks where a layer's picture lands on the wall and which part of the source it shows. Each
 * case patches one plain on-air layer, runs it through `toWallPictures` with a stub palette, and
 * compares the single resulting picture. Because the stub's source fills only the right half of
 * its stream, every expected part is a layer part mapped into that half.
 */
import { expect, test } from 'vitest';
import { makeLayer } from '../../../../simulator/model/layers/makeLayer';
import { rect } from '../../../../tests/support/rect';
import { A, startShow } from '../../../../tests/support/showBench';
import type { Rectangle } from '../../../common/geometry/shapes';
import { mergeReported, type Patch } from '../../device/reports/mergeReported';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { LayerCopyType } from '../../foundation/enums/layer';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { LayerRecord } from '../../foundation/types/layer';
import type { CanvasInfo } from '../../foundation/types/topology';
import type { Picture } from '../canvas/paint/quads';
import { toWallPictures } from './toWallPictures';

const enable = OnOff.on;
const window = rect(1000, 0, 400, 200);
const canvasSize = { canvasWidth: 1000, canvasHeight: 1000, isCustomResolution: OnOff.off };
/**
 * The canvas starts at x 1000, so the shared window lies wholly on it, while a window from 800 to
 * 1200 loses its left 200.
 */
const canvasInfoList = [{ canvasPosition: { x: 1000, y: 0 }, canvasSize } as CanvasInfo];
/** The preview stream shows the source in its right half. */
const source = { picture: {} as Picture, part: rect(0.5, 0, 0.5, 1), isStandIn: false };

// Ratios count in 100,000ths. Masking 50,000 off the left of a 400 wide window moves its edge from
// 1000 to 1200 and leaves the right half of the source: 0.5 + 0.5 × 0.5 = 0.75, width 0.25.
// Mirroring gives a negative width, starting from the right edge.
test.each<[string, Patch<LayerRecord>, Rectangle, Rectangle]>([
  [
    'cropped',
    { crop: { enable, yRatio: 50_000, widthRatio: 50_000, heightRatio: 25_000 } },
    window,
    rect(0.5, 0.5, 0.25, 0.25),
  ],
  ['mirrored', { general: { flipType: LayerCopyType.horizontal } }, window, rect(1, 0, -0.5, 1)],
  ['masked', { mask: { enable, leftRatio: 50_000 } }, rect(1200, 0, 200, 200), rect(0.75, 0, 0.25, 1)],
  ['partly beside the wall', { window: rect(800, 0, 400, 200) }, rect(1000, 0, 200, 200), rect(0.75, 0, 0.25, 1)],
])('a layer that is %s looks so among the cabinets too', (_, change, place, part) => {
  const [screen] = startShow().device(A).screenList;
  const plain = makeLayer(screen ?? expect.unreachable(), RegionFlag.PGM, 0);
  const general = { sourceType: LayerSourceType.input, sourceId: 1, sourceName: 'Camera' };
  // The change is merged last, so a case can replace the shared window.
  const layer = mergeReported(mergeReported(plain, { window, enable, source: { general } }), change);
  const share = { guid: layer.layerIdObj.screenGuid, sn: A, canvasInfoList };
  expect(toWallPictures(share, [layer], { findSourcePicture: () => source })).toMatchObject([{ rect: place, part }]);
});
