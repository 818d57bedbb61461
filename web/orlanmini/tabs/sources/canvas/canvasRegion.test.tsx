// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { factoryCutout } from '../../../../../simulator/model/interfaces/factorySettings';
import { openSmallDeskSwitcher } from '../../../../../tests/support/smallDeskSwitcher';
import { configureKit } from '../../../../kit/config/kitSettings';
import { toastStore } from '../../../../kit/toast/toast';
import { unansweredReply } from '../../../../veskos/api/client/serviceReply';
import {
  AspectLock,
  LayerAspectRatio,
  LayerBorderType,
  LayerCopyType,
  LayerFreezeEvent,
} from '../../../../veskos/foundation/enums/layer';
import { DeviceReportTag } from '../../../../veskos/foundation/enums/reportTags';
import { OnOff } from '../../../../veskos/foundation/enums/screen';
import { LayerSourceType, PictureType } from '../../../../veskos/foundation/enums/source';
import { PAGE_MESSAGES_EN_US } from '../../../messages/dictionaries';
import { SourceType } from '../../../model/enums';
import { dragSource, dropSource } from '../sourceDrag';
import { takeInReport } from '../switcher/switcherReports';
import { changeSection, useSwitcherStore } from '../switcher/switcherStore';
import { CanvasRegion } from './CanvasRegion';
import { describeBox } from './describeBox';

/**
 * The factory given to vi.mock runs before the imports of this file are evaluated, so what it uses
 * must be made by vi.hoisted. The mock looks up `out` at each request, which lets a test replace
 * it half-way.
 */
const carry = vi.hoisted(() => ({ out: (_name: string, _options: object): unknown => undefined }));
vi.mock('../../../client/request', () => ({
  request: async (name: string, options: object) => carry.out(name, options),
}));

