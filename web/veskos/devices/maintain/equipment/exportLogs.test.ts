import { expect, onTestFinished, test, vi } from 'vitest';
import { askOperator } from '../../../api/changes/askOperator';
import * as logs from '../../../api/endpoints/logs';
import type { MaintainDeviceRow } from '../../../api/stores/deviceMaintain';
import { exportDeviceLogs } from './exportLogs';

vi.mock('../../../api/changes/askOperator', () => ({ askOperator: vi.fn(async () => false) }));

test('older logs of the same devices are replaced by an export only once the operator has agreed', async () => {
  const saveFile = async () => ({ code: 0, data: { filePath: 'D:\\logs\\show.log' } });
  vi.stubGlobal('window', { desktopBridge: { saveFile } });
  onTestFinished(() => void vi.unstubAllGlobals());
  const files = ['show-A.log', 'show-C.log', 'show.log'].map((name) => `D:\\logs\\${name}`);
  const data = files.map((filePath) => ({ filePath, isDir: false, size: 9, updateTime: 1 }));
  const success = { code: 0, message: '', data: undefined } as const;
  const list = vi.spyOn(logs, 'getVideoStationFileList').mockResolvedValue({ ...success, data });
  const send = vi.spyOn(logs, 'putLogexportStream').mockResolvedValue(success as never);

  const rows = ['A', 'B'].map((sn) => ({ sn }) as MaintainDeviceRow);
  await exportDeviceLogs(rows);
  expect(list).toHaveBeenCalledWith({ dirPath: 'D:\\logs\\' });
  expect(askOperator).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ names: ['show-A.log'] }));
  expect(send).not.toHaveBeenCalled();
  vi.mocked(askOperator).mockResolvedValueOnce(true);
  await exportDeviceLogs(rows);
  expect(send).toHaveBeenCalledOnce();
});
