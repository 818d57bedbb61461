// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { describedBy } from '../../../../../tests/support/describedDevice';
import { openSmallDeskSwitcher } from '../../../../../tests/support/smallDeskSwitcher';
import type { Rectangle } from '../../../../common/geometry/shapes';
import { configureKit } from '../../../../kit/config/kitSettings';
import { OnOff } from '../../../../veskos/foundation/enums/screen';
import type { LayerRecord } from '../../../../veskos/foundation/types/layer';
import { PAGE_MESSAGES_EN_US } from '../../../messages/dictionaries';
import { FadersRegion } from '../faders/FadersRegion';
import { changeSection, useSwitcherStore } from '../switcher/switcherStore';
import { AttributesRegion } from './AttributesRegion';

/**
 * The factory of a mock is lifted above the imports, so what it reads has to be made by a hoisted
 * call too. The function in here is a placeholder that answers with nothing until a test puts in
 * its own.
 */
const carry = vi.hoisted(() => ({ out: (_name: string, _options: object): unknown => undefined }));
// The mock looks up the function at the time of each request. A test can therefore exchange it
// halfway, or spy on it, after the regions have been rendered.
vi.mock('../../../client/request', () => ({
  request: async (name: string, options: object) => carry.out(name, options),
}));

// The fake clock has to run before anything renders, since a timer that was started on the real
// one would not be moved on by the waits below.
beforeEach(() => {
  vi.useFakeTimers();
  configureKit({ messages: PAGE_MESSAGES_EN_US });
});
// The regions are unmounted while the fake clock still runs, so that timers which they clear on
// the way out belong to the same clock.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/** Opens the panels and faders for two layers in the preview of a screen that lies on one switcher. */
function openRegions() {
  const { carryOut, find, ...switcher } = openSmallDeskSwitcher();
  // This comes before the rendering, so that a request made while mounting already reaches the
  // switcher of this test and not the function of the test before.
  carry.out = carryOut;
  render(
    <>
      <AttributesRegion obstacle={undefined} isBig={false} />
      <FadersRegion obstacle={undefined} isBig={false} />
    </>,
  );
  return {
    ...switcher,
    x: switcher.wing.mosaic.window.x,
    // These are functions, not values: each call looks the layers up again, so a test can compare
    // what they have before and after a step.
    borders: () => [0, 1].map((at) => find(at).border),
    windows: () => [0, 1].map((at) => find(at).window),
  };
}

/**
 * The asynchronous form lets promises settle between the timers, and the act around it lets React
 * render the outcome before the next line looks at it.
 */
const rest = (ms = 1000) => act(() => vi.advanceTimersByTimeAsync(ms));

/**
 * Plays a whole entry: focus, number, blur. The last act is awaited, so that promises started by
 * the blur can settle.
 */
async function type(field: HTMLElement | undefined, value: number): Promise<void> {
  act(() => field?.focus());
  fireEvent.change(field as HTMLElement, { target: { value: String(value) } });
  await act(async () => field?.blur());
}

/**
 * Two fields have the name Width. The first is the width of the layer, and the second, at 1, is
 * that of its border.
 */
const getField = (name: string, at = 0) => screen.getAllByRole('spinbutton', { name })[at];
const getSwitch = () => screen.getByRole('switch', { name: 'Border' });

test('only what the operator changes is sent, and each layer keeps the rest of its border', async () => {
  const { sent, refusals, ask, ids, borders } = openRegions();
  await rest();
  // The second layer gets a side of 30 behind the back of the panels. This does not count as sent
  // by them, so the list is still empty afterwards.
  ask('PUT layers/border', [{ layerId: ids[1] ?? 0, border: { size: { vWidth: 30 } } }]);
  await rest();
  expect(sent).toEqual([]);

  // The border goes on first, because useLayerFunctions refuses a border width while no selected
  // layer has a border that is on.
  fireEvent.click(getSwitch());
  await rest();
  await type(getField('Width', 1), 12);
  await rest();
  expect(borders()).toMatchObject([
    { enable: 1, size: { hWidth: 12, vWidth: 4 } },
    { enable: 1, size: { hWidth: 12, vWidth: 30 } },
  ]);

  // The first reset takes back the width of 12 to 4 and leaves the other side alone, which is why
  // the 30 of the second layer survives it.
  fireEvent.click(screen.getAllByRole('button', { name: /^Reset/ })[0] as HTMLElement);
  await rest();
  expect(borders().map(({ size }) => size)).toMatchObject([
    { hWidth: 4, vWidth: 4 },
    { hWidth: 4, vWidth: 30 },
  ]);

  // The border is on, so this click asks to turn it off. After the refusal both the layers and the
  // switch have to show it as on again.
  refusals.add('PUT layers/border');
  fireEvent.click(getSwitch());
  await rest();
  expect([borders().map(({ enable }) => enable), getSwitch().getAttribute('aria-checked')]).toEqual([[1, 1], 'true']);
});

