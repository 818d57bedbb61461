import '../../../../tests/support/drawnInProcess';
import { setTimeout } from 'node:timers/promises';
import { cleanup, render } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { afterEach, expect, test } from 'vitest';
import { startLiveScreens } from '../../../../tests/support/liveScreens';
import { deviceManager } from '../../device/core/DeviceManager';
import { ScreenType } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { CanvasInfo } from '../../foundation/types/topology';
import { ScreenCreateDialog } from './ScreenCreateDialog';

const BOX = 'SIM25116A';

afterEach(cleanup);

test('a device can be chosen for an LED wall as soon as one of its canvases is known to be free', async () => {
  await startLiveScreens();
  const know = (canvases: CanvasInfo[]) =>
    deviceManager.updateDeviceStoreByKey(BOX, DeviceStoreKey.canvasList, canvases);
  know([]);
  const initialInfo = { screenName: 'Wall 2', selectedInfo: [], screenType: ScreenType.LED };
  render(<ScreenCreateDialog kind="screen" initialInfo={initialInfo} />, { wrapper: MemoryRouter });
  const box = () => document.querySelector<HTMLInputElement>(`input[value="${BOX}"]`);
  // The dialog is drawn once more when it has asked who shares the outputs.
  await setTimeout(100);
  expect(box()?.disabled).toBe(true);
  know([{ canvasID: 99 } as CanvasInfo]);
  await expect.poll(() => box()?.disabled).toBe(false);
});
