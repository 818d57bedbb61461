import '../../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, onTestFinished, test } from 'vitest';
import type { MaintainDeviceRow } from '../../../api/stores/deviceMaintain';
import { UpgradeDialog } from './maintainDialogs';

afterEach(cleanup);

test('while another package is tested, the one before is no longer chosen', async () => {
  const ends: ((packPath: string) => void)[] = [];
  const upgrade = () =>
    new Promise((resolve) => {
      const packInfo = { version: 'V2.0', modelId: 5141 };
      ends.push((packPath) => resolve({ code: 0, data: { packPath, packInfo } }));
    });
  const selectFiles = async () => ({ code: 0, data: { fileList: ['/chosen.img'] } });
  Object.assign(window, { desktopBridge: { selectFiles, upgrade } });
  onTestFinished(() => void Reflect.deleteProperty(window, 'desktopBridge'));

  const row = { sn: 'A', deviceName: 'Main', modelId: 5141, version: 'V1.0' } as MaintainDeviceRow;
  render(<UpgradeDialog rows={[row]} onDone={() => {}} onClose={() => {}} />);
  const readChosen = () => document.querySelector('.file-choice .ellipsis')?.textContent;
  for (const [index, name] of ['first.img', 'second.img'].entries()) {
    fireEvent.click(document.querySelector('[data-command=choose]') ?? expect.unreachable());
    await expect.poll(() => ends.length).toBe(index + 1);
    await expect.poll(readChosen).toBe('');
    ends[index]?.(`/packages/${name}`);
    await expect.poll(readChosen).toBe(name);
  }
});
