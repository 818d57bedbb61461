// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { emitReport } from '../../../../../tests/support/liveReports';
import { setDeviceReadiness } from '../../../api/stores/projectDevices';
import { serviceConnectionAtom } from '../../../api/stores/serviceConnection';
import { deviceManager } from '../../../device/core/DeviceManager';
import { startDeviceReports } from '../../../device/reports/startDeviceReports';
import { DeviceBusinessState } from '../../../foundation/enums/device';
import { DeviceReportTag as Tag } from '../../../foundation/enums/reportTags';
import { LayerModeSwitchResult, LogExportStatus } from '../../../foundation/enums/tasks';
import { GlobalInstances } from '../../../foundation/instances/globalInstances';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import type { DeviceRecord } from '../../../foundation/types/device';
import { useDeviceActivity } from './useDeviceCondition';

vi.mock('../../../foundation/logging/logger');

const { businessFree, layerModeSwitch, isInTheCompressedLog } = DeviceBusinessState;

// Runs the hook against the real device stores and feeds it reports, so the path from a report to
// the shown percent is covered too.
test('long work tells how far it has come, each time from its start', () => {
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  // Without a connection the condition would be `unknown`, and the hook gives no percent for that.
  serviceConnectionAtom.set({ state: 'connected' });
  onTestFinished(startDeviceReports());
  deviceManager.registerDevice('A');
  const store = (status: DeviceBusinessState) =>
    deviceManager.updateDeviceStoreByKey('A', DeviceStoreKey.baseInfo, { sn: 'A', online: 1, status } as DeviceRecord);
  store(businessFree);
  // A status that does not block leaves the condition to the stage, so the device must be ready
  // before it can count as online.
  setDeviceReadiness('A', { stage: 'ready' });
  const { result } = renderHook(() => useDeviceActivity('A'));
  // Applies one change inside `act`, so that the hook has rendered again before its text and
  // percent are read.
  const after = (change: () => void) => {
    act(change);
    return [result.current.textId, result.current.percent];
  };
  const tellRate = (rate: number, outcome?: LayerModeSwitchResult) => () =>
    emitReport('A', Tag.layerModeSwitchTag, { rate, result: outcome });

  // The second round must begin at 0 although the first ended at 100. A rate left over from the
  // earlier switch would fail here.
  for (const _ of ['first', 'second']) {
    expect(after(() => store(layerModeSwitch))).toEqual(['layer-mode-switch', 0]);
    expect(after(tellRate(40))).toEqual(['layer-mode-switch', 40]);
    // The status is still `layerModeSwitch` at 100, so the percent stays and only the text turns
    // to the restart.
    expect(after(tellRate(100, LayerModeSwitchResult.switchSuccess))).toEqual(['device-info-restart-loading', 100]);
    expect(after(() => store(businessFree))[1]).toBeUndefined();
  }

  const tellExport = () =>
    emitReport('A', Tag.logExportProgressTag, { nodeId: 0, progress: 30, status: LogExportStatus.exporting });
  // Unlike the layer mode switch, an export has no percent until its first report arrives.
  expect(after(() => store(isInTheCompressedLog))).toEqual(['log-exporting', undefined]);
  expect(after(tellExport)).toEqual(['log-exporting', 30]);
});
