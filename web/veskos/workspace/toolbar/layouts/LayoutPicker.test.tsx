import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { MAIN, startLiveLayers } from '../../../../../tests/support/liveLayers';
import { B, LEFT_WING } from '../../../../../tests/support/showBench';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import { activateScreen } from '../../../layers/actions/activateScreen';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { LayerToolbar } from '../LayerToolbar';

afterEach(cleanup);

test.each([
  ['screen of the same device', { guid: LEFT_WING, sceneType: RegionFlag.PVW }],
  ['region', { guid: MAIN, sceneType: RegionFlag.PGM }],
])('the panel of layouts closes when another %s is activated, to which none was meant', async (_, activated) => {
  await startLiveLayers();
  render(<LayerToolbar />);
  fireEvent.click(document.querySelector('button:has(.lucide-layout-dashboard)') ?? expect.unreachable());
  const findPanel = () => document.querySelector('.tool-panel');
  await expect.poll(findPanel).not.toBeNull();
  act(() => activateScreen(activated));
  await expect.poll(findPanel).toBeNull();
});

test('a layout that is being drawn stays when a screen of another device is activated', async () => {
  await startLiveLayers();
  render(<LayerToolbar />);
  fireEvent.click(document.querySelector('button:has(.lucide-layout-dashboard)') ?? expect.unreachable());
  const findNew = () => [...document.querySelectorAll('.tool-panel .ant-btn')].at(-1);
  await expect.poll(findNew).toBeDefined();
  fireEvent.click(findNew() ?? expect.unreachable());
  const findDialog = () => document.querySelector('.action-dialog');
  await expect.poll(findDialog).not.toBeNull();
  const dialog = findDialog();
  act(() => activateScreen({ guid: 'SIM30006B-2', sceneType: RegionFlag.PVW }));
  await expect.poll(() => useEditorStore.getState().activatedScreenData?.sn).toBe(B);
  expect(findDialog()).toBe(dialog);
});
