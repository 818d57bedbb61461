import { expect, onTestFinished, test, vi } from 'vitest';
import { createRandom } from '../../../../simulator/createRandom';
import { startLiveReports } from '../../../../tests/support/liveReports';
import { createLots, listOtherSteps } from '../../../../tests/support/randomShow';
import { A } from '../../../../tests/support/showBench';
import { parseResourceAssessReply, type ResourceVerdict } from '../../device/resources/resourceVerdict';
import { SubcardOnlineState } from '../../foundation/enums/cards';
import { ConnectorCapacity, LayerTypeBit, type RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { readDeviceLayerList, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { useEditorStore } from '../layerEditorStore';
import { assessCutFill } from './attributeAssessments';
import { assessCopies, assessCreation, assessSources, assessWindows } from './layerQuestions';
import { AssessPluginRegistry } from './plugin/AssessPluginRegistry';
import { loadAssessPlugin } from './plugin/loadAssessPlugin';

vi.mock('../../foundation/logging/logger');
vi.mock('./plugin/moduleFrame', () => import('../../../../tests/support/moduleThread'));

const ROUNDS = 60;
const SEED = 23;
const SINGLE_LINK_INPUT = 4;
/** The place of the cut, in per cent of the fill layer. */
const RELATIVE = { x: 10, y: 0, width: 50, height: 100 };

type Question = () => Promise<ResourceVerdict>;

const verdictOf = async (reply: ReturnType<typeof assessWindows>) => parseResourceAssessReply(await reply);

test('plug-in and service agree throughout a show of edits, loads and changes of the cards', async () => {
  const page = await startLiveReports();
  const { answer, device, tryOther, service, untilReported, simulator } = page;
  vi.stubGlobal('location', { origin: simulator.httpUrl });
  onTestFinished(() => {
    AssessPluginRegistry.getInstance().clearAll();
    vi.unstubAllGlobals();
  });
  expect(await loadAssessPlugin(A)).toBe(true);
  const plugin = AssessPluginRegistry.getInstance().createDevice(A);
  const random = createRandom(SEED);
  const lots = createLots(random);
  const { below, pick } = lots;

  const pickLayer = () => pick(device(A).layerList.filter(({ layerIdObj }) => layerIdObj.type === LayerTypeBit.normal));
  const setKey = (enable: OnOff) => {
    const layer = pickLayer();
    const entry = layer && { layerId: layer.layerId, cutout: { ...layer.cutout, enable } };
    if (entry) tryOther('PUT layers/cutout', { sn: A, body: [entry] });
  };
  const setPair = (enable: OnOff) => {
    const layer = pickLayer();
    if (layer)
      tryOther('PUT layers/cut-fill-switch', { sn: A, body: [{ layerId: layer.layerId, cutFill: { enable } }] });
  };
  const steps = {
    ...listOtherSteps(page, lots),
    key: () => setKey(OnOff.on),
    unkey: () => setKey(OnOff.off),
    /** Takes as many layers and shapes as a card can carry. */
    crowd() {
      const layerIdObj = { type: LayerTypeBit.normal, sceneType: lots.region() as RegionFlag, attachScreenId: 1 };
      const source = { general: { sourceId: SINGLE_LINK_INPUT, sourceType: LayerSourceType.input } };
      for (let count = 0; count < 6; count++) {
        tryOther('PUT layers/create', { sn: A, body: [{ layerIdObj, source, window: lots.window(A) }] });
      }
      for (const { layerId, layerIdObj: place } of device(A).layerList) {
        const body = [{ layerId, cutFill: { enable: OnOff.on } }];
        if (place.type === LayerTypeBit.normal) tryOther('PUT layers/cut-fill-switch', { sn: A, body });
      }
    },
    unpair: () => setPair(OnOff.off),
    cutSource() {
      const cut = pick(device(A).layerList.filter(({ layerIdObj }) => layerIdObj.type === LayerTypeBit.cut));
      const body = [{ layerId: cut?.layerId ?? 0, source: { general: lots.source() } }];
      if (cut) tryOther('PUT layers/source', { sn: A, body });
    },
    capacity: () =>
      tryOther('PUT node/subcard/capacity', {
        sn: A,
        body: { capacityMode: below(2) ? ConnectorCapacity.SL : ConnectorCapacity._4k, interfaces: [1 + below(6)] },
      }),
    async limit() {
      const [description, count] = [readDeviceXml(A), 1 + below(20)];
      if (count === device(A).maxLayersPerScreen) return;
      service.cause(A, 'layerLimit', { count });
      // The plug-in learns of the change from the new description.
      await expect.poll(() => readDeviceXml(A)).not.toBe(description);
    },
    card: () =>
      service.cause(A, 'card', {
        slotId: pick(device(A).subcardList)?.slotId ?? 0,
        online: below(2) ? SubcardOnlineState.pullOut : SubcardOnlineState.online,
      }),
  };

  function listQuestions(): [name: string, ask: Question][] {
    const at = { sn: A };
    const count = 1 + below(below(3) ? 3 : 30);
    const made = Array.from({ length: count }, () => ({
      layerIdObj: { type: LayerTypeBit.normal, sceneType: lots.region() as RegionFlag, attachScreenId: 1 + below(3) },
      source: { general: lots.source() },
      window: { ...lots.window(A), width: 64 + below(3000) },
    }));
    const liveBackground = { general: { sourceId: 1, sourceType: LayerSourceType.liveBKG } };
    const backgrounds = made.slice(0, 1).map((layer) => ({ ...layer, source: liveBackground }));
    const layers = readDeviceLayerList(A).filter(
      ({ layerIdObj, enable }) => enable === OnOff.on && layerIdObj.type === LayerTypeBit.normal && below(2),
    );
    const entries = layers.map(({ layerId }) => ({ layerId, sn: A, window: lots.window(A) }));
    const creations: [string, Question][] = [
      ['create', () => verdictOf(assessCreation(made, at))],
      ['live background', () => verdictOf(assessCreation(backgrounds, at))],
    ];
    if (entries.length === 0) return creations;
    const copies = entries.map((entry) => ({ ...entry, flipType: 0 }));
    const shown = entries.map(({ layerId }) => ({ layerId, source: { general: lots.source() } }));
    return [
      ...creations,
      ['copy', () => verdictOf(assessCopies(copies, at))],
      ['window', () => verdictOf(assessWindows(entries, at))],
      ['source', () => verdictOf(assessSources(shown, at))],
      ...layers.map(({ layerId }): [string, Question] => {
        const cutFill = { enable: lots.onOff(), relative: RELATIVE };
        const ownLayers = () => useEditorStore.getState().layerList.filter(({ sn }) => sn === A);
        return ['pair', () => verdictOf(assessCutFill({ layerId, cutFill }, ownLayers(), at))];
      }),
    ];
  }

  async function judge(ask: Question, byPlugin: boolean) {
    plugin.pluginEnable = byPlugin;
    answer.mockClear();
    const { resourceStatus, output } = await ask();
    expect(answer.mock.calls.filter(([{ name }]) => name.includes('/assess/'))).toHaveLength(byPlugin ? 0 : 1);
    return { resourceStatus, output: [...new Set(output)].sort() };
  }

  const seen = new Set<number>();
  const assessed = vi.spyOn(plugin, 'assessLayerResource');
  for (let round = 0; round < ROUNDS; round++) {
    const step = (round % 12 ? pick(Object.keys(steps)) : 'crowd') as keyof typeof steps;
    await steps[step]?.();
    await untilReported(A);
    for (const [name, ask] of listQuestions()) {
      const [expected, told] = [await judge(ask, false), await judge(ask, true)];
      expect(told, `round ${round}: ${name} after ${step}`).toEqual(expected);
      seen.add(told.resourceStatus);
    }
  }
  expect(assessed.mock.calls.length).toBeGreaterThan(ROUNDS);
  expect(seen).toEqual(new Set([0, 1, 2, 3, 4, 5, 7]));
}, 120_000);
