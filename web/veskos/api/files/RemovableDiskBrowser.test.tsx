// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { ConfigManage } from '../../foundation/config/configManage';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import * as logs from '../endpoints/logs';
import { chooseFolder } from './chooseFiles';
import { DiskDialogHost } from './DiskDialogHost';
import { RemovableDiskBrowser } from './RemovableDiskBrowser';

afterEach(cleanup);

const success = <Data,>(data: Data) => ({ code: 0, message: '', data }) as const;

function serveDisks(letters: readonly string[]): void {
  const disks = letters.map(
    (letter) =>
      ({ path: `${letter}:\\`, diskNumber: letter, busType: 'USB', name: letter, driveType: 'Removable' }) as const,
  );
  vi.spyOn(logs, 'fetchUDiskList').mockImplementation(async () => success([...disks]));
  vi.spyOn(logs, 'putSoftwareLogEnable').mockResolvedValue(success(undefined) as never);
}

const isReady = () => document.querySelector<HTMLButtonElement>('.ant-btn-primary')?.disabled === false;

test('several pictures are chosen at once, and a damaged or huge one has an icon in place of its picture', async () => {
  serveDisks(['E']);
  vi.spyOn(logs, 'getVideoStationFileList').mockImplementation(async ({ dirPath: folder }) =>
    success(
      ['a.png', 'b.png', 'c.png'].map((name) => ({ filePath: folder + name, isDir: false, size: 9, updateTime: 1 })),
    ),
  );
  const [use, onClose] = [vi.fn(async () => undefined), vi.fn()];
  const files = { titleId: 'udisk', snList: [], extensions: ['png'], isMultiple: true } as const;
  render(<RemovableDiskBrowser request={{ files, use }} onClose={onClose} />);

  const fileButton = (name: string) => screen.findByTitle(name);
  const damaged = (await fileButton('b.png')).querySelector('img') ?? expect.unreachable();
  fireEvent.error(damaged);
  const huge = (await fileButton('c.png')).querySelector('img') ?? expect.unreachable();
  expect(huge.style.visibility).toBe('hidden');
  for (const side of ['naturalWidth', 'naturalHeight']) Object.defineProperty(huge, side, { value: 16_000 });
  fireEvent.load(huge);
  expect((await fileButton('c.png')).querySelector('img')).toBeNull();
  expect((await fileButton('b.png')).querySelector('img')).toBeNull();
  expect((await fileButton('a.png')).querySelector('img')).not.toBeNull();

  for (const name of ['a.png', 'b.png', 'c.png', 'b.png']) fireEvent.click(await fileButton(name));
  // A double click leaves its file chosen.
  fireEvent.click(await fileButton('c.png'), { detail: 2 });
  await act(async () => fireEvent.click(document.querySelector('.ant-btn-primary') ?? expect.unreachable()));
  expect(use).toHaveBeenCalledWith(['E:\\a.png', 'E:\\c.png'], expect.any(Function));
  expect(onClose).toHaveBeenCalled();
});

test('files that were taken are not taken again when another one of the choice has failed', async () => {
  serveDisks(['E']);
  vi.spyOn(logs, 'getVideoStationFileList').mockResolvedValue(
    success(['a.pdf', 'b.pdf'].map((name) => entry(`E:\\${name}`))),
  );
  const use = vi.fn(async (_: string[], onTaken?: (path: string) => void) => {
    onTaken?.('E:\\a.pdf');
    return 'b.pdf: busy';
  });
  const files = { titleId: 'udisk', snList: [], extensions: ['pdf'], isMultiple: true } as const;
  render(<RemovableDiskBrowser request={{ files, use }} onClose={vi.fn()} />);
  for (const name of ['a.pdf', 'b.pdf']) fireEvent.click(await screen.findByTitle(name));
  await pressOk();
  await pressOk();
  expect(use.mock.calls.map(([paths]) => paths)).toEqual([['E:\\a.pdf', 'E:\\b.pdf'], ['E:\\b.pdf']]);
});