beforeEach(() => {
  // Faked before the canvas is rendered, so that its timers run under the control of `rest`.
  vi.useFakeTimers();
  configureKit({ messages: PAGE_MESSAGES_EN_US });
  // The sizes are given, because the test's document lays nothing out.
  vi.spyOn(HTMLElement.prototype, 'clientWidth', 'get').mockReturnValue(1928);
  // At these sizes a pixel of the page is a pixel of the switcher, so the tests can compare
  // `starts()` with `lefts()` directly.
  vi.spyOn(HTMLElement.prototype, 'clientHeight', 'get').mockReturnValue(1088);
});
afterEach(() => {
  // Unmounts while the timers are still faked, so that what the canvas clears on its way out
  // belongs to the same clock.
  cleanup();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * Lets faked time pass and the promises in between settle, inside `act`, so that replies have
 * reached both the store and the page before anything is expected.
 */
const rest = (ms = 1000) => act(() => vi.advanceTimersByTimeAsync(ms));
const LAPTOP = { interfaceId: 3, sourceType: SourceType.input, general: { name: 'Presenter laptop' } };

/** Opens the canvas at its full size, with two layers beside each other, 100 pixels apart. */
async function openCanvas() {
  // The canvas reaches the simulated switcher through `carry.out`. Tests use `ask` to act on the
  // same switcher as another operator would, and such requests do not appear in `sent`.
  const { carryOut, find, wing, ...switcher } = openSmallDeskSwitcher();
  carry.out = carryOut;
  // The store is shared by the tests of this file, so a selection left by the one before would
  // join the first drag.
  useSwitcherStore.setState({ selectedLayerIds: [] });
  render(<CanvasRegion obstacle={undefined} isBig={false} />);
  await rest();
  // Looked up anew at each use, because layers may come, go or be drawn again between two steps.
  const boxes = () => screen.getAllByRole('button').filter(({ className }) => className.includes('layer-box'));
  // A press is made at 0, 0, so the numbers given to `move` are also the distance dragged. `lift`
  // is at 0 as well: a layer keeps the place of the last move, not that of the release.
  const at = (clientX: number, clientY = 0) => ({ clientX, clientY, pointerId: 1, isPrimary: true, button: 0 });
  return {
    ...switcher,
    find,
    wing,
    press: (box: number, ctrlKey = false) => fireEvent.pointerDown(boxes()[box] as Element, { ...at(0), ctrlKey }),
    move: (x: number, y?: number) => fireEvent.pointerMove(window, at(x, y)),
    lift: () => fireEvent.pointerUp(window, at(0)),
    hover: (box?: number) => {
      // Nothing is laid out here, so the test says which element lies under the pointer. The body
      // stands for a point outside the boxes.
      document.elementFromPoint = () => (box === undefined ? document.body : (boxes()[box] ?? null));
    },
    // Windows are placed among all screens, so the start of this screen is taken off to get what
    // `lefts` reads from the page.
    starts: () => [0, 1].map((layer) => find(layer).window.x - wing.mosaic.window.x),
    lefts: () => boxes().map(({ style }) => Number.parseInt(style.left, 10)),
    names: () => boxes().map(({ title }) => title),
  };
}

/** Does to the page what a take does to this screen, or a deletion to these ids. */
const exchange = (...keys: (string | number)[]) =>
  act(() =>
    useSwitcherStore.setState({ exchanges: Object.fromEntries(keys.map((key) => [key, 1])), selectedLayerIds: [] }),
  );

test('a box is moved on the switcher too, along with what else is selected', async () => {
  const { press, move, lift, starts, lefts } = await openCanvas();
  press(1);
  move(130, 300);
  // The pointer is still down here: the switcher gets the new place, 500 + 130 = 630, during the
  // drag and not just at its end.
  await rest();
  expect([starts(), lefts()]).toEqual([
    [0, 630],
    [0, 630],
  ]);
  lift();
  // Ctrl adds the first box to the second, which is still selected. Both then move by 50, from 0
  // to 50 and from 630 to 680.
  press(0, true);
  move(50, 30);
  lift();
  await rest();
  expect([starts(), lefts()]).toEqual([
    [50, 680],
    [50, 680],
  ]);
});

test('a box that the press adds to others stops where the first of them meets the edge', async () => {
  const { press, move, lift, starts } = await openCanvas();
  press(1);
  lift();
  press(0, true);
  move(5000);
  lift();
  await rest();
  // The second layer stops at 1856, where 64 of the 1920 pixels are left for it. It has moved by
  // 1356, so the first stops at 1356, although it had room to go on.
  expect(starts()).toEqual([1356, 1856]);
});

test('a drag begins where the layers are, whoever has moved them since they were selected', async () => {
  const { press, move, lift, starts, ask, ids, find } = await openCanvas();
  press(0);
  move(400);
  lift();
  await rest();
  press(0);
  move(-5000);
  lift();
  await rest();
  // The layer is 400 wide and must keep 64 pixels on the screen, so it can go 336 beyond the left
  // edge.
  expect(starts()).toEqual([-336, 500]);

  press(1, true);
  lift();
  const { window } = find(1);
  // Someone else moves the second layer from 500 to 800 after it was selected. A drag that started
  // from places remembered at selection would throw it back.
  act(() => void ask('PUT layers/window', [{ layerId: ids[1] ?? 0, window: { ...window, x: window.x + 300 } }]));
  await rest();
  // A plain press on a box that is already selected keeps the group together, so both move by 50:
  // -336 to -286, and 800 to 850.
  press(0);
  move(50, 300);
  lift();
  await rest();
  expect(starts()).toEqual([-286, 850]);
});

test('with Shift held a press or key adds a box to the selection, as with Ctrl, and an arrow does not', async () => {
  const { ids, lift } = await openCanvas();
  const [first, second] = screen.getAllByRole('button', { name: /·/ });
  // Ends the test if a box is missing, and tells the type checker that both exist below.
  if (!first || !second) expect.unreachable();
  const readSelection = () => useSwitcherStore.getState().selectedLayerIds;
  const shift = { shiftKey: true, pointerId: 1, isPrimary: true, button: 0 };
  act(() => useSwitcherStore.setState({ selectedLayerIds: ids.slice(0, 1) }));
  fireEvent.pointerDown(second as Element, shift);
  lift();
  expect(readSelection()).toEqual(ids.slice(0, 2));
  // A press that has missed the next layer leaves the others selected.
  const ground = document.querySelector('.zoom-pan-canvas') ?? expect.unreachable();
  fireEvent.pointerDown(ground, shift);
  fireEvent.pointerUp(ground, shift);
  expect(readSelection()).toEqual(ids.slice(0, 2));
  // The second box is selected already, so Enter with Shift takes it out again and leaves the
  // first.
  fireEvent.keyDown(second as Element, { key: 'Enter', shiftKey: true });
  expect(readSelection()).toEqual(ids.slice(0, 1));
  // An arrow moves a layer, so the box that has the key becomes the sole selection, whatever Shift
  // says.
  fireEvent.keyDown(second as Element, { key: 'ArrowLeft', shiftKey: true });
  expect(readSelection()).toEqual(ids.slice(1, 2));
});

test('a box snaps to others, and not to where it was, although a box below it goes meanwhile', async () => {
  const { press, move, lefts, ask, ids } = await openCanvas();
  press(1);
  move(20, 300);
  // The dragged layer becomes the first in the list when the one below it goes. A drag that knew
  // its layer by position would now take it for a stranger and could snap to its old place.
  act(() => void ask('DELETE layers', [{ layerId: ids[0] ?? 0 }]));
  move(3, 300);
  await rest();
  // Snapping to where it was would give 500 instead of 500 + 3.
  expect(lefts()).toEqual([503]);
});

test('a click on a box does not take back what another operator is doing to it', async () => {
  const { press, move, lift, starts, ask, ids, find, sent } = await openCanvas();
  const { window } = find(0);
  press(0);
  act(() => void ask('PUT layers/window', [{ layerId: ids[0] ?? 0, window: { ...window, x: window.x + 80 } }]));
  // One pixel is still a click, so nothing is sent and the 80 pixels of the other operator remain.
  move(1);
  lift();
  await rest();
  expect([starts(), sent]).toEqual([[80, 500], []]);
});

test('a layer that keeps a ratio gets exactly that when it is enlarged again', async () => {
  const { press, move, lift, find } = await openCanvas();
  const aspectRatio = { aspectRatio: LayerAspectRatio.SixteenToNine, locked: AspectLock.lock };
  // Whole pixels cannot hold the ratio at this size: 64 × 16 / 9 is 113.8, rounded to 114.
  // Enlarging by 114 : 64 would give a height of 1078 at 1920, where the ratio itself gives 1080.
  const tiny = { ...find(0).window, width: 114, height: 64 };
  act(() =>
    changeSection('layers', (old) =>
      old.map((layer) => (layer.layerId === find(0).layerId ? { ...layer, aspectRatio, window: tiny } : layer)),
    ),
  );
  // The handles are looked for after this click, which selects the layer.
  press(0);
  lift();
  await rest();
  const handle = document.querySelector('[data-handle=right]') ?? expect.unreachable();
  fireEvent.pointerDown(handle, { clientX: 0, clientY: 0, pointerId: 1, isPrimary: true, button: 0 });
  // The right edge is pulled by 1806 pixels, which takes the width from 114 to 1920.
  move(1920 - 114);
  lift();
  await rest();
  expect(find(0).window).toMatchObject({ width: 1920, height: 1080 });
});

test('a refused place is left again, and a locked layer stays where it is', async () => {
  const { press, move, lift, starts, lefts, refusals, ask, ids, sent } = await openCanvas();
  refusals.add('PUT layers/window');
  press(0);
  move(60, 300);
  await rest();
  // The drag goes on after the refusal. The count of one below shows that this further move is not
  // sent.
  move(70, 300);
  lift();
  await rest();
  expect([starts(), lefts(), sent.length]).toEqual([[0, 500], [0, 500], 1]);

  act(() => void ask('PUT layers/lock', [{ layerId: ids[0] ?? 0, isLock: OnOff.on }]));
  press(0);
  move(60, 300);
  lift();
  await rest();
  // The refusal still stands, so the place alone would prove little. The count shows that no
  // request was made for the locked layer.
  expect([lefts(), sent.length]).toEqual([[0, 500], 1]);
});

test('a layer stays where it is while the switcher reports it as frozen, and can be moved after that', async () => {
  const { press, move, lift, lefts, ids, names } = await openCanvas();
  // Feeds a report to the same function that takes in those of a device, with the store behind it,
  // so that the canvas learns of the freeze without a request.
  const hear = (fields: object) => {
    const protocolData = [{ layerId: ids[0], ...fields }];
    const report = { tag: DeviceReportTag.layerFreezeEventTag, protocolHeader: {}, protocolData };
    const read = (name: 'layers') => useSwitcherStore.getState()[name];
    act(() => takeInReport(report as never, { read, change: changeSection } as never));
  };
  async function drag() {
    press(0);
    move(60, 300);
    lift();
    await rest();
    return lefts()[0];
  }
  hear({ eventType: LayerFreezeEvent.freeze });
  expect(names()[0]).toContain('frozen');
  // The same drag is made twice, so the difference between 0 and 60 comes from the reports alone.
  expect(await drag()).toBe(0);
  // Devices leave out a zero.
  hear({});
  expect(await drag()).toBe(60);
});

test('a layer that is locked while the switcher is asked about its new place stays where it is', async () => {
  const { press, move, lift, starts, lefts, ask, ids, sent } = await openCanvas();
  const answer = carry.out;
  carry.out = (name, options) => {
    // Locks the layer after the canvas has asked and before it hears the answer. The lock must
    // therefore be looked at again once the answer is there, or the move would still be sent.
    if (name.includes('assess')) ask('PUT layers/lock', [{ layerId: ids[0] ?? 0, isLock: OnOff.on }]);
    return answer(name, options);
  };
  press(0);
  move(60, 300);
  lift();
  await rest();
  expect([starts(), lefts(), sent]).toEqual([[0, 500], [0, 500], []]);
});

test('a take ends the drag of a box, and that of a source', async () => {
  const { press, move, lift, hover, wing, sent } = await openCanvas();
  press(0);
  move(60, 300);
  await rest();
  // Emptied in place, because the switcher goes on adding to this very array. What the drag sent
  // before the take does not count.
  sent.length = 0;
  exchange(wing.guid);
  move(90, 300);
  lift();
  await rest();

  hover(0);
  const point = { x: 5, y: 5 };
  act(() => dragSource(LAPTOP, point));
  // The count stands at 1 since the first take, so a second one must make it 2. The drag compares
  // it with the count at its start, finds no boxes when they differ, and the drop has no target.
  act(() => useSwitcherStore.setState({ exchanges: { [wing.guid]: 2 } }));
  act(() => dropSource(LAPTOP, point));
  await rest();
  expect(sent).toEqual([]);
});

test.each(['take', 'deletion'])('a source that waits reaches no layer that has its id since a %s', async (event) => {
  const { hover, wing, find, sent } = await openCanvas();
  const answer = carry.out;
  let release = () => {};
  // Holds back the answers to the questions asked before a source is sent, until `release` is
  // called, so that the exchange falls in between.
  const released = new Promise<void>((resolve) => {
    release = resolve;
  });
  carry.out = async (name, options) => {
    if (name.includes('assess')) await released;
    return answer(name, options);
  };
  const point = { x: 5, y: 5 };
  for (const box of [0, 1]) {
    hover(box);
    act(() => dragSource(LAPTOP, point));
    act(() => dropSource(LAPTOP, point));
  }
  await rest();
  // A take is counted under the guid of the screen, a deletion under the id of each deleted layer.
  // A waiting source has to heed both kinds.
  exchange(...(event === 'take' ? [wing.guid] : [0, 1].map((box) => find(box).layerId)));
  release();
  await rest();
  expect(sent).toEqual([]);
});

test('a preview can be arranged while a T-bar stands mid-way, as in the console', async () => {
  const { press, move, lift, hover, lefts, wing, sent, ask } = await openCanvas();
  ask('POST vexhub/screen/tbar', [{ screenGuid: wing.guid, percent: 40 }]);
  hover(1);
  const point = { x: 5, y: 5 };
  act(() => dragSource(LAPTOP, point));
  act(() => dropSource(LAPTOP, point));
  await rest();
  press(0);
  move(60, 300);
  lift();
  await rest();
  expect(lefts()[0]).not.toBe(0);
  // Compared as sets, since a drag may send its place more than once and the order is of no
  // interest.
  expect(new Set(sent)).toEqual(new Set(['PUT layers/source', 'PUT layers/window']));
});

test('a source that is dropped on a box is shown by its layer, unless the switcher refuses it', async () => {
  const { hover, find, names, sent, refusals } = await openCanvas();
  // Without a point the source is let go where nothing can take it, even if a box is under the
  // pointer.
  const drop = async (point?: Parameters<typeof dropSource>[1]) => {
    act(() => dragSource(LAPTOP, { x: 5, y: 5 }));
    act(() => dropSource(LAPTOP, point));
    await rest();
  };
  const point = { x: 6, y: 5 };
  hover();
  await drop(point);
  hover(1);
  await drop();
  expect(sent).toEqual([]);

  refusals.add('PUT layers/source');
  await drop(point);
  expect(names()[1]).toContain('Camera 1');
  refusals.clear();
  await drop(point);
  expect([find(1).source.general.sourceId, names()[1]]).toEqual([3, expect.stringContaining('Presenter laptop')]);
});

test('a source whose answer is lost counts as shown once the switcher has it', async () => {
  const { hover, find } = await openCanvas();
  const answer = carry.out;
  let isLost = true;
  carry.out = (name, options) => {
    // The switcher carries out the request first and only its reply is lost. The page is told
    // nothing, while the layer does have the source.
    const reply = answer(name, options);
    if (name !== 'PUT layers/source' || !isLost) return reply;
    isLost = false;
    return unansweredReply();
  };
  // Toasts outlast a test, so the newest is compared with the one from before instead of with
  // none.
  const before = toastStore.getState().newest;
  hover(1);
  const point = { x: 5, y: 5 };
  act(() => dragSource(LAPTOP, point));
  act(() => dropSource(LAPTOP, point));
  await rest(6000);
  expect(find(1).source.general.sourceId).toBe(3);
  expect(toastStore.getState().newest).toBe(before);
});

test('a keyed source that is refused for a layer with cut and fill is refused in words that say so', async () => {
  const { hover, ask, ids } = await openCanvas();
  // The refusal needs both sides: the key on the input here, and cut and fill on the layer below.
  ask('PUT interface/cutout', [{ interfaceId: LAPTOP.interfaceId, cutout: { ...factoryCutout(), enable: OnOff.on } }]);
  act(() => void ask('PUT layers/cut-fill-switch', [{ layerId: ids[1] ?? 0, cutFill: { enable: OnOff.on } }]));
  hover(1);
  const point = { x: 5, y: 5 };
  act(() => dragSource(LAPTOP, point));
  act(() => dropSource(LAPTOP, point));
  await rest();
  expect(toastStore.getState().newest?.text).toBe(PAGE_MESSAGES_EN_US['backup-cut-fill-for-source-tip']);
});

test('the boxes say that the operator has switched off the live pictures', async () => {
  const { ids } = await openCanvas();
  const text = 'Input view turned off';
  expect(screen.queryAllByText(text)).toEqual([]);
  const sn = useSwitcherStore.getState().device?.sn ?? '';
  // The choice is kept by the serial number of the device, so it is stored under that of the one
  // now open.
  act(() => useSwitcherStore.setState({ echoChoices: { projects: {}, devices: { [sn]: OnOff.off } } }));
  expect(screen.getAllByText(text)).toHaveLength(ids.length);
});

test('a layer with a picture of the gallery shows it, and fetches it again when it was overwritten', async () => {
  const { ask, ids } = await openCanvas();
  const { pictures } = useSwitcherStore.getState();
  const picture = pictures.find(({ pictureObj }) => pictureObj.type === PictureType.BKG) ?? expect.unreachable();
  const { pictureId, path } = picture;
  const general = { sourceId: pictureId, sourceType: LayerSourceType.BKG };
  act(() => void ask('PUT layers/source', [{ layerId: ids[0] ?? 0, source: { general } }]));
  const readAddress = () => document.querySelector('.layer-box img')?.getAttribute('src');
  const address = readAddress();
  expect(address).toMatch(/^http:\/\/[\d.]+:\d+\//);
  expect(address?.endsWith(path[1].url)).toBe(true);

  const report = { tag: DeviceReportTag.pictureImportTag, protocolHeader: {}, protocolData: { pictureId } };
  const reread = vi.fn();
  act(() => takeInReport(report as never, { change: changeSection, reread } as never));
  // The file keeps its address when it is overwritten. The added query makes it a new one for the
  // browser, which would otherwise show the picture it already has.
  expect(readAddress()).toContain(`${address}?tempid=${pictureId}_`);
  expect(reread).toHaveBeenCalledExactlyOnceWith('pictures');
});

test('a box shows the part of the source that its layer shows, the same way round', async () => {
  const { ask, ids, find } = await openCanvas();
  const describe = () => describeBox(find(0), useSwitcherStore.getState()).echo?.rect;
  // An uncropped layer gives no part at all, rather than one that covers the whole.
  expect(describe()).toBeUndefined();
  // The right half, in shares of 100,000: it starts at 50,000 and is 50,000 wide, at full height.
  const half = { enable: OnOff.on, xRatio: 50_000, yRatio: 0, widthRatio: 50_000, heightRatio: 100_000 };
  act(() => void ask('PUT layers/crop', [{ layerId: ids[0] ?? 0, crop: half }]));
  const whole = { sourceW: 100_000, sourceH: 100_000 };
  expect(describe()).toEqual({ x: 50_000, y: 0, width: 50_000, height: 100_000, ...whole });

  const readFlip = () => document.querySelector<HTMLElement>('.layer-box .picture')?.style.getPropertyValue('--flip');
  expect(readFlip()).toBe('1 1');
  act(() => void ask('PUT layers/flip', [{ layerId: ids[0] ?? 0, flipType: LayerCopyType.horizontal }]));
  expect(readFlip()).toBe('-1 1');
});

test('a box lets the layers behind it be seen where its layer is masked, and has its border around the rest', async () => {
  const { find } = await openCanvas();
  const { layerId, mask, border } = find(0);
  const masked = {
    mask: { ...mask, enable: OnOff.on, leftRatio: 25_000, buttomRatio: 50_000 },
    border: { ...border, enable: OnOff.on, type: LayerBorderType.HARD_OUT, size: { hWidth: 8, vWidth: 4 } },
  };
  act(() =>
    changeSection('layers', (old) => old.map((layer) => (layer.layerId === layerId ? { ...layer, ...masked } : layer))),
  );
  const box = document.querySelector('.is-masked') ?? expect.unreachable();
  const read = (part: string) => box.querySelector<HTMLElement>(part)?.style;
  // The values run top, right, bottom, left: 50,000 of 100,000 becomes 50% at the bottom, and
  // 25,000 becomes 25% on the left.
  expect(read('.picture')?.clipPath).toBe('inset(0% 0% 50% 25%)');
  // An outer border lies around the visible part, so each side is that of the mask less the
  // border's thickness, 4 pixels above and below and 8 at the sides.
  expect(read('.border')?.inset).toBe('calc(0% - 4px) calc(0% - 8px) calc(50% - 4px) calc(25% - 8px)');
});
