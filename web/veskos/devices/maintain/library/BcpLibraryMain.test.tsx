import '../../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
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
