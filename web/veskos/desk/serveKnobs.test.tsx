import { nameLayer } from '../layers/actions/layerRefs';
import '../../../tests/support/drawnInProcess';
import { act, cleanup, render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { keyOf, select, shown } from '../../../tests/support/liveLayers';
import { startLiveSwitching } from '../../../tests/support/liveSwitching';
import { A, MAIN } from '../../../tests/support/showBench';
import { SettingSection } from '../../kit/form/SettingSection';
import { controlMoves, freeControls, holdControls } from '../device/settings/deskControls';
import { KnobScope } from '../device/settings/KnobScope';
import { ConsoleFunctionType, KnobPushRodIndex, UiContextArea } from '../foundation/enums/desk';
import { ConfigAddType } from '../foundation/enums/deskConfig';
import { RegionFlag } from '../foundation/enums/deviceData';
import { LayerAspectRatio } from '../foundation/enums/layer';
import { OnOff } from '../foundation/enums/screen';
import { LAYER_WINDOW_BOUNDS } from '../foundation/tables/canvasLimits';
import { activateScreen } from '../layers/actions/activateScreen';
import { selectLayers } from '../layers/actions/selectLayers';
import { borderSection } from '../layers/attributes/borderSection';
import { maskSection } from '../layers/attributes/maskSection';
import { undoLayerEdit } from '../layers/history/layerHistory';
import { useEditorStore } from '../layers/layerEditorStore';
import { findActiveBackground } from '../layers/lookups/findActiveBackground';
import { findToolObstacles } from '../layers/placement/toolbarState';
import { PageMessageKind, type TimedMove, WorkerCustomTag } from '../worker/protocol';
import { PositionFields } from '../workspace/attributes/PositionFields';
import { useBizModelStore } from './stores/bizModelStore';
import { useConsoleConfigStore } from './stores/consoleConfigStore';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

const CONFIDENCE = `${A}-3`;

afterEach(cleanup);

/** A configuration with the widths of the border on the knobs, in place of those of a layer's place. */
const onKnobs = {
  ...borderSection,
  fields: borderSection.fields.flatMap((field) =>
    field.path === 'size.hWidth' || field.path === 'size.vWidth'
      ? { ...field, knob: { unique: field.path === 'size.hWidth' ? 'x' : 'y' } }
      : [],
  ),
};

function Borders({ section = borderSection }) {
  const layers = useEditorStore((state) => state.selectedLayerData);
  return (
    <KnobScope
      type={ConsoleFunctionType.layerParamAdjustment}
      preConditions={[UiContextArea.edit, UiContextArea.layerAttrBase]}
    >
      <SettingSection section={section} things={layers} />
    </KnobScope>
  );
}

/** Starts with the borders of "Keynote" on A and "Panel" on B open, and the desk connected. */
async function startBorders(section = borderSection) {
  const live = await startLiveSwitching();
  const { desk, other } = live;
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PVW });
  const layers = ['Keynote', 'Panel'].map(shown);
  layers.forEach(({ sn, layerId }, at) => {
    const border = { enable: OnOff.on, size: { hWidth: 20 + at * 30 } };
    other('PUT layers/border', { sn, body: [{ layerId, border }] });
  });
  await expect.poll(() => ['Keynote', 'Panel'].map((name) => shown(name).border.enable)).toEqual([1, 1]);
  select('Keynote', 'Panel');
  const view = render(<Borders section={section} />);
  desk.connect();
  const readBound = () => [...desk.read().faders, ...desk.read().knobs].flatMap(({ boundTo }) => boundTo ?? []);
  await expect.poll(readBound).toEqual(section === borderSection ? ['borerWidth', 'borerHeight'] : ['x', 'y']);
  const readSizes = () =>
    layers.map(({ sn, layerId }) => live.device(sn).layerList.find((one) => one.layerId === layerId)?.border.size);
  return { ...live, readSizes, view };
}

test('TAKE right after a fader airs its last value on both devices', async () => {
  const { desk, readSizes, readSent } = await startBorders();
  act(() => {
    for (const percent of [10, 30, 50]) desk.pushFader(1, percent);
    desk.press('functions', 'TAKE');
  });
  await expect.poll(() => readSent('POST vexhub/screen/take')).toHaveLength(1);
  expect(readSizes()).toMatchObject([{ hWidth: 128 }, { hWidth: 128 }]);
});

test('what stops the mouse stops a fader, and it goes back to the true value', async () => {
  const { desk, readSizes } = await startBorders();
  const before = readSizes();
  const readFader = () => desk.read().faders[0]?.percent;
  await expect.poll(readFader).toBe(8);
  act(() => useEditorStore.setState({ screenSenseLock: true }));
  desk.pushFader(1, 60);
  await expect.poll(readFader).toBe(8);
  expect(readSizes()).toEqual(before);
});

