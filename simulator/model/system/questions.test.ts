/*
 * Checks the assessments and the resource queries by sending requests to a simulated show and
 * comparing the replies. Each test starts its own show, so none depends on what another has
 * changed. Limits and device conditions are brought about through cause, before the requests are
 * sent.
 */
import { expect, test } from 'vitest';
import { A, B, MAIN, startShow } from '../../../tests/support/showBench';
import { DEVICE_BLOCKING_STATES } from '../../../web/veskos/foundation/enums/device';
import { LayerTypeBit, RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { LayerSourceType, ResourceCategory } from '../../../web/veskos/foundation/enums/source';

const { PGM, PVW } = RegionFlag;
const { cropSource, inputInterface, outputInterface, layerType, sceneType, screenType } = ResourceCategory;
const source = { general: { sourceId: 1, sourceType: LayerSourceType.input } };

test('new layers are assessed against the places left in their region, also by a busy device, and nothing changes', () => {
  const { send, cause, layers, service } = startShow();
  // The region PGM holds five layers, so a limit of six leaves exactly one place.
  cause(A, 'layerLimit', { count: 6 });
  cause(A, 'condition', { status: DEVICE_BLOCKING_STATES[0] });
  const before = service.state;
  const { layerId = 0, window = { x: 0, y: 0, width: 0, height: 0 } } = layers(PGM)[0] ?? {};

  const entry = (sceneType: RegionFlag, type?: LayerTypeBit) => ({
    layerIdObj: { screenGuid: MAIN, sceneType, type },
    source,
    window,
  });
  // The first entry goes to the other region and the second is a background layer, which takes no
  // place. The third fills the last place in PGM, so only the fourth fails, and its verdict names
  // output 101.
  const body = [entry(PVW), entry(PGM, LayerTypeBit.bkg), entry(PGM), entry(PGM)];
  const passed = { state: 0, interfaces: [] };
  expect(send('PUT system/auxiliary/assess/layers-create', { sn: A, body })).toMatchObject({
    data: [passed, passed, passed, { state: 2, interfaces: [{ interfaceId: 101 }] }],
    reports: [],
  });
  // The first copy passes although the request before asked for the same place, which shows that
  // assessing reserves nothing.
  const copy = { layerId, window, flipType: 0 };
  expect(send('PUT system/auxiliary/assess/layers-copy', { sn: A, body: [copy, copy] }).data).toMatchObject([
    passed,
    { state: 2 },
  ]);
  // The state is replaced and never changed in place, so comparing identity is enough to prove
  // that nothing was stored.
  expect(service.state).toBe(before);
});

// Limit, expected state of the changed layer, and number of failing layers on the screen. A limit
// of five just holds all five layers; with four, every one of them fails, not only the fifth.
test.for([
  [5, 0, 0],
  [4, 2, 5],
] as const)('with a limit of %i, a change among five layers has the state %i', ([count, state, failing]) => {
  const { send, cause, layers } = startShow();
  cause(A, 'layerLimit', { count });
  const layerId = layers(PGM)[0]?.layerId ?? 0;
  const ofLayer = send('PUT system/auxiliary/assess/layers-aspect-ratio', {
    sn: A,
    body: [{ layerId, aspectRatio: 9 }],
  });
  expect(ofLayer.data).toMatchObject([{ layerId, state }]);
  const ofScreen = send('POST vexhub/system/auxiliary/assess/screen-edge', { body: { guid: MAIN, reqScreenEdge: [] } });
  // Passing layers are left out of this answer, so its length is the number of failures.
  expect(ofScreen.data).toHaveLength(failing);
});

test('a source is used by the layers and presets that show it, an input also through its crops', () => {
  const { send, layers } = startShow();
  // Gives the names of the users of one kind, which are layers unless another kind is asked for.
  const users = (resourceType: ResourceCategory, resoureId: number, type = layerType) =>
    send('PUT system/auxiliary/query/resource-id', { sn: A, body: [{ resourceType, resoureId }] })
      .data[0]?.useList.filter((use) => use.type === type)
      .map(({ name }) => name);
  expect([users(cropSource, 1002), users(inputInterface, 5)]).toEqual([[], ['Backdrop left']]);
  expect(users(inputInterface, 12, sceneType)).toEqual([]);
  expect(users(inputInterface, 1, sceneType)).toContain('Opening');

  const general = { sourceId: 1002, sourceType: LayerSourceType.crop };
  // Crop 1002 is cut from input 5. Once a layer shows the crop, it must turn up as a user of both
  // the crop and the input.
  send('PUT layers/source', { sn: A, body: [{ layerId: layers(PGM)[2]?.layerId ?? 0, source: { general } }] });
  expect([users(cropSource, 1002), users(inputInterface, 5)]).toEqual([['Audience'], ['Backdrop left', 'Audience']]);
});

test('the service gathers the screens of outputs by device', () => {
  const ask = (sn: string, resoureId: string) => ({
    resourceType: ResourceCategory.inputOutputInterface,
    resoureId,
    sn,
  });
  // Device A is named twice with B in between, so that the grouping is tested and not just the
  // order.
  const body = [ask(A, '101'), ask(B, '101'), ask(A, '12')];
  // Output 101 belongs to the screen Main on both devices. Interface 12 belongs to none, which
  // gives an empty list and not a missing entry.
  const main = { useList: [{ type: screenType, id: 1, name: 'Main' }] };
  expect(startShow().send('POST vexhub/system/auxiliary/query/resource-id', { body }).data).toEqual([
    { sn: A, resource: [main, { useList: [] }] },
    { sn: B, resource: [main] },
  ]);
});

// "Camera 2" is asked for twice to show that a name counts only within its category: it is an
// input, so no output bears it.
test.for([
  [inputInterface, 'Camera 2', [2]],
  [outputInterface, 'Camera 2', []],
  [outputInterface, 'Main wall', [101]],
  [cropSource, 'Server left half', [1002]],
  [screenType, 'Main', [1]],
] as const)('in category %i the name "%s" is borne by %j', ([resourceType, resourceName, ids]) => {
  const { data } = startShow().send('PUT system/auxiliary/query/resource-name', {
    sn: A,
    body: [{ resourceType, resourceName }],
  });
  expect(data).toEqual([{ useList: ids.map((id) => ({ id, type: resourceType, name: resourceName })) }]);
});
