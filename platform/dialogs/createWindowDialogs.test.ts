import { mkdirSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { Window } from 'happy-dom';
import { expect, test, vi } from 'vitest';
import { FakePlatform } from '../../tests/support/FakePlatform';
import { makeFolder } from '../../tests/support/isolatedRun';
import type { PageLink } from '../index';
import { createWindowDialogs } from './createWindowDialogs';

/** What holds up the disk, by the paths that it concerns. */
const held = vi.hoisted(() => new Map<string, Promise<void>>());
const asked = vi.hoisted((): string[] => []);
vi.mock('node:fs/promises', async (importOriginal) => {
  const disk = await importOriginal<typeof import('node:fs/promises')>();
  const slowly = (act: (path: string) => Promise<unknown>) => {
    return async (path: string) => {
      asked.push(path);
      await held.get(path);
      return act(path);
    };
  };
  return { ...disk, stat: slowly(disk.stat), readdir: slowly(disk.readdir) };
});

/** Has the disk keep everybody waiting who asks for one of these paths. Gives what ends that. */
function hold(...paths: string[]): () => void {
  let end = () => {};
  const ended = new Promise<void>((resolve) => {
    end = resolve;
  });
  for (const path of paths) held.set(path, ended);
  return end;
}

function startDesktop(home: string) {
  const desktop = new FakePlatform({ isPackaged: true, resourcesPath: '', appRoot: '' }, home);
  return { desktop, dialogs: createWindowDialogs(desktop) };
}

/** Opens a dialog to save a file, and gives the hands of an operator at its page. */
const openSaveDialog = (home: string, start = 'show') => openDialogOn(startDesktop(home), join(home, start));

async function openDialogOn({ desktop, dialogs }: ReturnType<typeof startDesktop>, defaultPath: string) {
  const saved = dialogs.showSaveDialog({ defaultPath });
  const isOpening = (window: (typeof desktop.windows)[number]) => window.loads.length > 0 && !window.isDestroyed();
  const window = await vi.waitUntil(() => desktop.windows.find(isOpening), 15_000);
  const link: PageLink = {
    send: (message) => window.events.emit('page-message', structuredClone(message), window.postMessage),
    onMessage: (listener) => Object.assign(window, { postMessage: listener }),
  };

  const page = new Window();
  const { document } = page;
  document.write(decodeURIComponent(window.loads[0]?.replace(/^.*?,/, '') ?? ''));
  const scope = { link, document, addEventListener: page.addEventListener.bind(page) };
  new Function(...Object.keys(scope), window.options.preload?.source ?? '')(...Object.values(scope));
  page.dispatchEvent(new page.Event('DOMContentLoaded'));
  window.endLoad();

  const find = (id: string) => document.getElementById(id) as unknown as HTMLInputElement;
  return {
    saved,
    find,
    isOpen: () => !window.isDestroyed(),
    cancel: () => window.destroy(),
    listed: () => [...document.querySelectorAll('.name')].map(({ textContent }) => textContent),
    places: () => [...document.querySelectorAll('#places :not([hidden])')].map(({ textContent }) => textContent),
    openPlace: (path: string) =>
      (document.querySelector(`#places [title="${path}"]`) as unknown as HTMLElement).click(),
    select: (name: string) => (document.querySelector(`.name[title="${name}"]`) as unknown as HTMLElement).click(),
    save: () => find('accept').click(),
    type(id: string, text: string) {
      find(id).value = text;
      document.getElementById(id)?.dispatchEvent(new page.Event('input'));
    },
    press: (id: string, key: string) =>
      document.getElementById(id)?.dispatchEvent(new page.KeyboardEvent('keydown', { key, bubbles: true })),
  };
}

/** Lets everything happen that waits for no disk. */
const settle = () => new Promise((resolve) => setTimeout(resolve, 50));

test('a file goes into the folder that is shown, though its disk is slow and the one before answers last', async () => {
  const home = makeFolder({ 'Desktop/a': '', 'Documents/b': '' });
  const { saved, find, isOpen, listed, openPlace, save } = await openSaveDialog(home);
  await expect.poll(listed).toEqual(['Desktop', 'Documents']);
  const [endDesktop, endDocuments] = [hold(join(home, 'Desktop')), hold(join(home, 'Documents'))];
  openPlace(join(home, 'Desktop'));
  openPlace(join(home, 'Documents'));
  save();
  save();
  endDesktop();
  await settle();
  expect([isOpen(), listed(), find('folder').value]).toEqual([true, [], join(home, 'Documents')]);
  endDocuments();
  expect(await saved).toBe(join(home, 'Documents/show'));
});

test('what is changed while the disk thinks about a choice takes the choice back', async () => {
  const home = makeFolder({ 'Desktop/a': '' });
  const { saved, isOpen, listed, save, type } = await openSaveDialog(home);
  await expect.poll(listed).toEqual(['Desktop']);
  const end = hold(home);
  save();
  await settle();
  type('name', 'other');
  end();
  await settle();
  expect(isOpen()).toBe(true);
  type('folder', join(home, 'Desktop'));
  save();
  expect(await saved).toBe(join(home, 'Desktop/other'));
});

test('a folder that is typed as the name is entered, and the file keeps the name that was proposed', async () => {
  const home = makeFolder({ 'Desktop/a': '' });
  const { saved, find, listed, save, type } = await openSaveDialog(home);
  await expect.poll(listed).toEqual(['Desktop']);
  type('name', 'Desktop');
  save();
  await expect.poll(listed).toEqual(['a']);
  expect([find('name').value, find('accept').textContent]).toEqual(['show', 'Save']);
  save();
  expect(await saved).toBe(join(home, 'Desktop/show'));
});

test('a name that was typed stays when a folder is opened by the button', async () => {
  const home = makeFolder({ 'Desktop/a': '' });
  const { saved, find, listed, select, save, type } = await openSaveDialog(home);
  await expect.poll(listed).toEqual(['Desktop']);
  type('name', 'Gala');
  select('Desktop');
  save();
  await expect.poll(listed).toEqual(['a']);
  expect(find('name').value).toBe('Gala');
  save();
  expect(await saved).toBe(join(home, 'Desktop/Gala'));
});

test('nothing is written into another folder that has taken the path of the one that is shown', async () => {
  const home = makeFolder({ 'stick/old': '' });
  const { saved, find, listed, save } = await openSaveDialog(home, 'stick/show');
  await expect.poll(listed).toEqual(['old']);
  renameSync(join(home, 'stick'), join(home, 'pulled'));
  save();
  await expect.poll(() => find('notice').textContent).toContain('was not found');
  mkdirSync(join(home, 'stick'));
  writeFileSync(join(home, 'stick/next'), '');
  save();
  await expect.poll(listed).toEqual(['next']);
  expect(find('notice').textContent).toContain('replaced by another folder');
  save();
  expect(await saved).toBe(join(home, 'stick/show'));
});

test('the Enter key asks for a file, and never answers whether to replace it', async () => {
  const home = makeFolder({ show: '' });
  const { saved, find, isOpen, press, save } = await openSaveDialog(home);
  await expect.poll(() => find('name').value).toBe('show');
  for (const _ of [1, 2, 3]) {
    press('name', 'Enter');
    await expect.poll(() => find('accept').textContent).toBe('Replace');
  }
  expect(isOpen()).toBe(true);
  save();
  expect(await saved).toBe(join(home, 'show'));
});

test('on Windows a dialog works while a network drive is away', async () => {
  vi.spyOn(process, 'platform', 'get').mockReturnValue('win32');
  const home = makeFolder({ 'Desktop/a': '' });
  hold('Z:\\', join(home, 'away'), join(home, 'away/new'));
  const { find, listed, places, openPlace, cancel } = await openSaveDialog(home, 'away/new');
  expect(find('folder').value).toBe(join(home, 'away'));
  await expect.poll(places).toEqual(['Home', 'Desktop']);
  openPlace(home);
  await expect.poll(listed).toEqual(['Desktop']);
  await cancel();

  // Calls that are never answered would in the end take the way of all others.
  const next = await openSaveDialog(home);
  await expect.poll(next.places).toEqual(['Home', 'Desktop']);
  expect(asked.filter((path) => path === 'Z:\\')).toHaveLength(1);
  await next.cancel();
});

test('a dialog begins in the folder of the last choice, or at home when that is gone', async () => {
  const home = makeFolder({ 'Desktop/a': '' });
  const run = startDesktop(home);
  const first = await openDialogOn(run, 'show');
  await expect.poll(first.listed).toEqual(['Desktop']);
  first.openPlace(join(home, 'Desktop'));
  await expect.poll(first.listed).toEqual(['a']);
  first.save();
  expect(await first.saved).toBe(join(home, 'Desktop/show'));

  const second = await openDialogOn(run, 'next');
  await expect.poll(second.listed).toEqual(['a']);
  expect([second.find('folder').value, second.find('name').value]).toEqual([join(home, 'Desktop'), 'next']);
  await second.cancel();
  renameSync(join(home, 'Desktop'), join(home, 'Gone'));
  const third = await openDialogOn(run, 'next');
  await expect.poll(third.listed).toEqual(['Gone']);
  await third.cancel();
});
