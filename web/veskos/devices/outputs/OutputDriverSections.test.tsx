/*
 * Checks how the driver section gets its data when the record or a report cannot be relied on.
 * Both tests run against the simulated service of the live console and poll, because the details
 * are loaded after the first drawing.
 */
import '../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { emitReport } from '../../../../tests/support/liveReports';
import { A } from '../../../../tests/support/showBench';
import { deviceManager } from '../../device/core/DeviceManager';
import { findInterface } from '../../device/timing/connectorLabel';
import { HdmiOutputMode } from '../../foundation/enums/ports';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OutputDriverSection } from './OutputDriverSections';

// With the developer mode off, only the section for the output mode is drawn, without the driver
// values.
vi.mock('../attributes/optSwitch', () => ({ useOptSwitch: () => ({ isDeveloperMode: false }) }));

const HDMI = 103;

afterEach(cleanup);

test('the driver of an output is shown also when the device could not tell it at first', async () => {
  const { service } = await startLiveConsole();
  // Only the first request for the details fails, so the text can appear only if the section asks
  // again.
  service.faults.add({ kind: 'disconnect', endpoint: 'GET interface/list-detail', times: 1 });
  // Takes the driver out of the record, so that nothing but the loaded details can supply it.
  const { hdmiOutputDriver: _, ...record } = findInterface(A, HDMI) ?? expect.unreachable();
  const { container } = render(<OutputDriverSection record={{ ...record, sn: A }} />);
  expect(container.textContent).toBe('');
  await expect.poll(() => container.textContent).toContain('output.driver.outputMode');
});

test('an open panel does not keep what an old report tells of the driver of an output', async () => {
  await startLiveConsole();
  render(<OutputDriverSection record={{ ...(findInterface(A, HDMI) ?? expect.unreachable()), sn: A }} />);
  const readMode = () => deviceManager.getCachedInterfaceDriverDetail(A, HDMI)?.hdmiOutputDriver?.outputMode;
  // The first load must be over before the report is sent. Otherwise its answer could be what
  // brings AUTO back below.
  await expect.poll(readMode).toBe(HdmiOutputMode.AUTO);
  // The report says DVI although the mode of the output in the service is still AUTO.
  emitReport(A, DeviceReportTag.interfaceHdmiModeTag, { interfaceId: HDMI, mode: HdmiOutputMode.DVI });
  // The report is taken over at once, without a wait; the poll after it sees the mode return to
  // AUTO.
  expect(readMode()).toBe(HdmiOutputMode.DVI);
  await expect.poll(readMode).toBe(HdmiOutputMode.AUTO);
});