const entry = (filePath: string, isDir = false) => ({ filePath, isDir, size: 9, updateTime: 1 });
const BUTTON = '.ant-btn-primary';
const pressOk = () => act(async () => fireEvent.click(document.querySelector(BUTTON) ?? expect.unreachable()));

/** Opens a dialog for the place of an export, and gives what it writes. */
function openExport() {
  const use = vi.fn(async () => 'full');
  const target = { titleId: 'udisk', snList: [], name: 'EDID', extension: 'bin' } as const;
  setPageLanguage(LocaleId.enUS);
  render(<RemovableDiskBrowser request={{ target, use }} onClose={vi.fn()} />, { wrapper: PageLanguageProvider });
  return use;
}

test('nothing is written to the old disk or folder while another one is being read', async () => {
  serveDisks(['E', 'F']);
  vi.spyOn(logs, 'getVideoStationFileList').mockImplementation(({ dirPath }) =>
    dirPath === 'E:\\' ? Promise.resolve(success([entry('E:\\old', true)])) : new Promise(() => {}),
  );
  openExport();
  await expect.poll(isReady).toBe(true);
  fireEvent.doubleClick(await screen.findByTitle('old'));
  await expect.poll(isReady).toBe(false);
  fireEvent.click(document.querySelector('.folder-step') ?? expect.unreachable());
  await expect.poll(isReady).toBe(true);
  fireEvent.click(screen.getByRole('button', { name: 'F' }));
  await expect.poll(isReady).toBe(false);
});

test('the shown disk stays when another is plugged in, and no other takes its place when it is pulled out', async () => {
  serveDisks(['F']);
  vi.spyOn(logs, 'getVideoStationFileList').mockResolvedValue(success([]));
  const use = openExport();
  await expect.poll(isReady).toBe(true);
  serveDisks(['E', 'F']);
  await screen.findByRole('button', { name: 'E' });
  await pressOk();
  expect(use).toHaveBeenLastCalledWith(['F:\\EDID.bin'], expect.any(Function));

  const failedLook = vi.spyOn(logs, 'fetchUDiskList').mockResolvedValue({ code: ReplyCode.failure, data: [] });
  failedLook.mockClear();
  await expect.poll(() => failedLook.mock.calls.length).toBeGreaterThan(1);
  expect(isReady()).toBe(true);

  serveDisks([]);
  await expect.poll(isReady).toBe(false);
  serveDisks(['E', 'F']);
  fireEvent.click(await screen.findByRole('button', { name: 'F', pressed: false }));
  await expect.poll(isReady).toBe(true);
  serveDisks(['E']);
  await expect.poll(isReady).toBe(false);
  fireEvent.click(screen.getByRole('button', { name: 'E' }));
  await expect.poll(isReady).toBe(true);
  await pressOk();
  expect(use).toHaveBeenLastCalledWith(['E:\\EDID.bin'], expect.any(Function));
});

test('what lies on the disk is looked at once more before a file there is replaced', async () => {
  serveDisks(['E']);
  const list = vi.spyOn(logs, 'getVideoStationFileList').mockResolvedValue(success([]));
  const use = openExport();
  await expect.poll(isReady).toBe(true);
  list.mockResolvedValue(success([entry('E:\\EDID.bin')]));
  await pressOk();
  expect(use).not.toHaveBeenCalled();
  expect(document.querySelector('.disk-replaces')).not.toBeNull();
  await pressOk();
  expect(use).toHaveBeenCalledWith(['E:\\EDID.bin'], expect.any(Function));
});

test('a type that is typed without its dot is still an extension, and an empty one is none', async () => {
  serveDisks(['E']);
  vi.spyOn(logs, 'getVideoStationFileList').mockResolvedValue(success([]));
  const use = openExport();
  await expect.poll(isReady).toBe(true);
  for (const [typed, written] of [
    ['dat', 'E:\\EDID.dat'],
    ['', 'E:\\EDID'],
  ] as const) {
    fireEvent.change(document.querySelector('#disk-file-type') ?? expect.unreachable(), { target: { value: typed } });
    await pressOk();
    expect(use).toHaveBeenLastCalledWith([written], expect.any(Function));
  }
});

