import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render, renderHook, screen } from '@testing-library/react';
import { expect, onTestFinished, test } from 'vitest';
import { join, leave, type VirtualIdentity } from '../../../../../simulator/model/nodes/virtualDevices';
import { startLivePage } from '../../../../../tests/support/livePage';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { removeDevicesFromProject } from '../../../device/project/projectActions';
import { changeVirtualDevices, virtualDevicesAtom } from '../../../device/project/virtualDeviceList';
import { addVirtualDevice } from '../../../device/project/virtualDevices';
import { DeviceOnlineState, ModelId } from '../../../foundation/enums/device';
import { LocaleId } from '../../../foundation/messages/localeId';
import { readDeviceBaseInfo } from '../../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../../foundation/types/device';
import { PageLanguageProvider, showPageLanguage } from '../../../foundation/ui/PageLanguage';
import { useDevicePick } from './DevicePicker';
import { AddDevicesDialog } from './projectDialogs';

test('a virtual device that is off and in no project starts when it is chosen, and can then be added', async () => {
  const { service } = await startLivePage();
  const executeServerProgram = async ({ params }: { params: VirtualIdentity }) => {
    service.happen((step) => join(step, params));
    return { code: 0 };
  };
  Object.assign(window, { desktopBridge: { executeServerProgram, sendVirtualDevices: async () => {} } });
  onTestFinished(async () => {
    cleanup();
    await changeVirtualDevices(() => []);
    Reflect.deleteProperty(window, 'desktopBridge');
  });
  const listed = () =>
    useDeviceListStore
      .getState()
      .deviceList.flatMap(({ deviceName, online }) => (deviceName === 'Spare' ? online : []));

  await addVirtualDevice(ModelId.Fyrn3, 'Spare');
  await expect.poll(listed).toEqual([1]);
  const sn = virtualDevicesAtom.get()[0]?.sn ?? '';
  await removeDevicesFromProject([sn]);
  service.happen((step) => leave(step, step.getDevice(sn)));
  await expect.poll(() => readDeviceBaseInfo(sn)).toMatchObject({ online: 0, projectInfo: { identify: '' } });

  await showPageLanguage(LocaleId.enUS);
  render(<AddDevicesDialog />, { wrapper: PageLanguageProvider });
  fireEvent.click(await screen.findByRole('checkbox', { name: /Spare Offline/ }));
  const add = screen.getByText('Add').closest('button') ?? expect.unreachable();
  expect(add.disabled).toBe(true);
  await expect.poll(() => add.disabled).toBe(false);
  fireEvent.click(add);
  await expect.poll(listed).toEqual([1]);
});

test('the only device that can be chosen is ticked already, unless another project would lose it', () => {
  const find = (...projects: string[]) =>
    act(() =>
      useDeviceListStore.setState({
        allDeviceList: projects.map((identify, at) => {
          const device = { sn: `${at}`, online: DeviceOnlineState.online, projectInfo: { identify } };
          return device as DeviceRecord;
        }),
      }),
    );
  onTestFinished(() => useDeviceListStore.setState(useDeviceListStore.getInitialState()));
  const { result } = renderHook(() => useDevicePick('Main stage'));
  const listPicked = (...projects: string[]) => {
    find(...projects);
    return result.current.picked;
  };
  expect(listPicked('Main stage', '')).toEqual(['1']);
  expect(listPicked('', '')).toEqual([]);
  expect(listPicked('Tour')).toEqual([]);
  find('');
  act(() => result.current.toggle('0'));
  expect(result.current.picked).toEqual([]);
});