test('a fader changes only the borders that are there, and stays where it was pushed', async () => {
  const { desk, readSizes, other } = await startBorders();
  const { sn, layerId } = shown('Panel');
  other('PUT layers/border', { sn, body: [{ layerId, border: { enable: OnOff.off, size: { hWidth: 50 } } }] });
  await expect.poll(() => shown('Panel').border.enable).toBe(OnOff.off);
  act(() => desk.pushFader(1, 60));
  await expect.poll(readSizes).toMatchObject([{ hWidth: 154 }, { hWidth: 50 }]);
  await new Promise((resolve) => setTimeout(resolve, 600));
  expect(desk.read().faders[0]?.percent).toBe(60);
});

test('two knobs at once move differing values by the same amounts', async () => {
  const { desk, readSizes } = await startBorders(onKnobs);
  for (let turn = 0; turn < 5; turn++) {
    desk.turnKnob(1, 2);
    desk.turnKnob(2, 1);
  }
  await expect.poll(readSizes).toEqual([
    { hWidth: 30, vWidth: 9 },
    { hWidth: 60, vWidth: 9 },
  ]);
});

/** Draws the place and size of the selected layers, as the panel beside the canvas has them. */
function Places({ children }: { children?: ReactNode }) {
  const screen = useEditorStore((state) => state.activatedScreenData);
  const key = useEditorStore((state) => String(state.selectedLayerData.map(({ layerId }) => layerId)));
  return (
    <KnobScope
      type={ConsoleFunctionType.layerParamAdjustment}
      preConditions={[UiContextArea.edit, UiContextArea.layerAttrBase]}
    >
      {screen && <PositionFields key={key} screen={screen} obstacles={findToolObstacles()} />}
      {children}
    </KnobScope>
  );
}

test('two faders close a mask together, also where lengths have physical units', async () => {
  const { desk, device, send } = await startLiveSwitching();
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PVW });
  const { sn, layerId, mask } = shown('Keynote');
  send(sn, 'PUT layers/mask', [{ layerId, mask: { ...mask, enable: OnOff.on } }]);
  await expect.poll(() => shown('Keynote').mask.enable).toBe(OnOff.on);
  const physicalSize = { enable: OnOff.on, width: 0, height: 0, scale: { width: 0.5, height: 0.5 } };
  useEditorStore.setState(({ screenListModel }) => ({
    screenListModel: screenListModel.map((screen) => ({ ...screen, physicalSize })),
  }));
  select('Keynote');
  render(
    <Places>
      <SettingSection section={maskSection} things={[shown('Keynote')]} />
    </Places>,
  );
  desk.connect();
  await expect.poll(() => desk.read().faders[2]?.boundTo).toBe('maskTop');
  const readEdges = () => {
    const held = device(sn).layerList.find((one) => one.layerId === layerId)?.mask;
    return [held?.top, held?.buttom];
  };
  act(() => desk.pushFader(3, 50));
  await expect.poll(readEdges).toEqual([450, 0]);
  // The lower edge has half of what the upper one leaves.
  act(() => {
    desk.pushFader(3, 51);
    desk.pushFader(4, 50);
  });
  await expect.poll(readEdges).toEqual([458, 220]);
});

test('place and size of layers lie on the knobs, and two of them may turn at once', async () => {
  const { desk, device } = await startLiveSwitching();
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PVW });
  const layers = ['Keynote', 'Panel'].map(shown);
  const readHeld = () =>
    layers.map(({ sn, layerId }) => device(sn).layerList.find((one) => one.layerId === layerId)?.window);
  const before = readHeld();
  select('Keynote', 'Panel');
  const { container } = render(<Places />);
  desk.connect();
  const readMarks = () => container.querySelectorAll('.fenn-binding-badge').length;
  await expect.poll(readMarks).toBe(4);
  expect(desk.read().knobs.map(({ boundTo }) => boundTo)).toEqual(['x', 'y', 'width', 'height']);

  for (let step = 0; step < 5; step++) {
    desk.turnKnob(1, 2);
    desk.turnKnob(3, -1);
  }
  await expect
    .poll(readHeld)
    .toEqual(before.map((window) => window && { ...window, x: window.x + 10, width: window.width - 5 }));
  // The undo comes when the knobs have hardly come to rest.
  expect(await undoLayerEdit()).toBe(true);
  expect(readHeld()).toEqual(before);

  const id = layers.map(nameLayer);
  act(() => controlMoves.emit('move', { id, realValue: { unique: 'x', value: 1e7 }, fieldsAttrs: [] }));
  const rightEdge = () => Math.max(...readHeld().map((window) => (window ? window.x + window.width : 0)));
  await expect.poll(rightEdge).toBe(LAYER_WINDOW_BOUNDS.maxx / 2);
});

