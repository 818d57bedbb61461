// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react';
import { beforeAll, expect, test } from 'vitest';
import { deviceManager } from '../../device/core/DeviceManager';
import { DeviceWorkMode } from '../../foundation/enums/device';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { DeviceRecord } from '../../foundation/types/device';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useEditorStore } from '../../layers/layerEditorStore';
import { useFocusedDeviceBaseInfo } from './useFocusedDeviceBaseInfo';

const MODES = { switcher: DeviceWorkMode.switch, splicer: DeviceWorkMode.splicer };

beforeAll(() => {
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  for (const [sn, workMode] of Object.entries(MODES)) {
    deviceManager.registerDevice(sn);
    deviceManager.updateDeviceStoreByKey(sn, DeviceStoreKey.baseInfo, { sn, mode: { workMode } } as DeviceRecord);
  }
  const screens = ['switcher', 'splicer', ''].map((sn) => ({ guid: `of ${sn}`, sn, deviceList: [{ sn }] }));
  useEditorStore.setState({ screenListModel: screens as unknown as ScreenRecord[] });
});

test.for([
  [['of switcher', 'of splicer'], ['of splicer'], 'switcher'],
  [[], ['of splicer', 'of switcher'], 'splicer'],
  [[], ['of switcher'], undefined],
  [['of '], ['of splicer'], undefined],
  [[], [], undefined],
] as const)('with %j chosen and %j in view, the device in focus is %s', ([chosen, viewScreenList, sn]) => {
  useEditorStore.setState({ screenEditSelectEdit: { selectScreenslist: [...chosen] }, viewScreenList });
  expect(renderHook(useFocusedDeviceBaseInfo).result.current?.sn).toBe(sn);
});
