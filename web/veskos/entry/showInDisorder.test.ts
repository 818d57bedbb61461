import { setTimeout as sleep } from 'node:timers/promises';
import { expect, test, vi } from 'vitest';
import { createRandom } from '../../../simulator/createRandom';
import type { SimulatedService } from '../../../simulator/SimulatedService';
import { startLivePresets } from '../../../tests/support/livePresets';
import {
  createLots,
  isMadeScreen,
  type Lots,
  listOtherSteps,
  SHORT_FADE,
  type Steps,
} from '../../../tests/support/randomShow';
import { A, B, MAIN } from '../../../tests/support/showBench';
import { deviceManager } from '../device/core/DeviceManager';
import { getScreenLayers } from '../device/layerRules/layerLookup';
import { RegionFlag } from '../foundation/enums/deviceData';
import { ScreenLoadingType } from '../foundation/enums/screen';
import { DeviceStoreKey } from '../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo, readDeviceScreenList } from '../foundation/stores/readDeviceSections';
import { activateScreen } from '../layers/actions/activateScreen';
import { layerDispatcher } from '../layers/actions/layerDispatcher';
import { sendLayerWindowChange } from '../layers/actions/layerWindows';
import { dropSourceOnScreen } from '../layers/drop/dropSource';
import type { EditorLayer } from '../layers/editorTypes';
import { undoLayerEdit } from '../layers/history/layerHistory';
import { useEditorStore } from '../layers/layerEditorStore';
import { presetsAtom } from '../scenes/list/presets';
import { loadPresetFromList } from '../scenes/load/loadPresetFromList';
import { isLoadingToAir } from '../scenes/load/PresetLoad';
import { createPresetForm } from '../scenes/save/presetForm';
import { savePreset } from '../scenes/save/savePreset';
import { applyScreenFreeze, applyScreenFtb } from '../scenes/switching/holdScreens';
import { moveTBar } from '../scenes/switching/moveTBar';
import { cutScreens, takeWithProjectEffect } from '../scenes/switching/switchScreens';
import { listTurns, type Turn } from '../scenes/switching/Turn';
import { transitionsAtom } from '../scenes/switching/transitions';
import { createScreen } from '../screens/lifecycle/createScreen';
import { deleteScreens } from '../screens/lifecycle/deleteScreens';
import { renameScreen } from '../screens/lifecycle/renameScreen';
import { selectScreensForEdit } from '../screens/model/screenSelection';
import { changeOutputs } from '../screens/mosaic/changeOutputs';
import { useScreenStore } from '../screens/stores/screenStore';

vi.mock('../foundation/logging/logger');

const { PGM, PVW } = RegionFlag;
const PREVIEW = { guid: MAIN, sceneType: PVW };
const MAX_DELAY_MS = 600;
const STEP_COUNT = 80;

/** The requests that may change the programme. Each names the steps of which one must have caused it. */
const STEPS_BY_AIR_REQUEST: Record<string, string> = {
  'POST vexhub/screen/cut': 'cut',
  'POST vexhub/screen/take': 'take',
  'POST vexhub/screen/tbar': 'tbar',
  'POST vexhub/preset/apply': 'load',
  'POST vexhub/screen/freeze': 'freeze',
  'POST vexhub/screen/ftb': 'black',
  'PUT vexhub/screen/mosaic': 'mosaic',
};

function listOwnSteps(lots: Lots): Steps {
  const onLayer = (act: (layer: EditorLayer) => unknown) => () => {
    activateScreen(PREVIEW);
    const layer = lots.pick(
      getScreenLayers(MAIN, useEditorStore.getState().layerList, [PVW]).filter(({ enable }) => enable),
    );
    if (!layer) return;
    layerDispatcher({ type: 'layerSelect', params: { selectedLayerIds: [{ sn: layer.sn, id: layer.layerId }] } });
    return act(layer);
  };
  function drop(sn: string, layer?: EditorLayer) {
    const source = { sn, ...lots.source(), name: '', width: 1920, height: 1080 };
    const point = layer?.window ?? lots.window(sn);
    return dropSourceOnScreen(source, { ...PREVIEW, point, layer: layer && { sn, id: layer.layerId } });
  }
  return {
    create: () => drop(lots.device()),
    source: onLayer((layer) => drop(layer.sn, layer)),
    move: onLayer(async ({ sn, layerId }) => {
      for (const phase of ['move', 'move', 'stop'] as const) {
        sendLayerWindowChange({ phase, data: [{ sn, layerId, window: lots.window(sn) }] });
        await sleep(10);
      }
    }),
    order: onLayer(() => layerDispatcher({ type: 'layerZOrder', params: lots.order() })),
    delete: onLayer(() => layerDispatcher({ type: 'layerDelete' })),
    undo: undoLayerEdit,
    save: () => savePreset({ ...createPresetForm(undefined), name: lots.name() }, {}),
    load() {
      useEditorStore.setState({ loadToState: lots.region() });
      return loadPresetFromList(lots.pick(presetsAtom.get())?.serial ?? 1);
    },
    cut: cutScreens,
    take: takeWithProjectEffect,
    tbar: () => moveTBar({ from: useEditorStore.getState().tbarPercent, to: lots.pick([0, 60, 100, 100]) ?? 0 }),
    freeze: () => applyScreenFreeze(lots.onOff()),
    black: () => applyScreenFtb(lots.onOff()),
    mosaic() {
      const y = lots.below(50) * 2;
      return changeOutputs(MAIN, (outputs) => outputs.map((output) => ({ ...output, pos: { ...output.pos, y } })));
    },
    createScreen: () => createScreen({ kind: 'screen', name: lots.name(), members: [A, B] }),
    renameScreen: () => renameScreen(MAIN, `Main ${lots.below(1000)}`),
    deleteScreen: () =>
      deleteScreens([lots.pick(useScreenStore.getState().allScreen.filter(isMadeScreen))?.guid ?? '']),
  };
}

