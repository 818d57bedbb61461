import '../../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { holdReplies } from '../../../../../tests/support/holdReplies';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { LocaleId } from '../../../foundation/messages/localeId';
import { formatMessage } from '../../../foundation/messages/lookup';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { BcpLibraryMain } from './BcpLibraryMain';

afterEach(cleanup);

test('a file that is chosen while another one is being uploaded stays chosen', async () => {
  const { service, readSent } = await startLiveConsole();
  service.faults.add({ kind: 'delay', endpoint: 'POST vexhub/cabinet/upgrade', delayMs: 300 });
  render(<BcpLibraryMain onClose={() => {}} />);
  const find = (selector: string) => document.querySelector(selector) ?? expect.unreachable();
  const choose = (name: string) =>
    fireEvent.change(find('input[type=file]'), { target: { files: [new File(['x'], name)] } });
  const readChosen = () => find('.file-choice .ellipsis').textContent;
  const isReady = () => !find('[data-command=upload]').matches('[disabled], .ant-btn-loading');

  choose('first.rcfgx');
  await expect.poll(isReady).toBe(true);
  fireEvent.click(find('[data-command=upload]'));
  await expect.poll(() => readSent('POST vexhub/cabinet/upgrade').length).toBeGreaterThan(0);
  choose('second.rcfgx');
  expect(isReady()).toBe(false);
  await expect.poll(isReady).toBe(true);
  expect(readChosen()).toBe('second.rcfgx');
});

test('a new entry does not vanish by a slow list from before', async () => {
  let old = { held: 0, open: () => {} };
  await startLiveConsole({
    prepare({ service }) {
      old = holdReplies(service, 'GET vexhub/packet/list', 1);
    },
  });
  render(<BcpLibraryMain onClose={() => {}} />);
  await expect.poll(() => old.held).toBe(1);
  const find = (selector: string) => document.querySelector(selector) ?? expect.unreachable();
  fireEvent.change(find('input[type=file]'), { target: { files: [new File(['x'], 'Stage.rcfgx')] } });
  await expect.poll(() => find('[data-command=upload]').matches('[disabled]')).toBe(false);
  fireEvent.click(find('[data-command=upload]'));
  const countEntries = () => document.querySelectorAll('[data-entry]').length;
  await expect.poll(countEntries).toBeGreaterThan(0);
  const count = countEntries();
  old.open();
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(countEntries()).toBe(count);
});

test('an entry whose name no file can have is exported under what is left of it', async () => {
  const { service } = await startLiveConsole();
  service.happen(({ state }) => {
    for (const { cabinetLibraryList } of Object.values(state.devices)) {
      for (const entry of cabinetLibraryList) Object.assign(entry, { name: 'Touring 3.9/5.2', version: '' });
    }
  });
  const saveFile = vi.fn(async () => ({ code: 0, data: { filePath: '/home/library.bcp' } }));
  const handleExportDeviceBcpFile = vi.fn(async () => ({ code: 0 }));
  Object.assign(window, { desktopBridge: { saveFile, handleExportDeviceBcpFile } });
  onTestFinished(() => void Reflect.deleteProperty(window, 'desktopBridge'));
  render(<BcpLibraryMain onClose={() => {}} />);
  const findButton = () => document.querySelector('.export');
  await expect.poll(findButton).not.toBeNull();
  fireEvent.click(findButton() ?? expect.unreachable());
  await expect.poll(() => handleExportDeviceBcpFile.mock.calls).toHaveLength(1);
  expect(saveFile).toHaveBeenCalledWith(expect.objectContaining({ defaultPath: 'Touring 3.95.2.bcp' }));
  expect(handleExportDeviceBcpFile).toHaveBeenCalledWith(expect.objectContaining({ filePath: '/home/library.bcp' }));
});

test('a file that one device has refused is not sent to the others again, but the next file is', async () => {
  const [first, second] = ['SIM25116A', 'SIM25116B'];
  const { service, readSent, toasts } = await startLiveConsole({
    prepare: (simulator) =>
      simulator.service.happen(({ getDevice }) => {
        getDevice(second).baseInfo.projectInfo = { ...getDevice(first).baseInfo.projectInfo };
      }),
  });
  service.faults.add({ kind: 'refusal', code: 77, endpoint: 'POST vexhub/cabinet/upgrade', sn: second, times: 1 });
  await setPageLanguage(LocaleId.enUS);
  render(<BcpLibraryMain onClose={() => {}} />, { wrapper: PageLanguageProvider });
  const find = (selector: string) => document.querySelector(selector) ?? expect.unreachable();
  const isReady = () => !find('[data-command=upload]').matches('[disabled], .ant-btn-loading');
  const upload = () => fireEvent.click(find('[data-command=upload]'));
  const choose = async (name: string) => {
    fireEvent.change(find('input[type=file]'), { target: { files: [new File(['x'], name)] } });
    await expect.poll(isReady).toBe(true);
  };
  await choose('Touring V2.0.bcp');
  upload();
  await expect.poll(() => toasts).toHaveLength(1);
  await expect.poll(isReady).toBe(true);
  upload();
  await expect.poll(() => toasts.at(-1)).toBe(formatMessage({ id: 'BCP-cabinet-upload-success' }));
  expect(readSent('POST vexhub/cabinet/upgrade')).toHaveLength(3);
  await choose('Stage V1.0.bcp');
  upload();
  await expect.poll(() => readSent('POST vexhub/cabinet/upgrade')).toHaveLength(5);
});
