import { EventEmitter } from 'node:events';
import { chmodSync } from 'node:fs';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { makeFolder, writeFiles } from '../../tests/support/isolatedRun';
import type { WindowOptions } from '../index';
import { BrowserProcess } from './BrowserProcess';

test.skipIf(process.platform === 'win32')('a browser that ends at once is named, with its exit status', async () => {
  const folder = makeFolder();
  writeFiles(folder, { browser: '#!/bin/sh\nexec 3<&- 4>&-\nsleep 0.1\nexit 7\n' });
  const browser = join(folder, 'browser');
  chmodSync(browser, 0o755);
  vi.stubEnv('VESKO_BROWSER', browser);
  const options = {
    userDataPath: folder,
    crashDumpsPath: folder,
    pageCookie: { name: 'key', value: 'x' },
    acceptsCertificateError: () => false,
  };
  const launch = BrowserProcess.launch(options, false, { getFolder: () => folder, tellFailure: vi.fn() });
  await expect(launch).rejects.toThrow(`ended at once (7). To see why, start ${browser} yourself.`);
});

test('a window that comes after nobody waits for it any more is closed, since it would stay black', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const send = vi.fn(async (_method: string, _params: { url: string }) => ({ targetId: 'late' }));
  const session = Object.assign(new EventEmitter(), { send });
  const browser: BrowserProcess = Reflect.construct(BrowserProcess, [{}, { browser: session }, {}]);
  const opening = expect(browser.openWindow({} as WindowOptions)).rejects.toThrow('did not open a window');
  await vi.advanceTimersByTimeAsync(20_000);
  await opening;
  const url = send.mock.calls[0]?.[1].url;
  session.emit('Target.targetCreated', { targetInfo: { type: 'page', url, targetId: 'late' } });
  expect(send).toHaveBeenLastCalledWith('Target.closeTarget', { targetId: 'late' });
});