/** Gives the page's requests that have changed the programme, or may have, without a step that asks for it. */
function watchAir(service: SimulatedService, unusedSteps: string[]): string[] {
  const surprises: string[] = [];
  const readAir = () =>
    JSON.stringify(
      [A, B].map((sn) =>
        service.state.devices[sn]?.layerList
          .filter(({ enable, layerIdObj }) => enable && layerIdObj.screenGuid === MAIN && layerIdObj.sceneType === PGM)
          .map(({ layerId, window, zorder, source }) => [layerId, window, zorder, source.general.sourceId]),
      ),
    );
  const carryOut = service.carryOut.bind(service);
  service.carryOut = (command, isLost) => {
    const before = readAir();
    const reply = carryOut(command, isLost);
    if (command.headers.source === 'other') return reply;
    const step = STEPS_BY_AIR_REQUEST[command.name];
    if (step && unusedSteps.includes(step)) unusedSteps.splice(unusedSteps.indexOf(step), 1);
    else if (step || readAir() !== before) surprises.push(command.name);
    return reply;
  };
  return surprises;
}

const isTBar = ({ kind }: Turn) => kind === ScreenLoadingType.tbar;

const sortBy = <Item>(items: readonly Item[] = [], field: keyof Item) =>
  items.toSorted((a, b) => Number(a[field]) - Number(b[field]));

test.each([1, 2, 29])(
  'two consoles and reports in disorder, seed %i: the page ends as the devices are',
  { timeout: 90_000 },
  async (seed) => {
    const live = await startLivePresets();
    const { service, device, other } = live;
    const lots = createLots(createRandom(seed));
    const [own, others] = [listOwnSteps(lots), listOtherSteps(live, lots)];
    const unusedSteps: string[] = [];
    const surprises = watchAir(service, unusedSteps);
    let changedAtMs = 0;
    service.watch(() => (changedAtMs = performance.now()));
    service.faults.add({ kind: 'disorder', seed, maxDelayMs: MAX_DELAY_MS, twicePercent: 25, lostPercent: 15 });

    const running: unknown[] = [];
    for (let count = 0; count < STEP_COUNT; count++) {
      selectScreensForEdit([MAIN]);
      useEditorStore.setState({ switchEffect: SHORT_FADE });
      const steps = lots.below(3) ? own : others;
      const name = lots.step(steps);
      // In most cases the operator waits for a switch to end, as the page refuses many steps until then.
      if (lots.below(4) > 0) await vi.waitUntil(() => listTurns().every(isTBar), { timeout: 20_000 });
      if (steps === own) unusedSteps.push(name);
      running.push(steps[name]?.());
      await sleep(lots.below(80));
    }
    await Promise.all(running);

    await vi.waitFor(
      () => {
        expect(performance.now() - changedAtMs, 'reports are on their way').toBeGreaterThan(MAX_DELAY_MS + 100);
        const editor = useEditorStore.getState();
        for (const sn of [A, B]) {
          const { baseInfo, screenList, layerList } = device(sn);
          expect(readDeviceBaseInfo(sn)?.status).toBe(baseInfo.status);
          const layers = editor.layerList.filter((layer) => layer.sn === sn);
          expect(sortBy(layers, 'layerId')).toEqual(sortBy(layerList, 'layerId').map((layer) => ({ ...layer, sn })));
          expect(readDeviceScreenList(sn)).toEqual(other('GET screen/detail', { sn }).list);
          expect(deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.presetList)).toEqual(
            other('GET preset', { sn }).list,
          );
          const body = screenList.map(({ screenId }) => ({ screenId }));
          expect(deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.screenResources)).toEqual(
            other('PUT screen/resource-layer', { sn, body }),
          );
        }
        const tbarPercent = live.readTbar();
        expect([editor.tbarPercent, isLoadingToAir()]).toEqual([tbarPercent, false]);
        if (tbarPercent === 0) expect([editor.screenBlockList, transitionsAtom.get()]).toEqual([[], {}]);
        expect(useScreenStore.getState().mosaicDrafts).toEqual({});
        expect(presetsAtom.get().flatMap(({ sceneInfoList }) => sceneInfoList.filter(({ detail }) => !detail))).toEqual(
          [],
        );
      },
      { timeout: 20_000, interval: 200 },
    );
    expect(surprises).toEqual([]);
  },
);
