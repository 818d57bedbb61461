import { expect, onTestFinished, test, vi } from 'vitest';
import { A, B, MAIN, startLiveLayers } from '../../../../../tests/support/liveLayers';
import { useScreenResourceStateStore } from '../../../api/stores/screenResourceState';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import { OnOff } from '../../../foundation/enums/screen';
import { loadAssessPlugin } from '../../../layers/assess/plugin/loadAssessPlugin';
import { changeScreenShares } from '../../../screens/model/changeScreenShares';
import { buildViewWindows } from './buildCanvasScene';
import { readCanvasInput } from './canvasInput';
import { setFullscreenScreen } from './screenPaging';

vi.mock('../../../layers/assess/plugin/moduleFrame', () => import('../../../../../tests/support/moduleThread'));

const listCards = () =>
  buildViewWindows(readCanvasInput(), { width: 1600, height: 900 }, []).flatMap(({ resources }) => resources);

test('as soon as a plug-in counts the places, they say for which sources they are meant', async () => {
  const { simulator } = await startLiveLayers();
  vi.stubGlobal('location', { origin: simulator.httpUrl });
  onTestFinished(() => {
    vi.unstubAllGlobals();
    setFullscreenScreen(undefined);
  });
  setFullscreenScreen(MAIN);
  await expect.poll(listCards).not.toEqual([]);
  const listCapacities = () => [...new Set(listCards().map(({ capacity }) => capacity))];
  expect(listCapacities()).toEqual([undefined]);
  await loadAssessPlugin(A);
  await expect.poll(listCapacities).toContain('SL');
});

test('the operator can hide how much of the cards each screen takes', async () => {
  await startLiveLayers();
  setFullscreenScreen(MAIN);
  const countCards = () => listCards().length;
  await expect.poll(countCards).toBeGreaterThan(0);
  const { setScreenResouceState } = useScreenResourceStateStore.getState();
  setScreenResouceState(OnOff.off);
  expect(countCards()).toBe(0);
  setScreenResouceState(OnOff.on);
  setFullscreenScreen(undefined);
});

test('PGM EDIT looks on while one of two devices takes edits of the programme, but these stay locked', async () => {
  await startLiveLayers();
  onTestFinished(() => setFullscreenScreen(undefined));
  setFullscreenScreen(MAIN);
  changeScreenShares(B, (share) => ({ ...share, pgmEdit: OnOff.on }));
  const windows = buildViewWindows(readCanvasInput(), { width: 1600, height: 900 }, []);
  expect(windows.find(({ sceneType }) => sceneType === RegionFlag.PGM)).toMatchObject({
    isPgmEdit: false,
    isProgrammeOpen: true,
  });
});
