// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { MaintainDeviceRow } from '../../../api/stores/deviceMaintain';
import { ModelId } from '../../../foundation/enums/device';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { UpgradeDialog } from './maintainDialogs';

vi.mock('../../../foundation/logging/logger');

afterEach(cleanup);

test('a package cannot be sent any more while the one in its place is being read', async () => {
  await setPageLanguage(LocaleId.enUS);
  const modelId = ModelId.Fyrn3;
  const answers: ((version: string) => void)[] = [];
  const selectFiles = async () => ({ code: 0, data: { fileList: ['D:/package.img'] } });
  const upgrade = () =>
    new Promise((resolve) => {
      answers.push((version) => resolve({ code: 0, data: { packPath: version, packInfo: { version, modelId } } }));
    });
  vi.stubGlobal('desktopBridge', { selectFiles, upgrade });
  const row = { sn: 'A', key: 'A', modelId, version: 'V1.0', deviceName: 'Main' } as MaintainDeviceRow;
  render(<UpgradeDialog rows={[row]} onDone={() => {}} onClose={() => {}} />, { wrapper: PageLanguageProvider });
  const choose = document.querySelector('[data-command=choose]') ?? expect.unreachable();
  const isReady = () => !document.querySelector<HTMLButtonElement>('.ant-modal-footer .ant-btn-primary')?.disabled;

  await act(async () => void fireEvent.click(choose));
  await act(async () => answers[0]?.('V2.0'));
  expect(isReady()).toBe(true);
  await act(async () => void fireEvent.click(choose));
  expect(isReady()).toBe(false);
  await act(async () => answers[1]?.('V3.0'));
  expect(isReady()).toBe(true);
});
