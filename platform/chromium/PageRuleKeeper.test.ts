/*
 * Runs PageRuleKeeper against real temporary folders and a browser made of an EventEmitter with a
 * `send` function. The awaited `keeper.set` makes the arrivals folder and hands its path to
 * `send`, where the download tests pick it up. They then write a file there under the download's
 * guid, as the browser would, and emit the begin and progress events by hand. The keeper works on
 * after an emit returns, so results are polled or awaited.
 */
import { EventEmitter } from 'node:events';
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import { expect, onTestFinished, test, vi } from 'vitest';
import { makeFolder } from '../../tests/support/isolatedRun';
import type { BrowserSession } from './BrowserSession';
import { PageRuleKeeper } from './PageRuleKeeper';

test('a small file that arrives before its window is known still goes to its place', async () => {
  const folder = makeFolder({});
  let arrivals = '';
  const send = vi.fn(async (_method: string, { downloadPath = '' }) => {
    arrivals = downloadPath;
  });
  const browser = Object.assign(new EventEmitter(), { send });
  const keeper = new PageRuleKeeper(browser as unknown as BrowserSession, {
    getFolder: () => folder,
    tellFailure: async () => {},
  });
  onTestFinished(() => keeper.stop());
  const frameTree = { frame: { id: 'window' }, childFrames: [{ frame: { id: 'inner' } }] };
  // The frame tree takes 50 ms to come, so the download completes while `findOwner` is still
  // searching for the frame `inner`.
  const page = Object.assign(new EventEmitter(), { send: () => setTimeout(50, { frameTree }) });
  const placeDownload = (name: string) => join(folder, 'plugIn', name);
  await keeper.set('window', page as unknown as BrowserSession, { placeDownload });

  writeFileSync(join(arrivals, '1'), 'buttons');
  const download = { frameId: 'inner', guid: '1', url: 'http://page/', suggestedFilename: 'small.cfg' };
  browser.emit('Browser.downloadWillBegin', download);
  browser.emit('Browser.downloadProgress', { guid: '1', state: 'completed' });
  await expect.poll(() => readdirSync(arrivals)).toEqual([]);
  // Had the keeper not waited for the place, `small.cfg` would lie directly in the folder, which
  // is the target until the owner is known.
  expect(readdirSync(folder)).toEqual(['plugIn']);
});

test('a file that cannot be moved to its place is told by its name, and one that can is moved in silence', async () => {
  // `taken` is a file, so the `mkdir` for `taken/lost.cfg` fails and the keeper reports that
  // instead of throwing.
  const folder = makeFolder({ taken: 'a file where a folder is wanted' });
  let arrivals = '';
  const send = vi.fn(async (_method: string, { downloadPath = '' }) => {
    arrivals = downloadPath;
  });
  const browser = Object.assign(new EventEmitter(), { send });
  const tellFailure = vi.fn(async () => {});
  const keeper = new PageRuleKeeper(browser as unknown as BrowserSession, { getFolder: () => folder, tellFailure });
  onTestFinished(() => keeper.stop());
  const placeDownload = vi.fn((name: string) => join(folder, name === 'lost.cfg' ? 'taken' : 'plugIn', name));
  // This page needs no `send`: the downloads name the frame `window`, which is itself a key of the
  // ruled windows, so no frame tree is asked for.
  await keeper.set('window', new EventEmitter() as unknown as BrowserSession, { placeDownload });

  for (const [guid, suggestedFilename] of [
    ['1', 'lost.cfg'],
    ['2', 'kept.cfg'],
  ] as const) {
    browser.emit('Browser.downloadWillBegin', { frameId: 'window', guid, url: 'http://page/', suggestedFilename });
    await expect.poll(() => placeDownload).toHaveBeenCalledWith(suggestedFilename, expect.any(Promise));
    writeFileSync(join(arrivals, guid), 'buttons');
    browser.emit('Browser.downloadProgress', { guid, state: 'completed' });
  }
  // The arrived file is removed even after a failed move, and only once the failure has been told,
  // so an empty folder means that both downloads are dealt with.
  await expect.poll(() => readdirSync(arrivals)).toEqual([]);
  expect(readFileSync(join(folder, 'plugIn/kept.cfg'), 'utf8')).toBe('buttons');
  expect(tellFailure.mock.calls).toEqual([['lost.cfg', expect.stringMatching(/EEXIST|ENOTDIR/)]]);
});

test('a file that is on its way when its window closes still comes, and one that is cancelled then is told', async () => {
  const folder = makeFolder();
  let behavior = { downloadPath: '', eventsEnabled: false };
  const send = async (_method: string, setting: Partial<typeof behavior>) => {
    // Starting from the defaults makes a call with only `behavior: 'default'` switch the events
    // off again.
    behavior = { downloadPath: '', eventsEnabled: false, ...setting };
  };
  const browser = Object.assign(new EventEmitter(), { send });
  const keeper = new PageRuleKeeper(browser as unknown as BrowserSession, {
    getFolder: () => folder,
    tellFailure: async () => {},
  });
  onTestFinished(() => keeper.stop());
  const ends: Promise<void>[] = [];
  // Returns no path, so the files keep their names and go to the general downloads folder.
  const placeDownload = (_name: string, ended: Promise<void>) => void ends.push(ended);
  await keeper.set('window', new EventEmitter() as unknown as BrowserSession, { placeDownload });
  const arrivals = behavior.downloadPath;
  for (const guid of ['1', '2']) {
    browser.emit('Browser.downloadWillBegin', { frameId: 'window', guid, url: '', suggestedFilename: `${guid}.log` });
  }
  await expect.poll(() => ends).toHaveLength(2);

  await keeper.forget('window');
  for (const [guid, state] of Object.entries({ 1: 'completed', 2: 'canceled' })) {
    writeFileSync(join(arrivals, guid), 'lines');
    // Progress is told only while events are on. If `forget` reset the behavior with two downloads
    // under way, `ends[0]` would never settle.
    if (behavior.eventsEnabled) browser.emit('Browser.downloadProgress', { guid, state });
  }
  await ends[0];
  await expect(ends[1]).rejects.toThrow('cancelled');
  expect(readdirSync(folder)).toEqual(['1.log']);
  // The reset comes after the last download has ended, hence the poll.
  await expect.poll(() => behavior.eventsEnabled).toBe(false);
});

test('a full disk keeps files from their place only as long as it is full', async () => {
  const folder = makeFolder({});
  // The folder `temp` does not exist yet, so `mkdtemp` fails with ENOENT.
  vi.stubEnv('TMPDIR', join(folder, 'temp'));
  const send = vi.fn(async () => {});
  const browser = Object.assign(new EventEmitter(), { send });
  const keeper = new PageRuleKeeper(browser as unknown as BrowserSession, {
    getFolder: () => folder,
    tellFailure: async () => {},
  });
  onTestFinished(() => keeper.stop());
  const openWindow = (id: string) => keeper.set(id, new EventEmitter() as unknown as BrowserSession, {});
  await expect(openWindow('first')).rejects.toThrow('ENOENT');
  mkdirSync(join(folder, 'temp'));
  await openWindow('second');
  // The first window failed before its call to the browser. The second got through because the
  // failed attempt is not kept.
  expect(send).toHaveBeenCalledOnce();
});
