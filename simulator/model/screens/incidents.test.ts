import { expect, test } from 'vitest';
import { startModel } from '../../../tests/support/modelBench';
import { A, B, MAIN } from '../../../tests/support/showBench';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { AssessCheckResult } from '../../../web/veskos/foundation/enums/source';

test('a picture that is adjusted at one device differs from that of the others', () => {
  const { cause, device } = startModel();
  const readPicture = (sn: string) => device(sn).screenList.find(({ guid }) => guid === MAIN)?.imageQuality;
  const before = readPicture(A);
  expect(cause(B, 'screenPicture', { guid: MAIN, imageQuality: { hue: 20 } })).toMatchObject([
    { tag: DeviceReportTag.screenImageQualityTag, body: [{ guid: MAIN, imageQuality: { ...before, hue: 20 } }] },
  ]);
  expect([A, B].map(readPicture)).toEqual([before, { ...before, hue: 20 }]);
});

test('the assessments of screens give the state that was chosen for a device, until it judges again', () => {
  const { cause, send } = startModel();
  const thumbTiming = { width: 1280, height: 720, frame: 60 };
  const assess = () =>
    send('POST vexhub/system/auxiliary/assess/screen-thumb-timing', { body: [{ guid: MAIN, thumbTiming }] }).data;
  expect(assess()).toEqual([]);
  cause(B, 'screenVerdict', { state: AssessCheckResult.mainOverLimit });
  expect(assess()).toMatchObject([{ state: AssessCheckResult.mainOverLimit }]);
  cause(B, 'screenVerdict', {});
  expect(assess()).toEqual([]);
});
