import { expect, onTestFinished, test, vi } from 'vitest';
import { startModel } from '../../../../tests/support/modelBench';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { deviceManager } from '../../device/core/DeviceManager';
import { ScreenControlMode } from '../../foundation/enums/device';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { canvasSizeSection, findCanvasSizeObstacle, listCanvases } from './canvasSize';

vi.mock('../../foundation/logging/logger');

const BOX = 'SIM25116A';

test.for([
  [ScreenControlMode.VIDEO_CTRL, undefined],
  [ScreenControlMode.INDEPENDENT_CTRL, 'wall-canvas-fixed-mode'],
] as const)('the canvases of a screen in control mode %s: %s', ([screenWorkMode, obstacle]) => {
  const model = startModel();
  const shares = model.send('GET vexhub/screen/topology').data.filter(({ sn }) => sn === BOX);
  useLedScreenStore.setState({ ledScreenList: shares });
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  deviceManager.registerDevice(BOX);
  onTestFinished(() => deviceManager.removeDevice(BOX));
  const screens = model.device(BOX).screenList.map((screen) => ({ ...screen, screenWorkMode }));
  deviceManager.updateDeviceStoreByKey(BOX, DeviceStoreKey.screenList, screens);

  const canvases = listCanvases(shares);
  expect(canvases.length).toBeGreaterThan(0);
  expect(findCanvasSizeObstacle(canvases)).toBe(obstacle);
  expect(canvases.map(canvasSizeSection.setting.findObstacle)).toEqual(canvases.map(() => obstacle));
});
