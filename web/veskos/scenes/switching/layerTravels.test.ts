import { expect, test, vi } from 'vitest';
import { Seeded, startLivePresets } from '../../../../tests/support/livePresets';
import { startLiveSwitching } from '../../../../tests/support/liveSwitching';
import { A, MAIN } from '../../../../tests/support/showBench';
import { getScreenLayers } from '../../device/layerRules/layerLookup';
import { AssessResultCode, LayerResourceDisplayState, RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { AssessCheckResult, LayerSourceType } from '../../foundation/enums/source';
import type { LayerRecord } from '../../foundation/types/layer';
import { type AssessRequest, type AssessResult, toAssessResult } from '../../layers/assess/assessResult';
import * as askPlugin from '../../layers/assess/context/askPlugin';
import { getLayerNumericId } from '../../layers/assess/layerReading';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import { loadPresetFromList } from '../load/loadPresetFromList';
import { buildTakeAssessInput, planTravels } from './layerTravels';
import { takeWithProjectEffect } from './switchScreens';
import { buildTargetSceneLayers } from './takePictures';
import { getTravelWindow, type ScreenTransition, transitionsAtom } from './transitions';

function recordPictures() {
  const pictures: ScreenTransition[] = [];
  transitionsAtom.subscribe(({ [MAIN]: picture }) => picture && pictures.push(picture));
  return pictures;
}

const nameTravels = ({ travels = [], incoming }: ScreenTransition) =>
  travels.map(({ sn, toId }) => incoming.find((layer) => layer.sn === sn && layer.layerId === toId)?.general.name);

/** A plug-in that finds no room for any layer with this name. */
function judgeWithout(name: string) {
  const judge = async ({ layers }: AssessRequest) => ({
    code: AssessResultCode.success,
    message: 'ok',
    data: {
      state: AssessCheckResult.pass,
      interfaces: [],
      layers: layers.map((layer) => ({
        layerId: getLayerNumericId(layer),
        state:
          layer.general?.name === name ? LayerResourceDisplayState.noResource : LayerResourceDisplayState.haveResource,
        interfaces: [],
      })),
    },
  });
  vi.spyOn(askPlugin, 'runLayerAssess').mockImplementation(judge);
}

test('without a plug-in all pairs travel from the window that their partner has on air', async () => {
  const { toasts } = await startLiveSwitching();
  const pictures = recordPictures();
  await takeWithProjectEffect();
  const [picture] = pictures as [ScreenTransition];
  expect(nameTravels(picture)).toEqual(['Presenter', 'Panel']);
  const [presenter] = picture.travels ?? [];
  const partner = picture.outgoing.find(({ general }) => general.name === 'Slides left');
  expect(presenter).toMatchObject({ from: partner?.window, delay: 0.2, duration: 0.8, isEased: true });
  expect(toasts).toEqual([]);
});

test('a layer that lacks the resources fades and is named, and the take goes on', async () => {
  const { toasts } = await startLiveSwitching();
  const pictures = recordPictures();
  judgeWithout('Presenter');
  expect(await takeWithProjectEffect()).toBe(true);
  expect(nameTravels(pictures[0] as ScreenTransition)).toEqual(['Panel']);
  expect(toasts).toEqual(['Not enough resources for the keyframe of layer 2.']);
});

test('neither a take nor a load waits for a plug-in, and what it says late is still drawn', async () => {
  const { readSent, expectTruePage } = await startLivePresets();
  const pictures = recordPictures();
  let tell = (_answer: AssessResult) => {};
  const answer = new Promise<AssessResult>((resolve) => {
    tell = resolve;
  });
  const judged = vi.spyOn(askPlugin, 'runLayerAssess').mockReturnValue(answer);
  const take = takeWithProjectEffect();
  await expect.poll(() => readSent('POST vexhub/screen/take')).toHaveLength(1);
  expect(pictures).toEqual([]);
  tell(toAssessResult({ code: AssessResultCode.success, data: [] }));
  expect(await take).toBe(true);
  expect(nameTravels(pictures[0] as ScreenTransition)).toEqual(['Presenter', 'Panel']);

  const silence = new Promise<AssessResult>(() => {});
  judged.mockReturnValue(silence);
  vi.spyOn(askPlugin, 'assessScene').mockReturnValue(silence);
  useEditorStore.setState({ loadToState: RegionFlag.PGM });
  expect(await loadPresetFromList(Seeded.keynote)).toBe(true);
  await expectTruePage();
});

test('a layer that shows nothing fades without a word about resources', async () => {
  await startLiveSwitching();
  const input = buildTakeAssessInput(A, [MAIN], useEditorStore.getState().layerList);
  expect((await planTravels(input)).travels).not.toEqual([]);
  const general = { sourceId: 0, sourceType: LayerSourceType.noSource, sourceName: '' };
  const layers: readonly LayerRecord[] = input.pvwLayers;
  const pvwLayers = layers.map((layer) => ({ ...layer, source: { general, primary: general } }));
  expect(await planTravels({ ...input, pvwLayers })).toEqual({ travels: [], lackingSerials: [] });
});

test.each([OnOff.on, OnOff.off])('with swap %i, the preview shows what it gets during the take', async (enableSwap) => {
  await startLiveSwitching();
  useEditorStore.setState({ enableSwap });
  const pictures = recordPictures();
  await takeWithProjectEffect();
  const { preview } = pictures[0] as ScreenTransition;
  const idsOf = (layers: ScreenTransition['outgoing'] = []) =>
    layers.map(({ sn, layerId }) => `${sn} ${layerId}`).sort();
  const readPreview = () => idsOf(getScreenLayers(MAIN, useEditorStore.getState().layerList, [RegionFlag.PVW]));
  if (enableSwap) await expect.poll(readPreview).toEqual(idsOf(preview?.incoming));
  else expect(preview).toBeUndefined();
  expect(preview?.incoming.every(({ layerIdObj }) => layerIdObj.sceneType === RegionFlag.PVW) ?? true).toBe(true);
});

test('a preset that goes on air lets its layers travel, and each device judges it by its own layers', async () => {
  const { expectTruePage } = await startLivePresets();
  const judged = vi.spyOn(askPlugin, 'assessScene');
  useEditorStore.setState({ loadToState: RegionFlag.PGM });
  const pictures = recordPictures();
  const load = loadPresetFromList(Seeded.keynote);
  await expect.poll(() => pictures.map(nameTravels).at(-1), { interval: 5 }).toEqual(['Presenter', 'Panel']);
  expect(judged).toHaveBeenCalledTimes(2);
  expect(await load).toBe(true);
  await expectTruePage();
});

test('a preset that does not fit one device is not drawn ahead there, and its answer decides', async () => {
  const { service, expectTruePage } = await startLivePresets();
  const data = { state: AssessCheckResult.countOverLimit, interfaces: [], layers: [] };
  vi.spyOn(askPlugin, 'assessScene').mockImplementation(async ({ sn }) => ({
    code: sn === 'SIM30006A' ? AssessResultCode.success : AssessResultCode.pluginNotReady,
    message: '',
    data,
  }));
  service.faults.add({ kind: 'delay', endpoint: 'POST vexhub/preset/apply', delayMs: 300 });
  const listFilms = () =>
    useEditorStore.getState().layerList.flatMap(({ sn, general }) => (general.name === 'Film' ? sn : []));
  const load = loadPresetFromList(Seeded.film);
  await expect.poll(listFilms, { interval: 5 }).not.toEqual([]);
  expect(listFilms()).toEqual(['SIM30006B']);
  expect(await load).toBe(true);
  await expectTruePage();
  expect(listFilms()).toEqual(['SIM30006A', 'SIM30006B']);
});

test('a travelling layer waits for its delay, moves at its speed and arrives in time', () => {
  const travel = {
    sn: '',
    fromId: 1,
    toId: 2,
    from: { x: 0, y: 0, width: 100, height: 100 },
    to: { x: 100, y: 200, width: 200, height: 50 },
    delay: 0.2,
    duration: 0.4,
    isEased: false,
  };
  const placeAt = (progress: number, change = {}) => getTravelWindow({ ...travel, ...change }, progress).x;
  expect([0, 0.2, 0.3, 0.4, 0.6, 1].map((progress) => Math.round(placeAt(progress)))).toEqual([0, 0, 25, 50, 100, 100]);
  expect([0.3, 0.4].map((progress) => Math.round(placeAt(progress, { isEased: true })))).toEqual([16, 50]);
  expect(placeAt(1, { delay: 0.9 })).toBe(100);
});

test('a cut layer and its fill layer name each other in the other region too, and an absent partner stays', async () => {
  await startLiveSwitching();
  const [layer] = useEditorStore.getState().layerList as [EditorLayer];
  const [fill, cut] = [
    { ...layer, layerId: 0x18001, cutId: 0x18002, fillId: 0 },
    { ...layer, layerId: 0x18002, cutId: 0, fillId: 0x18001 },
  ];
  const pairsOf = (layers: EditorLayer[]) =>
    buildTargetSceneLayers(layers, RegionFlag.PGM).map(({ layerId, cutId, fillId }) => [layerId, cutId, fillId]);
  expect(pairsOf([fill, cut])).toEqual([
    [0x10001, 0x10002, 0],
    [0x10002, 0, 0x10001],
  ]);
  expect(pairsOf([fill])).toEqual([[0x10001, 0x18002, 0]]);
});
