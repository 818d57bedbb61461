import { expect, test } from 'vitest';
import { HdrMetadataField } from '../../foundation/enums/timing';
import { listHdrMetadata, toEdidAdvanceTiming } from './receivedTiming';

const axis = { addTime: 0, frontPorch: 0, sync: 0, syncPolarity: 0, totalTime: 0 };

test('an input that receives nothing shows the defaults, whatever was shown before', () => {
  const actualTiming = { refresh: 0, interlaced: 0, standardType: 0, horizontal: axis, vertical: axis };
  expect(toEdidAdvanceTiming({ actualTiming })).toMatchObject({ HActive: 1921, VTotal: 1119, RefreshRate: 59.94 });
  const labels = ['minWidth', 'maxWidth', 'maxLight', 'minLight', 'pointCoordinates'];
  expect(listHdrMetadata({ metadata: [] })).toEqual(labels.map((label) => [`device-attribute-${label}`, '--']));
});

test.for([
  [15, 16, '15,16'],
  [15, 0, '--'],
])('the white point %i, %i is shown as %s, and the transfer function not at all', ([x, y, text]) => {
  const metadata = [
    { type: HdrMetadataField.electroOpticalTransferFunction, para: 2 },
    { type: HdrMetadataField.whitePointX, para: Number(x) },
    { type: HdrMetadataField.maximumContentLightLevel, para: 1000 },
    { type: HdrMetadataField.whitePointY, para: Number(y) },
  ];
  expect(listHdrMetadata({ metadata })).toEqual([
    ['device-attribute-maxLight', '1000'],
    ['device-attribute-pointCoordinates', text],
  ]);
});
