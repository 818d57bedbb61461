import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { readLookOnAir } from '../../../tests/support/looks';
import { A, MAIN } from '../../../tests/support/showBench';
import { startVirtualPage } from '../../../tests/support/virtual/virtualPage';
import { pass } from '../../../tests/support/virtual/virtualTime';
import { RegionFlag } from '../foundation/enums/deviceData';
import { TakeDirection } from '../foundation/enums/presets';
import { OnOff } from '../foundation/enums/screen';
import { LayerSourceType } from '../foundation/enums/source';
import { activateScreen } from '../layers/actions/activateScreen';
import { clearRegion } from '../layers/actions/deleteLayers';
import { sendLayerWindowChange } from '../layers/actions/layerWindows';
import { dropSourceOnScreen } from '../layers/drop/dropSource';
import { useEditorStore } from '../layers/layerEditorStore';
import { applyLayerLayoutTemplate } from '../layers/layouts/applyLayerLayoutTemplate';
import { layerLayouts } from '../layers/layouts/layoutLibrary';

vi.mock('../foundation/logging/logger');

const PROGRAMME = { guid: MAIN, sceneType: RegionFlag.PGM } as const;

let page: Awaited<ReturnType<typeof startVirtualPage>>;
beforeAll(async () => (await startVirtualPage()).stop());
beforeEach(async () => {
  page = await startVirtualPage();
});
afterEach(() => page.stop());

const otherCuts = () =>
  page.other('POST vexhub/screen/cut', {
    body: [{ screenGuid: MAIN, direction: TakeDirection.PVW2PGM, swapEnable: OnOff.on }],
  });

/** Moves a layer of the preview. Its device answers after so long, and whatever is pressed next for it waits. */
async function moveSlowly(delayMs: number): Promise<void> {
  page.service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs, times: 1 });
  const { sn, layerId, window } =
    useEditorStore.getState().layerList.find(({ general }) => general.name === 'Keynote') ?? expect.unreachable();
  sendLayerWindowChange({ phase: 'stop', data: [{ sn, layerId, window: { ...window, x: window.x + 20 } }] });
  await pass(50);
}

test.each<[string, () => unknown]>([
  ['CLEAR', () => clearRegion(PROGRAMME)],
  [
    'a new layer',
    () => {
      const source = { sn: A, sourceId: 1, sourceType: LayerSourceType.input, name: '', width: 1920, height: 1080 };
      return dropSourceOnScreen(source, { ...PROGRAMME, point: { x: 10, y: 10 } });
    },
  ],
  ['a layout', () => applyLayerLayoutTemplate(layerLayouts.atom.get().templates?.[0] ?? expect.unreachable())],
])(
  '%s that waits for a slow device never reaches the look that another console has put on air since',
  async (_, press) => {
    page.other('POST vexhub/screen/pgm-edit', { body: [{ screenGuid: MAIN, pgmEdit: OnOff.on }] });
    await Promise.all([layerLayouts.load(A), pass(500)]);
    activateScreen(PROGRAMME);
    await moveSlowly(1000);
    page.toasts.length = 0;
    void press();
    await pass(100);
    otherCuts();
    await pass(300);
    const readOnAir = () => [
      readLookOnAir(page.service),
      page
        .device(A)
        .layerList.filter(({ layerIdObj }) => layerIdObj.sceneType === RegionFlag.PGM)
        .map(({ window }) => window),
    ];
    const onAir = readOnAir();
    await pass(3000);
    expect([readOnAir(), page.toasts]).toEqual([onAir, [expect.stringContaining('has just changed')]]);
  },
);