test('the knobs are free while only a background is selected, which has no place of its own', async () => {
  const { desk } = await startLiveSwitching();
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PVW });
  select('Keynote');
  const { container } = render(<Places />);
  desk.connect();
  const read = () => [
    desk.read().knobs.flatMap(({ boundTo }) => boundTo ?? []),
    container.querySelectorAll('.fenn-binding-badge').length,
  ];
  const ofLayer = [['x', 'y', 'width', 'height'], 4];
  await expect.poll(read).toEqual(ofLayer);
  const background = findActiveBackground(useEditorStore.getState()) ?? expect.unreachable();
  act(() => selectLayers([keyOf(background)]));
  expect(useEditorStore.getState().selectedLayerData).toEqual([background]);
  await expect.poll(read).toEqual([[], 0]);
  act(() => select('Keynote'));
  await expect.poll(read).toEqual(ofLayer);
});

test('a knob that was turned before a click moves the layer that was selected then, though the click comes first', async () => {
  const { desk, postToPage } = await startLiveSwitching();
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PVW });
  const readPlaces = () => ['Keynote', 'Presenter'].map((name) => shown(name).window.x);
  const [keynote = 0, presenter] = readPlaces();
  select('Keynote');
  render(<Places />);
  desk.connect();
  await expect.poll(() => desk.read().knobs[0]?.boundTo).toBe('x');
  const movedAtMs = Date.now();
  const id = [nameLayer(shown('Keynote'))];
  vi.stubGlobal('event', { timeStamp: performance.now() + 1, view: null });
  act(() => select('Presenter'));
  vi.unstubAllGlobals();
  const extra: TimedMove = { id, realValue: { unique: 'x', value: keynote + 10 }, fieldsAttrs: [], movedAtMs };
  postToPage({ type: PageMessageKind.custom, payload: { tag: WorkerCustomTag.midiValue, data: { extra } } });
  await expect.poll(readPlaces).toEqual([keynote + 10, presenter]);
});

test('a knob moves the layer that is selected while the desk takes long to answer a binding', async () => {
  const { desk, service, readSent, toWorker } = await startLiveSwitching();
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PVW });
  const readPlaces = () => ['Keynote', 'Presenter'].map((name) => shown(name).window.x);
  const [keynote, presenter = 0] = readPlaces();
  select('Keynote');
  render(<Places />);
  desk.connect();
  await expect.poll(() => desk.read().knobs[0]?.boundTo).toBe('x');
  const endpoint = 'POST vexhub/video-station/midi/binding';
  const countBefore = readSent(endpoint).length;
  service.faults.add({ kind: 'delay', endpoint, delayMs: 2500, times: 1 });
  desk.connect();
  await expect.poll(() => readSent(endpoint).length).toBeGreaterThan(countBefore);
  toWorker.length = 0;
  act(() => select('Presenter'));
  await expect.poll(() => JSON.stringify(toWorker)).toContain(JSON.stringify([nameLayer(shown('Presenter'))]));
  act(() => desk.turnKnob(1, 10));
  await expect.poll(readPlaces).toEqual([keynote, presenter + 10]);
});

test('a knob that was turned beyond what a locked shape has room for is answered as soon as it turns back', async () => {
  const { desk, device, other } = await startLiveSwitching();
  activateScreen({ guid: CONFIDENCE, sceneType: RegionFlag.PGM });
  other('POST vexhub/screen/pgm-edit', { body: [{ screenGuid: CONFIDENCE, pgmEdit: OnOff.on }] });
  const read = () => device(A).layerList.find(({ layerIdObj }) => layerIdObj.screenGuid === CONFIDENCE);
  const { layerId, general } = read() ?? expect.unreachable();
  other('PUT layers/window', { sn: A, body: [{ layerId, window: { x: 0, y: 540, width: 640, height: 360 } }] });
  other('PUT layers/aspect-ratio', { sn: A, body: [{ layerId, aspectRatio: LayerAspectRatio.Custom, locked: 1 }] });
  await expect.poll(() => shown(general.name)).toMatchObject({ window: { y: 540 }, aspectRatio: { locked: 1 } });
  await expect.poll(() => findToolObstacles().resize).toBe('layer-tool-no-selection');
  select(general.name);
  expect(findToolObstacles().resize).toBeUndefined();
  render(<Places />);
  desk.connect();
  await expect.poll(() => desk.read().knobs[2]?.boundTo).toBe('width');
  desk.turnKnob(3, 1000);
  await expect.poll(() => read()?.window).toMatchObject({ width: 960, height: 540 });
  desk.turnKnob(3, -160);
  await expect.poll(() => read()?.window).toMatchObject({ width: 800, height: 450 });
});

