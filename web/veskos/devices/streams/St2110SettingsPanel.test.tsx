import '../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { deviceManager } from '../../device/core/DeviceManager';
import { findInterface } from '../../device/timing/connectorLabel';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { St2110SettingsPanel } from './St2110SettingsPanel';

const [BOX, PORT] = ['SIM25116A', 5];

afterEach(cleanup);

test('a stream port has its address form also while no second port carries the same stream', async () => {
  await startLiveConsole();
  const record = { ...(findInterface(BOX, PORT) ?? expect.unreachable()), sn: BOX };
  const { container } = render(<St2110SettingsPanel record={record} />);
  const listForms = () =>
    [...container.querySelectorAll<HTMLElement>('[data-role]')].map(({ dataset }) => dataset.role);
  expect(listForms()).toEqual(['main', 'backup']);

  deviceManager.changeDeviceSection(BOX, DeviceStoreKey.interfaceList, (list) =>
    list?.map((one) => {
      const connectorInfo = { ...one.auxiliaryInfo.connectorInfo, workMode: ConnectorBackupRole.main };
      return { ...one, auxiliaryInfo: { ...one.auxiliaryInfo, connectorInfo } };
    }),
  );
  await expect.poll(listForms).toEqual(['main']);
});
