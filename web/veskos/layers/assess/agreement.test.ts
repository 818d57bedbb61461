import { expect, onTestFinished, test, vi } from 'vitest';
import { createRandom } from '../../../../simulator/createRandom';
import { startLiveReports } from '../../../../tests/support/liveReports';
import { createLots, listOtherSteps } from '../../../../tests/support/randomShow';
import { A } from '../../../../tests/support/showBench';
import { parseResourceAssessReply } from '../../device/resources/resourceVerdict';
import { SubcardOnlineState } from '../../foundation/enums/cards';
import { ConnectorCapacity, LayerTypeBit, type RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { readDeviceLayerList } from '../../foundation/stores/readDeviceSections';
import { LayerAssessRuntime } from './LayerAssessRuntime';
import { assessCopies, assessCreation, assessSources, assessWindows } from './layerQuestions';
import { AssessPluginRegistry } from './plugin/AssessPluginRegistry';
import { loadAssessPlugin } from './plugin/loadAssessPlugin';

vi.mock('../../foundation/logging/logger');

const ROUNDS = 60;
const SEED = 23;

type Question = () => ReturnType<typeof assessWindows>;

test('plug-in and service agree throughout a show of edits, loads and changes of the cards', async () => {
  const page = await startLiveReports();
  const { answer, device, tryOther, service, untilReported, simulator } = page;
  vi.stubGlobal('location', { origin: simulator.httpUrl });
  onTestFinished(() => {
    LayerAssessRuntime.getInstance().clearDevices();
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
  const steps = {
    ...listOtherSteps(page, lots),
    key: () => setKey(OnOff.on),
    unkey: () => setKey(OnOff.off),
    capacity: () =>
      tryOther('PUT node/subcard/capacity', {
        sn: A,
        body: { capacityMode: below(2) ? ConnectorCapacity.SL : ConnectorCapacity._4k, interfaces: [1 + below(6)] },
      }),
    limit: () => service.cause(A, 'layerLimit', { count: 1 + below(20) }),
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
    const layers = readDeviceLayerList(A).filter(
      ({ layerIdObj, enable }) => enable === OnOff.on && layerIdObj.type === LayerTypeBit.normal && below(2),
    );
    const entries = layers.map(({ layerId }) => ({ layerId, sn: A, window: lots.window(A) }));
    if (entries.length === 0) return [['create', () => assessCreation(made, at)]];
    return [
      ['create', () => assessCreation(made, at)],
      [
        'copy',
        () =>
          assessCopies(
            entries.map((entry) => ({ ...entry, flipType: 0 })),
            at,
          ),
      ],
      ['window', () => assessWindows(entries, at)],
      [
        'source',
        () =>
          assessSources(
            entries.map(({ layerId }) => ({ layerId, source: { general: lots.source() } })),
            at,
          ),
      ],
    ];
  }

  async function judge(ask: Question, byPlugin: boolean) {
    plugin.pluginEnable = byPlugin;
    answer.mockClear();
    const { resourceStatus, output } = parseResourceAssessReply(await ask());
    expect(answer.mock.calls.filter(([{ name }]) => name.includes('/assess/'))).toHaveLength(byPlugin ? 0 : 1);
    return { resourceStatus, output: [...new Set(output)].sort() };
  }

  const seen = new Set<number>();
  const assessed = vi.spyOn(plugin, 'assessLayerResource');
  for (let round = 0; round < ROUNDS; round++) {
    const step = pick(Object.keys(steps)) as keyof typeof steps;
    steps[step]?.();
    await untilReported(A);
    for (const [name, ask] of listQuestions()) {
      const [expected, told] = [await judge(ask, false), await judge(ask, true)];
      expect(told, `round ${round}: ${name} after ${step}`).toEqual(expected);
      seen.add(told.resourceStatus);
    }
  }
  expect(assessed.mock.calls.length).toBeGreaterThan(ROUNDS);
  expect(seen).toEqual(new Set([0, 1, 2, 3]));
}, 120_000);
