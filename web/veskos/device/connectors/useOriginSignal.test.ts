// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { expect, onTestFinished, test } from 'vitest';
import { LayerSourceType, SourceLinkMode } from '../../foundation/enums/source';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { DeviceRecord } from '../../foundation/types/device';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { deviceManager } from '../core/DeviceManager';
import { useLinkedInterfaces } from '../link/linkedInterfaces';
import { followDeviceLists } from '../project/followDeviceLists';
import { useOriginSignal } from './useOriginSignal';

/**
 * The identify equals the last three bytes of the MAC address that device B gets below, and
 * sourceId 7 is the interfaceId of its input.
 */
const ORIGIN = { identify: 'AA:BB:CC', sourceId: 7, sourceType: LayerSourceType.input };

const input = (interfaceId: number, name: string, linkInfo: object) =>
  ({ interfaceId, general: { name }, linkInfo, auxiliaryInfo: { connectorInfo: {} } }) as unknown as InterfaceRecord;

/**
 * Registers a device and fills the two sections that the lookup of an origin needs: baseInfo with
 * the MAC address, and interfaceList with the inputs. The device manager is shared by the module,
 * so the device is removed again when the test ends.
 */
function addDevice(sn: string, mac: string, interfaces: InterfaceRecord[]): void {
  deviceManager.registerDevice(sn);
  const record = { sn, ethernet: { ethernet: { infos: [{ mac }] } } } as DeviceRecord;
  deviceManager.updateDeviceStoreByKey(sn, DeviceStoreKey.baseInfo, record);
  deviceManager.updateDeviceStoreByKey(sn, DeviceStoreKey.interfaceList, interfaces);
  onTestFinished(() => deviceManager.removeDevice(sn));
}

test('a shared input gets the name from its own device also when that is found only later', () => {
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  onTestFinished(followDeviceLists());
  const received = input(1, 'HDMI 1', { isLink: SourceLinkMode.link, sourceInfo: ORIGIN });
  addDevice('A', '00:00:00:00:00:01', [received]);
  const one = renderHook(() => useOriginSignal(received)?.general.name);
  const all = renderHook(() => useLinkedInterfaces('A').map(({ general }) => general.name));
  // No device matches the identify yet, so both hooks still give the name stored at the receiving
  // device.
  expect([one.result.current, all.result.current]).toEqual(['HDMI 1', ['HDMI 1']]);
  // Adding B inside act lets React finish the renders that this causes before the results are read
  // again. The received record itself stays unchanged, so the new name can only come from B.
  act(() => addDevice('B', '00:00:00:AA:BB:CC', [input(7, 'Camera', { isLink: SourceLinkMode.local })]));
  expect([one.result.current, all.result.current]).toEqual(['Camera', ['Camera']]);
});