test('a file that is clicked gives an export its name, also one without an extension', async () => {
  serveDisks(['E']);
  vi.spyOn(logs, 'getVideoStationFileList').mockImplementation(async ({ dirPath: folder }) =>
    success(
      ['Foyer 2.bin', 'README'].map((name) => ({ filePath: folder + name, isDir: false, size: 9, updateTime: 1 })),
    ),
  );
  const target = { titleId: 'udisk', snList: [], name: 'EDID', extension: 'bin' } as const;
  render(<RemovableDiskBrowser request={{ target, use: vi.fn() }} onClose={vi.fn()} />);
  const readName = () => document.querySelector<HTMLInputElement>('#disk-file-name')?.value;
  fireEvent.click(await screen.findByTitle('Foyer 2.bin'));
  expect(readName()).toBe('Foyer 2');
  fireEvent.click(await screen.findByTitle('README'));
  expect(readName()).toBe('README');
});

test('files go into a folder, also under a name that none can have, and all that they replace there are named', async () => {
  serveDisks(['E']);
  const names = ['Gala', 'Tour', 'Other'].map((name) => entry(`E:\\${name}.Orlan Profile`));
  vi.spyOn(logs, 'getVideoStationFileList').mockResolvedValue(success(names));
  vi.spyOn(ConfigManage, 'getExpandCfg').mockReturnValue({ isBigConsole: true } as never);
  const use = vi.fn(async () => undefined);
  await chooseFolder({ titleId: 'udisk', snList: [], names: ['?', 'tour', 'Gala'], extension: 'Orlan Profile' }, use);
  setPageLanguage(LocaleId.enUS);
  render(<DiskDialogHost />, { wrapper: PageLanguageProvider });

  await expect.poll(isReady).toBe(true);
  expect(document.querySelector('.disk-replaces')?.textContent).toMatch(/: Gala.Orlan Profile, Tour.Orlan Profile$/);
  await act(async () => fireEvent.click(document.querySelector('.ant-btn-primary') ?? expect.unreachable()));
  expect(use).toHaveBeenCalledWith('E:\\');
});

test('an export that names its files after the typed name says which of them replace others', async () => {
  serveDisks(['E']);
  const names = ['show-A.log', 'show.log'].map((name) => entry(`E:\\${name}`));
  vi.spyOn(logs, 'getVideoStationFileList').mockResolvedValue(success(names));
  const toFiles = (path: string) => [`${path.replace(/^.*\\|\.log$/g, '')}-A.log`];
  const target = { titleId: 'udisk', snList: [], name: 'show', extension: 'log', toFiles } as const;
  render(<RemovableDiskBrowser request={{ target, use: vi.fn() }} onClose={vi.fn()} />);
  await expect.poll(() => document.querySelector('.disk-replaces')?.textContent).toMatch(/ show-A.log$/);
});

test('a disk that is still being read is not called unreadable when the one before it answers', async () => {
  serveDisks(['E', 'F']);
  let answer = (_: ReturnType<typeof success<[]>>) => {};
  vi.spyOn(logs, 'getVideoStationFileList').mockImplementation(
    ({ dirPath }) =>
      new Promise((resolve) => {
        if (dirPath.startsWith('E')) answer = resolve;
      }),
  );
  const files = { titleId: 'udisk', snList: [], extensions: ['png'] } as const;
  render(<RemovableDiskBrowser request={{ files, use: vi.fn() }} onClose={vi.fn()} />, {
    wrapper: PageLanguageProvider,
  });
  fireEvent.click(await screen.findByRole('button', { name: 'F' }));
  await act(async () => answer(success([])));
  expect(document.querySelector('.disk-files p')).toBeNull();
});
