// @vitest-environment happy-dom
import { act, cleanup, render } from '@testing-library/react';
import { Profiler, type ReactNode } from 'react';
import { MemoryRouter } from 'react-router';
import { expect, onTestFinished, test, vi } from 'vitest';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import type { DeviceRecord } from '../../foundation/types/device';
import { useInputSourceStore } from '../../inputs/sources/inputSourceStore';
import { PresetListPanel } from '../../scenes/panel/PresetListPanel';
import { ScreenChooser } from '../screenList/ScreenChooser';
import { InputSourceWithGroup } from '../sources/InputSourceWithGroup';

const listDevices = (nameOfB: string) =>
  useDeviceListStore.setState({
    deviceList: [{ sn: 'A' } as DeviceRecord, { sn: 'B', deviceName: nameOfB } as DeviceRecord],
  });

test.each<[string, ReactNode]>([
  ['presets', <PresetListPanel key="" />],
  ['screens', <ScreenChooser key="" />],
  ['sources', <InputSourceWithGroup key="" snList={['A']} search="" />],
])('the list of %s is not drawn anew for the name and the inputs of another device', (_, list) => {
  onTestFinished(cleanup);
  onTestFinished(() => useDeviceListStore.setState(useDeviceListStore.getInitialState()));
  onTestFinished(() => useInputSourceStore.setState(useInputSourceStore.getInitialState()));
  listDevices('Left');
  const onRender = vi.fn();
  render(
    <Profiler id="list" onRender={onRender}>
      {list}
    </Profiler>,
    { wrapper: MemoryRouter },
  );
  onRender.mockClear();
  act(() => {
    listDevices('Right');
    useInputSourceStore.setState({ inputInterfaceList: { B: { sources: [], groups: [] } } });
  });
  expect(onRender).not.toHaveBeenCalled();
});
