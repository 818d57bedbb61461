import { EventEmitter } from 'node:events';
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { CDPSession } from 'puppeteer-core';
import { expect, onTestFinished, test, vi } from 'vitest';
import { makeFolder } from '../../tests/support/isolatedRun';
import { PageRuleKeeper } from './PageRuleKeeper';

test('a file that cannot be moved to its place is told by its name, and one that can is moved in silence', async () => {
  const folder = makeFolder({ taken: 'a file where a folder is wanted' });
  let arrivals = '';
  const send = vi.fn(async (_method: string, { downloadPath = '' }) => {
    arrivals = downloadPath;
  });
  const browser = Object.assign(new EventEmitter(), { send });
  const tellFailure = vi.fn(async () => {});
  const keeper = new PageRuleKeeper(browser as unknown as CDPSession, { getFolder: () => folder, tellFailure });
  onTestFinished(() => keeper.stop());
  const placeDownload = vi.fn((name: string) => join(folder, name === 'lost.cfg' ? 'taken' : 'plugIn', name));
  await keeper.set('window', new EventEmitter() as unknown as CDPSession, { placeDownload });

  for (const [guid, suggestedFilename] of [
    ['1', 'lost.cfg'],
    ['2', 'kept.cfg'],
  ] as const) {
    browser.emit('Browser.downloadWillBegin', { frameId: 'window', guid, url: 'http://page/', suggestedFilename });
    await vi.waitFor(() => expect(placeDownload).toHaveBeenCalledWith(suggestedFilename));
    writeFileSync(join(arrivals, guid), 'buttons');
    browser.emit('Browser.downloadProgress', { guid, state: 'completed' });
  }
  await expect.poll(() => readdirSync(arrivals)).toEqual([]);
  expect(readFileSync(join(folder, 'plugIn/kept.cfg'), 'utf8')).toBe('buttons');
  expect(tellFailure.mock.calls).toEqual([['lost.cfg', expect.stringMatching(/EEXIST|ENOTDIR/)]]);
});
