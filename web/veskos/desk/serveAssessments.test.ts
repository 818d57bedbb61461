import { expect, test, vi } from 'vitest';
import { startLiveDesk } from '../../../tests/support/liveDesk';
import { rect } from '../../../tests/support/rect';
import { A, MAIN } from '../../../tests/support/showBench';
import { LayerTypeBit, RegionFlag } from '../foundation/enums/deviceData';
import { LayerSourceType } from '../foundation/enums/source';
import { hasAssessPlugin } from '../layers/assess/assessDeviceLayers';
import { needAssessPlugins } from '../layers/assess/plugin/followAssessPlugins';
import { WorkerMessageType } from '../worker/protocol';

vi.mock('../layers/assess/plugin/moduleFrame', () => import('../../../tests/support/moduleThread'));

vi.mock('../foundation/logging/logger');

const FITS = { resourceStatus: 0 };

test('the command worker learns whether its layers fit, with a plug-in and without', async () => {
  const { device, toWorker, postToPage, simulator, answer } = await startLiveDesk();
  vi.stubGlobal('location', { origin: simulator.httpUrl });
  let count = 0;
  async function ask(action: string, payload: object) {
    const requestId = String(++count);
    postToPage({ type: WorkerMessageType.ResourceAssess, payload: { requestId, action, payload } });
    const find = () =>
      toWorker.flatMap((message) =>
        message.type === WorkerMessageType.RESOURCE_ASSESS_RESPONSE && message.payload.requestId === requestId
          ? [message.payload]
          : [],
      )[0];
    await expect.poll(find).toBeDefined();
    return find()?.result;
  }
  const [layer] = device(A).layerList.filter(({ layerIdObj }) => layerIdObj.screenGuid === MAIN);
  if (!layer) throw new Error('no layer');
  const { layerId, window } = layer;
  const general = { sourceId: 1, sourceType: LayerSourceType.input };
  const layerIdObj = { type: LayerTypeBit.normal, sceneType: RegionFlag.PVW, attachScreenId: 1 };
  const layerAddParam = { sn: A, layerIdObj, source: { general }, window: rect(0, 0, 640, 360) };
  const questions: [string, object][] = [
    ['layerCreate', { layerAddParam }],
    ['layerCreate', { layerAddParam: Array.from({ length: 40 }, () => layerAddParam) }],
    ['layerCopy', { params: [{ sn: A, layerId, flipType: 0, window }] }],
    ['layerWindow', { params: [{ sn: A, layerId, window }] }],
    ['layerSource', { data: { sn: A, layerId, source: { general } } }],
    ['layerDance', {}],
  ];
  const askAll = async () => {
    const answers: unknown[] = [];
    for (const question of questions) answers.push(await ask(...question));
    return answers;
  };
  const countAssessed = () => answer.mock.calls.filter(([{ name }]) => name.includes('/assess/')).length;

  const byService = await askAll();
  expect(byService).toMatchObject([FITS, { resourceStatus: 3 }, FITS, FITS, FITS, undefined]);
  expect(countAssessed()).toBe(5);
  needAssessPlugins([A]);
  await expect.poll(() => hasAssessPlugin(A)).toBe(true);
  expect(await askAll()).toEqual(byService);
  expect(countAssessed()).toBe(5);
  vi.unstubAllGlobals();
});