test('a first border can be seen, also where the switcher gives no width for it', async () => {
  const { ask, ids, borders } = openRegions();
  // The description says that layers of this type can have a border, but names no width to begin
  // with.
  const layer = '<Device><Layers><Layer Type="2"><Borders><Border Support="1"/></Borders></Layer></Layers></Device>';
  useSwitcherStore.setState({ description: describedBy({ 'device/layer_2.xml': layer }) });
  // A black border with no width could not be seen, so switching it on has to bring along a width
  // of 4 and white.
  const none = { size: { hWidth: 0, vWidth: 0 }, color: { R: 0, G: 0, B: 0 } };
  ask(
    'PUT layers/border',
    ids.map((layerId) => ({ layerId, border: none })),
  );
  await rest();
  fireEvent.click(getSwitch());
  await rest();
  const first = { enable: OnOff.on, size: { hWidth: 4, vWidth: 4 }, color: { R: 255, G: 255, B: 255 } };
  expect(borders()).toMatchObject([first, first]);
});

test('a value that only one of the layers has reaches the others too', async () => {
  const { ask, ids, borders, windows } = openRegions();
  const [first = 0, second = 0] = ids;
  const border = { enable: OnOff.on, size: { hWidth: 4 }, color: { R: 255, G: 255, B: 255 } };
  ask('PUT layers/border', [
    { layerId: first, border },
    { layerId: second, border: { ...border, size: { hWidth: 9 }, color: { R: 0, G: 0, B: 255 } } },
  ]);
  // The present rectangle is spread in, so that the second layer differs from before in its width
  // alone.
  ask('PUT layers/window', [{ layerId: second, window: { ...(windows()[1] as Rectangle), width: 600 } }]);
  await rest();
  // The first layer is 400 wide already and its border is 4. Typing these same numbers must still
  // change the second layer, which has 600 and 9.
  await type(getField('Width'), 400);
  await type(getField('Width', 1), 4);
  fireEvent.click(screen.getByRole('button', { name: /^Color:/ }));
  await rest();
  fireEvent.click(screen.getAllByRole('button', { name: /^#ffffff$/i })[0] as HTMLElement);
  await rest();
  expect([windows(), borders()]).toMatchObject([
    [{ width: 400 }, { width: 400 }],
    [border, border],
  ]);
});

test('the second of two quick clicks counts, though the switcher has not answered the first', async () => {
  const { borders } = openRegions();
  fireEvent.click(getSwitch());
  await rest();
  // Each answer is held back for 300 ms, while the clicks below are 100 ms apart, so the second
  // click of a pair comes before the first is answered.
  const answer = carry.out;
  carry.out = async (name, options) => {
    await new Promise((resolve) => setTimeout(resolve, 300));
    return answer(name, options);
  };
  // Both pairs of clicks end at the state read here: the last type is the one the border had, and
  // the switch goes off and on again.
  const [was] = borders();
  for (const name of ['Soft', 'Hard-out']) {
    fireEvent.click(screen.getByRole('button', { name }));
    await rest(100);
  }
  for (let count = 0; count < 2; count++) {
    fireEvent.click(getSwitch());
    await rest(100);
  }
  await rest(5000);
  expect([borders()[0], getSwitch().getAttribute('aria-checked')]).toEqual([was, 'true']);
});

test('a reset that is refused takes nothing with it: the next width is set', async () => {
  const { refusals, borders } = openRegions();
  await rest();
  fireEvent.click(getSwitch());
  await rest();
  await type(getField('Width', 1), 12);
  await rest();
  // The width stays 12 when the reset is refused. The refusal is lifted before 20 is typed, so a
  // leftover of the reset would be the one thing to spoil it.
  refusals.add('PUT layers/border');
  fireEvent.click(screen.getAllByRole('button', { name: /^Reset/ })[0] as HTMLElement);
  await rest();
  refusals.clear();
  await type(getField('Width', 1), 20);
  await rest();
  expect(borders()).toMatchObject([{ size: { hWidth: 20 } }, { size: { hWidth: 20 } }]);
});

test('a number between two pixels gives way to the one that the layers have', async () => {
  const { wing, windows, borders } = openRegions();
  const { width, height } = wing.mosaic.window;
  // One pixel now measures 2.5 units. A layer of 400 pixels shows as 1000, and a border of 10 as
  // 25.
  const physicalSize = { enable: OnOff.on, width: width * 2.5, height: height * 2.5 };
  act(() =>
    changeSection('screens', (screens) =>
      screens.map((one) => (one.guid === wing.guid ? { ...one, physicalSize } : one)),
    ),
  );
  fireEvent.click(getSwitch());
  await rest();
  await type(getField('Width', 1), 25);
  await rest();
  // 26 units would be 10.4 pixels and 1001 would be 400.4. Both round to what the layers have, so
  // the fields go back to 25 and 1000.
  await type(getField('Width', 1), 26);
  await type(getField('Width'), 1001);
  await rest();
  expect([windows()[0]?.width, borders()[0]?.size.hWidth]).toEqual([400, 10]);
  expect([0, 1].map((at) => getField('Width', at))).toMatchObject([{ value: '1000' }, { value: '25' }]);
});

test('what is typed before a take reaches no layer that has the id after it', async () => {
  const { sent, windows } = openRegions();
  await type(getField('Width'), 600);
  await rest();
  expect(windows()).toMatchObject([{ width: 600 }, { width: 600 }]);

  // The list is emptied in place, since the test switcher goes on adding to this same array.
  sent.length = 0;
  const guid = useSwitcherStore.getState().screenGuid ?? '';
  const field = getField('Width');
  act(() => field?.focus());
  fireEvent.change(field as HTMLElement, { target: { value: '700' } });
  // The count of exchanges changes before the blur, within one act, so the field hands in its 700
  // when the ids already stand for other layers.
  act(() => {
    useSwitcherStore.setState({ exchanges: { [guid]: 1 }, selectedLayerIds: [] });
    field?.blur();
  });
  await rest();
  expect([sent, windows()]).toMatchObject([[], [{ width: 600 }, { width: 600 }]]);
});

test('a fader moves the layers once it has come to where they are', async () => {
  const { sent, windows, x } = openRegions();
  const [ofX] = screen.getAllByRole('slider', { name: /^Fader 1/ });
  await type(getField('X'), 100);
  await rest();
  sent.length = 0;
  // One step does not bring the fader to where the layers are, so nothing may be sent yet.
  fireEvent.keyDown(ofX as HTMLElement, { key: 'ArrowUp' });
  await rest();
  expect(sent).toEqual([]);
  for (let count = 0; count < 5; count++) fireEvent.keyDown(ofX as HTMLElement, { key: 'PageUp' });
  await rest();
  // Both layers keep their distance, and 51 of 100 parts of the way are to the left of them.
  const [first, second] = windows();
  // The two layers together take 900: a distance of 500 and the 400 of the second. That leaves a
  // way of 1020, of which 51 parts in 100 are 520 after rounding.
  const way = 1920 - 900;
  expect([(first?.x ?? 0) - x, (second?.x ?? 0) - (first?.x ?? 0)]).toEqual([Math.round(way * 0.51), 500]);
});

test('the cut layer of a fill layer is sent along, where it belongs within that', async () => {
  const { ask, ids } = openRegions();
  const [layerId = 0] = ids;
  // The promise is dropped by void, as act would otherwise expect to be awaited.
  act(() => void ask('PUT layers/cut-fill-switch', [{ layerId, cutFill: { enable: 1 } }]));
  // The spy has to come after the regions are opened, since that replaces the function. It still
  // passes requests on.
  const send = vi.spyOn(carry, 'out');
  await type(getField('Height'), 300);
  await rest();
  const cut = useSwitcherStore.getState().layers.find(({ fillId }) => fillId === layerId);
  // A gesture may send more than one request, so the last one for windows is taken.
  const moved = send.mock.calls.findLast(([name]) => name === 'PUT layers/window')?.[1] as { body: LayerRecord[] };
  expect(moved.body.map((entry) => entry.layerId)).toEqual([...ids, cut?.layerId]);
});

test('a number typed right after a refusal does not stay in its field when the layers do not have it', async () => {
  const { refusals, ask, ids } = openRegions();
  const border = { enable: OnOff.on, size: { hWidth: 4, vWidth: 4 } };
  ask(
    'PUT layers/border',
    ids.map((layerId) => ({ layerId, border })),
  );
  await rest();
  // The place and the border travel by different requests, so both are refused, and the loop tries
  // one field of each.
  refusals.add('PUT layers/window').add('PUT layers/border');
  for (const [name, at] of [['X'], ['Width', 1]] as const) {
    // The field is looked up anew at each reading, so an element that was replaced meanwhile does
    // no harm.
    const readNumber = () => Number((getField(name, at) as HTMLInputElement).value);
    const before = readNumber();
    await type(getField(name, at), before + 1);
    // Only 20 ms pass before the second number. In the end the field must show neither of the two,
    // but what the layers have.
    await rest(20);
    await type(getField(name, at), before + 2);
    await rest();
    expect([name, readNumber()]).toEqual([name, before]);
  }
});
