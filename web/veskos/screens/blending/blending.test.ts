import { expect, test, vi } from 'vitest';
import { toTiming } from '../../../../simulator/model/interfaces/timings';
import { describedBy } from '../../../../tests/support/describedDevice';
import { untilLoaded } from '../../../../tests/support/livePage';
import { findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import { readShare } from '../../../../tests/support/readShare';
import { changeField, resetField } from '../../../kit/form/changeField';
import { readFields, readSwitch } from '../../../kit/form/readFields';
import type { Section } from '../../../kit/form/section';
import { createHand } from '../../../kit/form/useHand';
import { supportsFusion } from '../../device/capabilities/fusionFeatures';
import { deviceManager } from '../../device/core/DeviceManager';
import { closeProject, openProject } from '../../device/project/projectActions';
import { EdgeFusionMode, EdgeSide, OnOff, ScreenType } from '../../foundation/enums/screen';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { outputPreviewAtom } from '../editor/outputPreview';
import { selectOutputs } from '../editor/outputSelection';
import { listShares } from '../model/memberShares';
import { changeOutputs, deleteOutputs, type Outputs } from '../mosaic/changeOutputs';
import { outputQuestionAtom } from '../mosaic/outputQuestion';
import { untilLaidOut } from '../mosaic/runScreenMosaicTask';
import { outputRotationSection } from '../settings/outputRotation';
import { useScreenStore } from '../stores/screenStore';
import { blendingSwitchSection } from './blendingSwitch';
import { areaSetting, listSeamBorders, seamFeatherSection, toAreaSpot } from './featherSettings';
import { hasEdgeSettings } from './hasEdgeSettings';
import { bezelSection, edgeMarkSection, overlapSection } from './overlapSettings';
import { changeBlending } from './switchBlending';

vi.mock('../../foundation/logging/logger');

const [M, N] = ['SIM30006M', 'SIM30006N'];
const [WALL, CORNER] = [`${M}-5`, `${N}-1`];
const { basic, advanced } = EdgeFusionMode;
const { on, off } = OnOff;

const setEdgeFusionEnable = (guid: string, enable: OnOff) => changeBlending(guid, (now) => ({ ...now, enable }));
const changeEdgeFusionMode = (guid: string, mode: EdgeFusionMode) => changeBlending(guid, (now) => ({ ...now, mode }));

async function startWall() {
  const page = await startLiveScreens();
  await openProject('PRJ3');
  await untilLoaded();
  await expect.poll(() => findScreen(WALL)?.mosaic.outputs.length).toBe(4);
  await expect.poll(() => findScreen(CORNER)?.mosaic.outputs.length).toBe(3);
  selectOutputs(WALL, []);
  const screen = (guid = WALL) => findScreen(guid) ?? expect.unreachable();
  const readHeld = (sn: string, guid = WALL) =>
    page.device(sn).screenList.find((share) => share.guid === guid) ?? expect.unreachable();
  return { ...page, screen, readHeld };
}

const changeIn = <Thing, Value>(
  section: Section<Thing, Value>,
  things: readonly Thing[],
  path: string,
  shown: unknown,
) =>
  changeField(
    readFields(section, things).find(({ field }) => field.path === path)?.field ?? expect.unreachable(),
    shown,
  ) ?? expect.unreachable();

const readField = <Thing, Value>(section: Section<Thing, Value>, things: readonly Thing[], path: string) =>
  readFields(section, things).find(({ field }) => field.path === path);

test('a mode that is chosen while the blending is being switched on is not lost', async () => {
  const { readHeld, screen } = await startWall();
  const set = (change: Partial<ReturnType<typeof readHeld>['edgeFusion']>) =>
    blendingSwitchSection.setting.set(listShares(screen()), (now) => ({ ...now, ...change }));
  expect(await Promise.all([set({ enable: on }), set({ mode: advanced })])).toEqual([true, true]);
  expect([M, N].map((sn) => readHeld(sn).edgeFusion)).toEqual(Array(2).fill({ enable: on, mode: advanced }));
});

test('a mode that the devices still judge when the project is closed is not switched to', async () => {
  const { screen, readSent, service } = await startWall();
  const endpoint = 'PUT vexhub/screen/assess/edge-Fusion-mode';
  service.faults.add({ kind: 'delay', endpoint, delayMs: 100, times: 1 });
  const switching = setEdgeFusionEnable(screen().guid, on);
  await expect.poll(() => readSent(endpoint)).toHaveLength(1);
  closeProject();
  expect([await switching, readSent('POST vexhub/screen/edge-fusion-mode')]).toEqual([false, []]);
});

test('the chosen mode comes to all devices, though one of them has it already', async () => {
  const { readHeld, screen, service } = await startWall();
  service.happen(({ getDevice }) => {
    for (const [sn, mode] of [
      [M, basic],
      [N, advanced],
    ] as const)
      for (const share of getDevice(sn).screenList) if (share.guid === WALL) share.edgeFusion = { enable: on, mode };
  });
  await Promise.all([M, N].map((sn) => deviceManager.reloadSections(sn, [DeviceStoreKey.screenList])));
  const choose = changeIn(blendingSwitchSection, listShares(screen()), 'mode', basic);
  expect(await blendingSwitchSection.setting.set(listShares(screen()), choose)).toBe(true);
  expect([M, N].map((sn) => readHeld(sn).edgeFusion)).toEqual(Array(2).fill({ enable: on, mode: basic }));
});

test('the last feather of a drag reaches its own screen, also when another one is chosen', async () => {
  const { screen, readHeld, service, toasts } = await startWall();
  const borders = () => listSeamBorders(screen(), EdgeSide.left);
  expect(readField(seamFeatherSection, borders(), 'gamma')?.obstacle).toBe('edge-blend-off');
  expect(await setEdgeFusionEnable(WALL, on)).toBe(true);

  const gesture = seamFeatherSection.setting.begin(borders());
  for (const shown of [1, 2, 3.3]) gesture.move(changeIn(seamFeatherSection, borders(), 'gamma', shown));
  selectOutputs(CORNER, []);
  expect(await gesture.end()).toBe(true);
  const readGammas = () => [M, N].map((sn) => readHeld(sn).mosaic.outputs.map(({ feather }) => feather[0]?.gamma));
  expect([readGammas(), readHeld(N, CORNER).mosaic.outputs[0]?.feather]).toEqual([
    [
      [33, 33],
      [33, 33],
    ],
    [],
  ]);

  service.faults.add({ kind: 'refusal', code: 8210, endpoint: 'PUT vexhub/screen/mosaic/feather', times: 1 });
  const { setting, fields } = seamFeatherSection;
  expect(await setting.set(borders(), changeIn(seamFeatherSection, borders(), 'gamma', 5))).toBe(false);
  expect([readField(seamFeatherSection, borders(), 'gamma')?.value, toasts.length]).toEqual([3.3, 1]);

  const gamma = fields.find(({ path }) => path === 'gamma') ?? expect.unreachable();
  expect(await setting.set(borders(), resetField(seamFeatherSection, gamma))).toBe(true);
  expect(readGammas().flat()).toEqual(Array(4).fill(22));
});

test('a feather on one device leaves what another device of the screen has by now', async () => {
  const { screen, readHeld, service } = await startWall();
  expect(await setEdgeFusionEnable(WALL, on)).toBe(true);
  const setGamma = (shown: number, sn?: string) => {
    const borders = listSeamBorders(screen(), EdgeSide.left).filter((border) => !sn || border.sn === sn);
    return seamFeatherSection.setting.set(borders, changeIn(seamFeatherSection, borders, 'gamma', shown));
  };
  expect(await setGamma(3.3)).toBe(true);
  service.happen(({ getDevice }) => {
    const share = getDevice(N).screenList.find(({ guid }) => guid === WALL);
    Object.assign(share?.mosaic.outputs[0]?.feather[0] ?? expect.unreachable(), { gamma: 11 });
  });
  deviceManager.readAgain(N, DeviceStoreKey.screenList, undefined, 500);
  expect(await setGamma(2, M)).toBe(true);
  expect([M, N].map((sn) => readHeld(sn).mosaic.outputs[0]?.feather[0]?.gamma)).toEqual([20, 11]);
});

test('a feather that is sent again leaves what another console has changed since', async () => {
  const { screen, readHeld, readSent, service, loseAnswer } = await startWall();
  expect(await setEdgeFusionEnable(WALL, on)).toBe(true);
  const borders = listSeamBorders(screen(), EdgeSide.left).filter(({ sn }) => sn === M);
  const endpoint = 'PUT vexhub/screen/mosaic/feather';
  loseAnswer(endpoint, () => {
    service.happen(({ getDevice }) => {
      const share = getDevice(N).screenList.find(({ guid }) => guid === WALL);
      Object.assign(share?.mosaic.outputs[0]?.feather[0] ?? expect.unreachable(), { gamma: 11 });
    });
    return deviceManager.reloadSections(N, [DeviceStoreKey.screenList]);
  });
  const change = changeIn(seamFeatherSection, borders, 'gamma', 2);
  expect(await seamFeatherSection.setting.set(borders, change)).toBe(true);
  expect(readSent(endpoint)).toHaveLength(2);
  expect([M, N].map((sn) => readHeld(sn).mosaic.outputs[0]?.feather[0]?.gamma)).toEqual([20, 11]);
});

test('an overlap is sent at the end of the gesture, without a question', async () => {
  const { screen, readHeld } = await startWall();
  await setEdgeFusionEnable(WALL, on);
  const seams = () => [{ ...screen(), side: EdgeSide.left }];
  const gesture = overlapSection.setting.begin(seams());
  gesture.move(() => ({ value: 99_999 }));
  gesture.move(() => ({ value: 200 }));
  expect(readHeld(N).mosaic.outputs[0]?.pos.x).toBe(1920);
  expect(await gesture.end()).toBe(true);
  expect([readHeld(N).mosaic.outputs[0]?.pos.x, readHeld(N).edgeFusion.mode]).toEqual([1720, basic]);
  expect(outputQuestionAtom.get()).toBeUndefined();

  const hand = createHand(overlapSection.setting, seams());
  const isBarred = () => seams().some(overlapSection.setting.findObstacle);
  for (const end of [() => hand.move(() => ({ value: 400 })), hand.release]) {
    await setEdgeFusionEnable(WALL, on);
    await expect.poll(isBarred).toBe(false);
    expect(hand.move(() => ({ value: 300 }))).toBe(true);
    await setEdgeFusionEnable(WALL, off);
    await expect.poll(isBarred).toBe(true);
    const before = readHeld(N).mosaic.outputs;
    end();
    expect(outputPreviewAtom.get()).toBeUndefined();
    await untilLaidOut(WALL);
    expect(readHeld(N).mosaic.outputs, 'the blending was switched off under the hand').toEqual(before);
  }
});

test('the basic mode is refused for an irregular screen, which can be blended in the advanced one', async () => {
  const { screen, toasts, readHeld } = await startWall();
  expect(await changeEdgeFusionMode(CORNER, basic)).toBe(false);
  expect(toasts.at(-1)).toContain('irregularly shaped');
  expect(await setEdgeFusionEnable(CORNER, on)).toBe(true);
  expect(readHeld(N, CORNER).edgeFusion).toEqual({ enable: on, mode: advanced });

  const shares = listShares(screen());
  for (const mode of [advanced, basic]) await blendingSwitchSection.setting.set(shares, (now) => ({ ...now, mode }));
  expect(readHeld(M).edgeFusion).toEqual({ enable: off, mode: basic });
});

test('bezels spread the outputs, need a grid, exclude blending, and differ where one device differs', async () => {
  const { screen, readHeld, service, toasts } = await startWall();
  const shares = (guid = WALL) => listShares(screen(guid));
  const { setting } = bezelSection;
  expect(readSwitch(bezelSection, shares(CORNER))?.obstacle).toBe('screen-edges-no-grid');
  expect(await setting.set(shares(), (edge) => ({ ...edge, enable: on, width: 20 }))).toBe(true);
  await expect.poll(() => screen().mosaic.window.width).toBe(3860);
  expect(await setEdgeFusionEnable(WALL, on)).toBe(false);
  expect(toasts.at(-1)).toContain('bezel compensation');

  service.cause(N, 'screenEdges', { guid: WALL, edge: { width: 7 } });
  await expect.poll(() => readField(bezelSection, shares(), 'width')?.mixed).toBe(true);
  service.faults.add({ kind: 'refusal', code: 8210, endpoint: 'POST vexhub/screen/edge', times: 1 });
  expect(await setting.set(shares(), (edge) => ({ ...edge, enable: off }))).toBe(false);
  expect([readSwitch(bezelSection, shares())?.value, readHeld(M).edge.enable]).toEqual([true, on]);
  expect(useScreenStore.getState().isSettingEdgeCompensation).toBe(false);
});

test('a drag of bezels draws their gaps, also when these were switched on after the screen was selected', async () => {
  const { screen } = await startWall();
  const shares = listShares(screen());
  const { setting } = bezelSection;
  expect(await setting.set(shares, (edge) => ({ ...edge, enable: on, width: 20 }))).toBe(true);
  await expect.poll(() => screen().mosaic.window.width).toBe(3860);
  const gesture = setting.begin(shares);
  gesture.move((edge) => ({ ...edge, height: 30 }));
  const drawn = outputPreviewAtom.get()?.change(screen().mosaic.outputs) ?? [];
  expect([...new Set(drawn.flatMap(({ pos: { x, y } }) => [`x ${x}`, `y ${y}`]))].sort()).toEqual([
    'x 0',
    'x 1940',
    'y 0',
    'y 1110',
  ]);
  gesture.cancel();
});

test('a screen with one output left can be blended, and loses the bezels that it had', async () => {
  const { screen, readHeld, service } = await startWall();
  const shares = () => listShares(screen());
  const setBezels = (enable: OnOff) => bezelSection.setting.set(shares(), (edge) => ({ ...edge, enable, width: 20 }));
  expect(await setBezels(on)).toBe(true);
  // The devices make room for the bezels, and tell that after their answer.
  await expect
    .poll(() => Math.max(...screen().deviceList.map(({ screenInfo }) => screenInfo.mosaic.window.x)))
    .toBe(1940);
  const [first, ...others] = screen().mosaic.outputs.map(bottomInterfaceKey);
  const sending = deleteOutputs(WALL, others);
  expect(readField(blendingSwitchSection, shares(), 'enable')?.obstacle).toBe('screen-lcd-edge-conflict');
  expect(await sending).toBe(true);
  selectOutputs(WALL, [first ?? expect.unreachable()]);
  expect([readSwitch(bezelSection, shares())?.obstacle, readField(bezelSection, shares(), 'width')?.obstacle]).toEqual([
    undefined,
    'screen-edges-one-output',
  ]);
  expect(await setBezels(off)).toBe(true);
  expect([readHeld(M).edge.enable, readSwitch(bezelSection, shares())?.obstacle]).toEqual([
    off,
    'screen-edges-one-output',
  ]);
  expect(await setEdgeFusionEnable(WALL, on)).toBe(true);

  // When blending and bezels are both on, whoever did that, each can be switched off again.
  for (const sn of [M, N]) service.cause(sn, 'screenEdges', { guid: WALL, edge: { enable: on } });
  await expect.poll(() => shares().map(({ edge }) => edge.enable)).toEqual([on, on]);
  expect(readSwitch(bezelSection, shares())?.obstacle).toBeUndefined();
  expect(await setEdgeFusionEnable(WALL, off)).toBe(true);
});

test('bezels need a second output, also where the devices cannot blend', async () => {
  const { screen } = await startWall();
  const { mosaic, ...wall } = { ...screen(), type: ScreenType.AUX };
  const offers = (count: number) =>
    hasEdgeSettings({ ...wall, mosaic: { ...mosaic, outputs: mosaic.outputs.slice(0, count) } });
  expect([supportsFusion(wall), offers(2), offers(1)]).toEqual([false, true, false]);
  expect(hasEdgeSettings({ ...wall, mosaic, type: ScreenType.LED })).toBe(false);
});

test('the blending waits for a layout that is on its way', async () => {
  const { screen } = await startWall();
  const readObstacle = () => readField(blendingSwitchSection, listShares(screen()), 'enable')?.obstacle;
  const sending = deleteOutputs(WALL, screen().mosaic.outputs.slice(2).map(bottomInterfaceKey));
  expect(readObstacle()).toBe('output-editor-sending');
  await sending;
  expect(readObstacle()).toBeUndefined();
});

test('a feather that is set while layouts are on their way is not lost', async () => {
  const { screen, readHeld } = await startWall();
  await setEdgeFusionEnable(WALL, on);
  const { setting } = seamFeatherSection;
  const borders = listSeamBorders(screen(), EdgeSide.left);
  const seams = [{ ...screen(), side: EdgeSide.left }];
  const changes = [100, 200].map((value) => overlapSection.setting.set(seams, () => ({ value })));
  const drag = setting.begin(borders);
  drag.move((feather) => ({ ...feather, gamma: 33 }));
  changes.push(
    drag.end(),
    setting.set(borders, (feather) => ({ ...feather, enable: on })),
  );
  expect(await Promise.all(changes)).toEqual(Array(4).fill(true));
  const held = [M, N].flatMap((sn) => readHeld(sn).mosaic.outputs.flatMap(({ feather }) => feather));
  expect(held).toMatchObject(Array(4).fill({ enable: on, gamma: 33 }));
  await expect.poll(() => screen().mosaic.outputs.flatMap(({ feather }) => feather)).toEqual(held);
});

test('bezels that are switched on while layouts are on their way keep their gaps', async () => {
  const { screen, readHeld } = await startWall();
  const moveDown = (outputs: Outputs) => outputs.map((one) => ({ ...one, pos: { ...one.pos, y: one.pos.y + 10 } }));
  const changes = [changeOutputs(WALL, moveDown), changeOutputs(WALL, moveDown)];
  changes.push(bezelSection.setting.set(listShares(screen()), (edge) => ({ ...edge, enable: on, width: 120 })));
  expect(await Promise.all(changes)).toEqual([true, true, true]);
  const columns = [M, N].flatMap((sn) => readHeld(sn).mosaic.outputs.map(({ pos }) => pos.x));
  expect([...new Set(columns)]).toEqual([0, 2040]);
});

test('a mark of the overlap that never had a colour gets the one that its device proposes', async () => {
  const { other, readHeld, screen } = await startWall();
  await setEdgeFusionEnable(WALL, on);
  const color = { R: 0, G: 0, B: 0 };
  other('POST vexhub/screen/edge-fusion-flag', { body: [{ guid: WALL, enable: off, color }] });
  await expect.poll(() => readShare(screen())?.edgeFusionFlag.color).toEqual(color);
  await edgeMarkSection.setting.set(listShares(screen()), (mark) => ({ ...mark, enable: on }));
  expect(readHeld(M).edgeFusionFlag).toEqual({ enable: on, color: { R: 255, G: 0, B: 0 } });
});

test('a device that can blend but not mark the overlap offers no mark', async () => {
  const { screen } = await startWall();
  const readOffered = () => readSwitch(edgeMarkSection, listShares(screen()))?.labelId;
  expect([readOffered(), readField(edgeMarkSection, listShares(screen()), 'color')?.default]).toEqual([
    'edge-blend-mark',
    { R: 255, G: 0, B: 0 },
  ]);
  const fusion = '<ProjectionFusion Support="1"><EdgeColorFlag Support="0"/></ProjectionFusion>';
  const document = `<Device><Screens><Screen><Features>${fusion}</Features></Screen></Screens></Device>`;
  for (const sn of [M, N]) {
    deviceManager.changeDeviceSection(sn, DeviceStoreKey.xml, () => describedBy({ 'device/screen_2.xml': document }));
  }
  expect(readOffered()).toBeUndefined();
});

test('a feather goes from a side that has become an outer edge, as soon as the seams are feathered', async () => {
  const { screen, readHeld, other } = await startWall();
  await setEdgeFusionEnable(WALL, on);
  const feather = [{ type: EdgeSide.left, enable: on, gamma: 22, width: 50 }];
  const mosaicList = [{ sn: M, mosaic: { outputs: [{ interfaceId: 105, feather }] } }];
  other('PUT vexhub/screen/mosaic/feather', { body: [{ guid: WALL, mosaicList }] });
  const readSides = () => screen().mosaic.outputs[0]?.feather.map(({ type }) => type);
  await expect.poll(readSides).toEqual([EdgeSide.left]);

  const borders = listSeamBorders(screen(), EdgeSide.left);
  expect(await seamFeatherSection.setting.set(borders, (now) => ({ ...now, enable: on }))).toBe(true);
  expect(readHeld(M).mosaic.outputs[0]?.feather.map(({ type }) => type)).toEqual([EdgeSide.right]);
  await expect.poll(readSides).toEqual([EdgeSide.right]);
});

test('the drag of an area ends without a request when another console removes its output', async () => {
  const { screen, other, service, toasts } = await startWall();
  await setEdgeFusionEnable(WALL, on);
  await changeEdgeFusionMode(WALL, advanced);
  const [output] = screen().mosaic.outputs;
  const gesture = areaSetting.begin([toAreaSpot(screen(), output ?? expect.unreachable(), 0)]);
  const share = screen();
  const mosaicList = [M, N].map((sn) => ({
    sn,
    mosaic: { ...share.mosaic, outputs: share.mosaic.outputs.filter((one) => one.sn === sn && one !== output) },
  }));
  other('PUT vexhub/screen/mosaic', {
    body: [{ guid: WALL, screenIdObj: readShare(share)?.screenIdObj ?? expect.unreachable(), mosaicList }],
  });
  await expect.poll(() => screen().mosaic.outputs.length).toBe(3);
  // If a request were sent, it would meet this refusal, and the operator would be told.
  service.faults.add({ kind: 'refusal', code: 8210, endpoint: 'PUT vexhub/screen/mosaic/feather', times: 1 });
  expect(gesture.move((area) => ({ ...area, x: 10 }))).toBe(false);
  await gesture.end();
  expect([toasts, service.faults.take('PUT vexhub/screen/mosaic/feather', undefined)?.kind]).toEqual([[], 'refusal']);
});

test('the gaps follow the slider before the devices answer, and go back when a live background is in the way', async () => {
  const { screen, readHeld, service, toasts } = await startWall();
  const shares = () => listShares(screen());
  const readGap = () => {
    const outputs = outputPreviewAtom.get()?.change(screen().mosaic.outputs) ?? screen().mosaic.outputs;
    return Math.max(...outputs.map(({ pos }) => pos.x)) - 1920;
  };
  await bezelSection.setting.set(shares(), (edge) => ({ ...edge, enable: on, width: 20 }));
  await expect.poll(readGap).toBe(20);
  service.faults.add({ kind: 'verdict', state: 7, endpoint: 'POST vexhub/system/auxiliary/assess/screen-edge' });
  const gesture = bezelSection.setting.begin(shares());
  gesture.move((edge) => ({ ...edge, width: 90 }));
  expect([readGap(), readHeld(M).edge.width]).toEqual([90, 20]);
  expect(await gesture.end()).toBe(false);
  expect([readGap(), readShare(screen())?.edge.width, toasts.at(-1)]).toEqual([
    20,
    20,
    expect.stringContaining('live BKG'),
  ]);

  // The hand may be on the slider again before the answer comes.
  const earlier = bezelSection.setting.begin(shares());
  earlier.move((edge) => ({ ...edge, width: 90 }));
  const ended = earlier.end();
  bezelSection.setting.begin(shares()).move((edge) => ({ ...edge, width: 40 }));
  await ended;
  expect(readGap()).toBe(40);
});

test('only the selected outputs that their device can turn are rotated', async () => {
  const { screen, readHeld, toasts, other } = await startWall();
  const presetTiming = toTiming({ width: 4160, height: 1080, frame: 30 });
  other('PUT interface/preset-timing', { sn: N, body: [{ interfaceId: 102, presetTiming }] });
  await expect.poll(() => screen(CORNER).mosaic.outputs[1]?.pos.width).toBe(4160);
  selectOutputs(CORNER, screen(CORNER).mosaic.outputs.slice(0, 2).map(bottomInterfaceKey));
  const selected = () => useScreenStore.getState().selectInterfaces;
  const { setting } = outputRotationSection;
  await setting.set(selected(), (rotate) => ({ ...rotate, enable: on, angle: 90 }));
  expect(readHeld(N, CORNER).mosaic.outputs.map(({ rotate, pos }) => [rotate?.enable, pos.width])).toEqual([
    [on, 1080],
    [off, 4160],
    [off, 1920],
  ]);
  expect(toasts).toMatchObject([expect.stringContaining('4096')]);

  // The form hands in the outputs as they were selected. They have changed since.
  const [first] = screen(CORNER).mosaic.outputs;
  const before = selected();
  await setting.set(before, (rotate) => ({ ...rotate, angle: 180 }));
  await setting.set(before, (rotate) => ({ ...rotate, enable: off }));
  expect(readHeld(N, CORNER).mosaic.outputs[0]).toMatchObject({
    rotate: { enable: off, angle: 180 },
    pos: { x: 0, y: 0, width: 1920, height: 1080 },
    interfaceId: first?.interfaceId,
  });
});
