/*
 * Checks through requests alone how objects gain, share and lose keys. Each test calls openHabit,
 * which starts a model and returns helpers already filled in with one habit and project; the test
 * then binds or frees keys and reads the bindings back. The order of the expected lists matters:
 * storeBinding puts the binding it stores at the end, while freeing a key leaves the others in
 * their places.
 */
import { expect, test } from 'vitest';
import { startModel } from '../../../tests/support/modelBench';
import { ConsoleDeviceModel } from '../../../web/veskos/foundation/enums/deskConfig';
import { CommandCategory } from '../../../web/veskos/foundation/enums/keyArea';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import type { BusinessObject } from './keyPositions';

const { screen, layer, input, preset, screenPgm, galleryBkg } = CommandCategory;

function openHabit() {
  const { send } = startModel();
  const query = { deviceModel: ConsoleDeviceModel.orlan };
  const configId = send('GET vexhub/video-station/key/active-custom', { query }).data.configID;
  const listHabits = () => send('GET vexhub/video-station/habit/list', { query: { configId } }).data.usingHabits;
  // The tests work on the first habit of the configuration and use the second to show that
  // bindings do not leak between habits.
  const [habitId = 0, otherHabitId = 0] = listHabits().map(({ id }) => id);
  const range = { configId, habitId, projectId: 'PRJ1' };

  const bind = (areaType: CommandCategory, keyPosition: number, object: BusinessObject) =>
    send('POST vexhub/video-station/position/singleBinding', {
      body: { ...range, areaType, keyPosition, businessObjects: [object] },
    });
  // What is passed in where comes last, so it replaces the habit or project of the range.
  const read = (where = {}) => send('GET vexhub/video-station/habit/positions', { query: { ...range, ...where } }).data;
  // Gives one line per binding, such as PRJ1/a:1,3 for object a on keys 1 and 3. Without an origin
  // the line starts with the slash.
  const listKeys = () => read().map(({ businessId, originId, positions }) => `${originId}/${businessId}:${positions}`);
  return { send, range, otherHabitId, listHabits, bind, read, listKeys };
}

test('an object may have several keys, and a key one object', () => {
  const { bind, listKeys, read, otherHabitId } = openHabit();
  for (const [id, key] of Object.entries({ a: 1, b: 2 })) bind(screen, key, { id, originId: 'PRJ1' });
  bind(screen, 3, { id: 'a', originId: 'PRJ1' });
  // Object a held key 1 and gains 3, so it is stored anew with both and moves behind b.
  expect(listKeys()).toEqual(['PRJ1/b:2', 'PRJ1/a:1,3']);

  bind(screen, 1, { id: 'c', originId: 'PRJ1' });
  bind(screen, 2, { id: 'c', originId: 'PRJ1' });
  // Object c takes key 1 from a, which keeps 3, and then key 2 from b. That was the only key of b,
  // so its binding is gone.
  expect(listKeys()).toEqual(['PRJ1/a:3', 'PRJ1/c:1,2']);
  expect([read({ projectId: 'PRJ2' }), read({ habitId: otherHabitId })]).toEqual([[], []]);
});

test('each screen region, device and source tab has keys of its own', () => {
  const { bind, read } = openHabit();
  bind(layer, 1, { id: 7, originId: 'A-1_2_A' });
  bind(layer, 1, { id: 7, originId: 'A-1_4_A' });
  bind(input, 1, { id: 1, originId: 'A' });
  bind(input, 1, { id: 1, originId: 'B' });
  bind(screenPgm, 1, { id: 1, originId: 'A' });
  bind(input, 1, { id: 1, originId: 'B', type: LayerSourceType.crop });
  // Six bindings on key 1 leave five. The crop of B shares a tab with the input of B and pushes it
  // off, while PGM has a tab of its own and stays beside the input of A.
  expect(read().map((binding) => [binding.businessType, binding.originId, binding.businessDetailType])).toEqual([
    [layer, 'A-1_2_A', 0],
    [layer, 'A-1_4_A', 0],
    [input, 'A', LayerSourceType.input],
    [input, 'A', LayerSourceType.PGM],
    [input, 'B', LayerSourceType.crop],
  ]);
});

