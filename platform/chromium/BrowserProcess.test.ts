import { chmodSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { makeFolder, writeFiles } from '../../tests/support/isolatedRun';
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
