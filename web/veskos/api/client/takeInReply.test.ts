/*
 * Checks what callers may count on once a reply has been fitted to its shape in the endpoint
 * table. The real table is used, so a changed shape there can fail these cases. Gaps are filled or
 * values converted first, and the last table holds data that must be refused.
 */
import { expect, test, vi } from 'vitest';
import { ENDPOINTS, type EndpointName } from '../contract/index';
import { isSuccess } from './serviceReply';
import { takeInReply } from './takeInReply';

const takeIn = (name: EndpointName, data: unknown, code = 0) =>
  takeInReply(ENDPOINTS[name], { code, message: '', data }, vi.fn());

const ASSESS = 'PUT system/auxiliary/assess/layers-window';
const LEVERS = 'GET vexhub/video-station/midi/tbar-position';
const SAVE_KVM = 'PUT vexhub/media/kvm-preset';

test.each<[string, EndpointName, unknown, unknown]>([
  ['a verdict that leaves its 0 out', ASSESS, [{ layerId: 3 }], [{ layerId: 3, state: 0, interfaces: [] }]],
  [
    'verdicts in groups',
    ASSESS,
    [{ layerResourceItem: [{}] }],
    [{ layerResourceItem: [{ state: 0 }], interfaces: [] }],
  ],
  ['a verdict beside an empty group', ASSESS, [{ layerResourceItem: null, state: 1 }], [{ state: 1 }]],
  ['nothing, where a list of failures may come', 'PUT screen/thumb-timing', {}, []],
  ['pictures that were kept, as texts', 'DELETE picture', ['5'], [5]],
  ['nothing, where the stored record may come', SAVE_KVM, {}, undefined],
  ['a size without a limit', 'POST interface/thumbtiming-check', [{ interfaceId: 1 }], [{ tagValueMax: Infinity }]],
])('a page can rely on %s', (_, name, sent, read) => {
  // The match is partial: the last row compares `tagValueMax` alone, though `interfaceId` was sent
  // too. For a list, `{}` counts as nothing and becomes `[]`.
  const { code, data } = takeIn(name, sent);
  expect({ code, data }).toMatchObject({ code: 0, data: read });
});

test('the T-bar is known by its number also when that is left out, whatever code says that it was read', () => {
  // 200 is among `CALIBRATION_OK_CODES`, so the shape is applied although the code is not 0.
  expect(takeIn(LEVERS, [{ percent: 40 }], 200).data).toMatchObject([{ index: 0, percent: 40 }]);
});

test.each<[EndpointName, unknown]>([
  ['GET vexhub/video-station/key/active-custom', { configID: 1, areaList: null }],
  ['GET cabinet/config', { cabinetID: 1, config: { width: 64, height: 64 } }],
  ['GET node/clock', { time: { zone: 'UTC' } }],
  ['GET vexhub/screen/tbar', {}],
])('what %s does not say is not made up', (name, sent) => {
  // Data that cannot meet its shape comes back with the code `badParameter`, which `isSuccess`
  // rejects.
  expect(isSuccess(takeIn(name, sent))).toBe(false);
});
