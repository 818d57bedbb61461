// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react';
import { expect, onTestFinished, test } from 'vitest';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceManagerBase, DeviceStoreKey } from '../../foundation/stores/deviceStores';
import type { CabinetRecord } from '../../foundation/types/cabinet';
import type { DeviceRecord } from '../../foundation/types/device';
import type { LedScreenShare } from '../../foundation/types/topology';
import './loadLedScreens';
import { useCurrentScreenCabinets } from './useCurrentScreenCabinets';

test('a sub-screen stands for all that have its number on the wall, as the service dims them together', () => {
  const snList = ['left', 'right'];
  const toSubScreen = (id: number, cabinetID: number) => ({ id, general: { name: '' }, cabinetInfo: [{ cabinetID }] });
  const shares = snList.map((sn) => ({
    sn,
    guid: 'wall',
    subScreenList: [toSubScreen(1, 10), toSubScreen(2, 20)],
    canvasInfoList: [{ canvasID: 1, topologyList: [{ cabinetID: 10 }, { cabinetID: 20 }] }],
  }));
  useLedScreenStore.setState({
    ledScreenList: shares as unknown as LedScreenShare[],
    selectedSubScreens: new Map([['wall', 1]]),
  });
  onTestFinished(() => useLedScreenStore.setState(useLedScreenStore.getInitialState(), true));
  const manager = new DeviceManagerBase();
  GlobalInstances.getInstance().setDeviceManager(manager);
  for (const sn of snList) {
    manager.registerDevice(sn);
    const cabinets = [10, 20].map((cabinetID) => ({ cabinetID, cabinetIdObj: { slotId: 0 } }));
    manager.updateDeviceStoreByKey(sn, DeviceStoreKey.cabinetList, cabinets as unknown as CabinetRecord[]);
  }
  const { result } = renderHook(() => useCurrentScreenCabinets({ guid: 'wall', snList, normalScreenList: undefined }));
  const dimmed = result.current.curTargetCabinetList.map(({ sn, cabinetID }) => `${sn} ${cabinetID}`);
  expect(dimmed).toEqual(['left 10', 'right 10']);
});

const readChosen = () => [...useLedScreenStore.getState().selectedSubScreens];

test('a sub-screen that was chosen in one project is not chosen on the same wall of the next', () => {
  useLedScreenStore.setState({ selectedSubScreens: new Map([['wall', 1]]) });
  useProjectDeviceStore.setState({ project: { identify: 'next', name: '', snList: [] } as never });
  expect(readChosen()).toEqual([]);
});

test('a chosen sub-screen ends when a backup is loaded on a device of its wall, and not by that of another', () => {
  const list = (status: DeviceBusinessState) =>
    useDeviceListStore.setState({ deviceList: [{ sn: 'left', status } as DeviceRecord] });
  list(DeviceBusinessState.businessFree);
  useLedScreenStore.setState({
    ledScreenList: [
      { sn: 'left', guid: 'wall' },
      { sn: 'right', guid: 'other' },
    ] as LedScreenShare[],
    selectedSubScreens: new Map([
      ['wall', 1],
      ['other', 2],
    ]),
  });
  list(DeviceBusinessState.isApplyRestore);
  expect(readChosen()).toEqual([['other', 2]]);
});
