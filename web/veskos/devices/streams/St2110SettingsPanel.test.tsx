/*
 * Draws the stream settings panel against a live console from the test support, and checks which
 * address forms it shows and that switching the clock keeps a setting changed elsewhere. Both
 * tests start the console before they look up the port, and add the serial number to its record
 * for the panel. The first then edits the interface section directly, while the second sends a
 * request from another console and clicks the switch.
 */
import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { deviceManager } from '../../device/core/DeviceManager';
import { noteMissedReports } from '../../device/reread/missedReports';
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
      // Putting each connector in the main role leaves none that is a copy of this port.
      const connectorInfo = { ...one.auxiliaryInfo.connectorInfo, workMode: ConnectorBackupRole.main };
      return { ...one, auxiliaryInfo: { ...one.auxiliaryInfo, connectorInfo } };
    }),
  );
  await expect.poll(listForms).toEqual(['main']);
});

test('the PTP domain that another console has chosen unseen stays when the clock is switched', async () => {
  const { device, other, service } = await startLiveConsole();
  const findClock = () => device(BOX).subcardList.find(({ ptpInfo }) => ptpInfo) ?? expect.unreachable();
  const { slotId, modelId, ptpInfo: [clock = expect.unreachable()] = [] } = findClock();
  const record = { ...(findInterface(BOX, PORT) ?? expect.unreachable()), sn: BOX };
  expect([record.slotId, record.modelId]).toEqual([slotId, modelId]);
  render(<St2110SettingsPanel record={record} />);
  const [toggle = expect.unreachable()] = screen.getAllByRole('switch');

  service.faults.takeReportDelaysMs = () => [];
  // The three status fields are taken out, so that the request carries the clock's settings, with
  // region 5 written over the present one.
  const { syncStatus: _, masterClockId: __, timeDiff: ___, ...settings } = clock;
  other('PUT node/ptp', { sn: BOX, body: { slotId, modelId, ...settings, region: 5 } });
  service.faults.takeReportDelaysMs = () => [0];
  noteMissedReports(BOX, [DeviceStoreKey.baseInfo]);
  fireEvent.click(toggle);
  // The wait for the switched clock comes first, since a look at the region before the click has
  // taken effect would prove nothing.
  await expect.poll(() => findClock().ptpInfo?.[0]?.syncEnable).not.toBe(clock.syncEnable);
  expect(findClock().ptpInfo?.[0]?.region).toBe(5);
});
