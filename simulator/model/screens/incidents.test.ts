import { expect, test } from 'vitest';
import { startModel } from '../../../tests/support/modelBench';
import { A, B, MAIN } from '../../../tests/support/showBench';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';

test('a picture that is adjusted at one device differs from that of the others', () => {
  const { cause, device } = startModel();
  const readPicture = (sn: string) => device(sn).screenList.find(({ guid }) => guid === MAIN)?.imageQuality;
  const before = readPicture(A);
  expect(cause(B, 'screenPicture', { guid: MAIN, imageQuality: { hue: 20 } })).toMatchObject([
    { tag: DeviceReportTag.screenImageQualityTag, body: [{ guid: MAIN, imageQuality: { ...before, hue: 20 } }] },
  ]);
  expect([A, B].map(readPicture)).toEqual([before, { ...before, hue: 20 }]);
});