test('a batch takes both forms, and clearing minds the origin of a layer but not that of a preset', () => {
  const { send, range, listKeys } = openHabit();
  const onLayer = (originId: string) => ({
    ...range,
    areaType: layer,
    keyPosition: 1,
    businessObject: { id: '7', originId },
  });
  const whole = { businessId: '7', businessType: preset, businessDetailType: 1, positions: [4], hide: 0 as const };
  send('POST vexhub/video-station/position/batchBinding', {
    body: [onLayer('pgm'), onLayer('pvw'), { ...range, ...whole, originId: 'PRJ1' }],
  });
  expect(listKeys()).toEqual(['pgm/7:1', 'pvw/7:1', 'PRJ1/7:4']);

  // Both requests name the origin pvw. For layers that spares pgm, but the preset goes although
  // its origin is PRJ1. The number 7 matches the stored id because ids are compared as strings.
  for (const areaType of [layer, preset]) {
    send('POST vexhub/video-station/position/clearBinding', {
      body: { ...range, areaType, businessObjects: [{ id: 7, originId: 'pvw' }], unbindingWay: 1 },
    });
  }
  expect(listKeys()).toEqual(['pgm/7:1']);
});

test('a screen that is created on a key lies on it', () => {
  const { send, range, read } = openHabit();
  const keyBinding = { ...range, areaType: screen, keyPosition: 9 };
  send('POST vexhub/screen/normal-create', { body: { snList: ['SIM30006A'], name: 'Side', keyBinding } });
  // The id is made while the screen is created, so only its beginning, the serial number, can be
  // foretold.
  expect(read()).toMatchObject([
    { businessId: expect.stringMatching(/^SIM30006A-/), originId: 'PRJ1', positions: [9] },
  ]);
});

test('one habit of a configuration is in use', () => {
  const { send, range, otherHabitId, listHabits } = openHabit();
  const body = { configId: range.configId, habitId: otherHabitId };
  const activate = (change = {}) => send('PUT vexhub/video-station/habit/active', { body: { ...body, ...change } });
  // The habit belongs to another configuration than the one named here, so the request must be
  // refused.
  expect(activate({ configId: range.configId + 1 }).code).not.toBe(0);
  expect(activate().reports).toMatchObject([{ tag: DeviceReportTag.activeHabitTag, body }]);
  expect(listHabits().map(({ state }) => state)).toEqual([0, 1]);
});

test('a key is freed alone, and a list that is laid out anew takes the first keys', () => {
  const { send, range, bind, listKeys } = openHabit();
  for (const [key, id] of [
    [1, 'a'],
    [2, 'b'],
    [5, 'a'],
    [9, 'other'],
  ] as const)
    bind(preset, key, { id });
  const objects = (...ids: string[]) => ({ ...range, areaType: preset, businessObjects: ids.map((id) => ({ id })) });
  const free = (keyPosition: number) =>
    send('DELETE vexhub/video-station/position/deleteBinding', { body: { ...objects('a'), keyPosition } });
  free(5);
  expect(listKeys()).toEqual(['/b:2', '/a:1', '/other:9']);
  free(1);
  // Key 1 was the last one of a, so its binding disappears instead of staying with an empty list.
  expect(listKeys()).toEqual(['/b:2', '/other:9']);

  send('POST vexhub/video-station/position/anewBinding', { body: objects('b', 'a', 'c') });
  // The three named objects take keys 1 to 3 in the order of the request. The one on key 9 is not
  // named and stays.
  expect(listKeys()).toEqual(['/other:9', '/b:1', '/a:2', '/c:3']);
});

test('a key of the gallery holds a picture or a logo', () => {
  const { bind, read } = openHabit();
  // The two types have different tabs, so the usual rule would let both lie on key 1. The gallery
  // clears pictures of either type off the key first, which leaves the logo.
  for (const type of [LayerSourceType.BKG, LayerSourceType.Logo]) bind(galleryBkg, 1, { id: 1, originId: 'A', type });
  expect(read()).toMatchObject([{ businessDetailType: LayerSourceType.Logo, positions: [1] }]);
});