test('a refused binding is asked for again, and a panel that goes leaves nothing bound', async () => {
  const { desk, service, view, killThread } = await startBorders();
  const readBound = () => desk.read().faders.flatMap(({ boundTo }) => boundTo ?? []);
  const readMarks = () => view.container.querySelectorAll('.fenn-binding-badge').length;
  await expect.poll(readMarks).toBe(2);

  const binding = 'POST vexhub/video-station/midi/binding';
  service.faults.add({ kind: 'refusal', code: 1, endpoint: binding, times: 1 });
  act(() => killThread());
  await expect.poll(readMarks).toBe(0);
  desk.connect();
  act(() => select('Keynote'));
  await expect.poll(readMarks).toBe(2);
  desk.pushFader(1, 50);

  view.unmount();
  await expect.poll(readBound).toEqual([]);
  expect(desk.read().faders[0]?.percent).toBe(0);
});

test.each([0, 1])('a desk that has started anew is bound again, also after %i refusals', async (times) => {
  const { desk, other, service } = await startBorders();
  const endpoint = 'POST vexhub/video-station/midi/binding';
  const readBound = () => desk.read().faders.flatMap(({ boundTo }) => boundTo ?? []);
  const before = readBound();
  other(endpoint, { body: { attributes: [] } });
  expect(readBound()).toEqual([]);
  if (times) service.faults.add({ kind: 'refusal', code: 1, endpoint, times });
  desk.connect();
  await expect.poll(readBound).toEqual(before);
});

test('a view that frees all controls leaves the next panel to bind its own', async () => {
  const { desk, other, view } = await startBorders();
  const readBound = () => desk.read().faders.flatMap(({ boundTo }) => boundTo ?? []);
  const before = readBound();
  other('POST vexhub/video-station/midi/binding', { body: { attributes: [] } });
  expect(readBound()).toEqual([]);
  // The next panel comes as the view goes, and wants the controls that were bound last.
  view.unmount();
  freeControls();
  render(<Borders section={borderSection} />);
  await expect.poll(readBound).toEqual(before);

  cleanup();
  freeControls();
  await expect.poll(readBound).toEqual([]);
});

test('while another view holds the controls nothing is bound, and then the open panel is bound again', async () => {
  const { desk, other, readSent } = await startBorders();
  const binding = 'POST vexhub/video-station/midi/binding';
  const readBound = () => desk.read().faders.flatMap(({ boundTo }) => boundTo ?? []);
  const before = readBound();
  const release = holdControls();
  await expect.poll(() => useBizModelStore.getState().bindingResult).toEqual([]);
  other(binding, { body: { attributes: [{ unique: 'sider-1', type: 2, index: KnobPushRodIndex.pushRod1 }] } });
  const countBefore = readSent(binding).length;
  act(() => select('Keynote'));
  desk.connect();
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect([readBound(), readSent(binding).length]).toEqual([['sider-1'], countBefore]);
  release();
  await expect.poll(readBound).toEqual(before);
});

test('a saved change of the configuration in use binds the open panel anew', async () => {
  const { desk, other, service, readSent } = await startBorders();
  // At its start the page names the desk's model together with the configuration that it has found in use.
  await expect.poll(() => readSent('PUT vexhub/video-station/key/active-custom-config')).toHaveLength(1);
  const { deviceModel, areaList, customBinds } = useConsoleConfigStore.getState().activeConfig ?? expect.unreachable();
  const content = { deviceModel, areaList, configName: 'Borders' };
  other('POST vexhub/video-station/key/custom', { body: { ...content, customBinds, addType: ConfigAddType.create } });
  const configID = service.state.desk.configs.at(-1)?.configID ?? 0;
  other('PUT vexhub/video-station/key/active-custom-config', { body: { configID, deviceModel } });
  const readFaders = () => desk.read().faders.map(({ boundTo }) => boundTo);
  await expect.poll(() => readFaders().filter(Boolean)).toEqual([]);

  const width = { event: 410, midiPreCondition: UiContextArea.layerAttrBase };
  const changed = customBinds.map((bind) => ({
    ...bind,
    bindEventList: bind.midiIndex === KnobPushRodIndex.pushRod4 ? [width] : [],
  }));
  other('PUT vexhub/video-station/key/custom', { body: { ...content, configID, customBinds: changed } });
  await expect.poll(() => readFaders()[3]).toBe('borerWidth');
});
