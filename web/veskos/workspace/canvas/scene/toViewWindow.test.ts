import { expect, test } from 'vitest';
import { MAIN, startLiveLayers } from '../../../../../tests/support/liveLayers';
import { useScreenResourceStateStore } from '../../../api/stores/screenResourceState';
import { OnOff } from '../../../foundation/enums/screen';
import { buildViewWindows } from './buildCanvasScene';
import { readCanvasInput } from './canvasInput';
import { setFullscreenScreen } from './screenPaging';

test('the operator can hide how much of the cards each screen takes', async () => {
  await startLiveLayers();
  setFullscreenScreen(MAIN);
  const countCards = () =>
    buildViewWindows(readCanvasInput(), { width: 1600, height: 900 }, []).flatMap(({ resources }) => resources).length;
  await expect.poll(countCards).toBeGreaterThan(0);
  const { setScreenResouceState } = useScreenResourceStateStore.getState();
  setScreenResouceState(OnOff.off);
  expect(countCards()).toBe(0);
  setScreenResouceState(OnOff.on);
  setFullscreenScreen(undefined);
});
