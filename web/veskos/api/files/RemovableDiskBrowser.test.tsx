// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { ConfigManage } from '../../foundation/config/configManage';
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
  vi.spyOn(logs, 'fetchUDiskList').mockResolvedValue(success(disks));
  vi.spyOn(logs, 'putSoftwareLogEnable').mockResolvedValue(success(undefined) as never);
}

const isReady = () => document.querySelector<HTMLButtonElement>('.ant-btn-primary')?.disabled === false;

test('several pictures are chosen at once, and a damaged one has an icon in place of its picture', async () => {
  serveDisks(['E']);
  vi.spyOn(logs, 'getVideoStationFileList').mockImplementation(async (folder) =>
    success(
      ['a.png', 'b.png', 'c.png'].map((name) => ({ filePath: folder + name, isDir: false, size: 9, updateTime: 1 })),
    ),
  );
  const [use, onClose] = [vi.fn(async () => undefined), vi.fn()];
  const files = { titleId: 'udisk', extensions: ['png'], isMultiple: true } as const;
  render(<RemovableDiskBrowser request={{ files, use }} onClose={onClose} />);

  const fileButton = (name: string) => screen.findByTitle(name);
  const damaged = (await fileButton('b.png')).querySelector('img') ?? expect.unreachable();
  fireEvent.error(damaged);
  expect((await fileButton('b.png')).querySelector('img')).toBeNull();
  expect((await fileButton('a.png')).querySelector('img')).not.toBeNull();

  for (const name of ['a.png', 'b.png', 'c.png', 'b.png']) fireEvent.click(await fileButton(name));
  await act(async () => fireEvent.click(document.querySelector('.ant-btn-primary') ?? expect.unreachable()));
  expect(use).toHaveBeenCalledWith(['E:\\a.png', 'E:\\c.png']);
  expect(onClose).toHaveBeenCalled();
});

test('nothing is written to the old disk while another one is being read', async () => {
  serveDisks(['E', 'F']);
  vi.spyOn(logs, 'getVideoStationFileList').mockImplementation((folder) =>
    folder.startsWith('E') ? Promise.resolve(success([])) : new Promise(() => {}),
  );
  const target = { titleId: 'udisk', name: 'EDID', extension: 'bin' } as const;
  setPageLanguage(LocaleId.enUS);
  render(<RemovableDiskBrowser request={{ target, use: vi.fn() }} onClose={vi.fn()} />, {
    wrapper: PageLanguageProvider,
  });
  await vi.waitUntil(isReady);

  fireEvent.click(screen.getByRole('button', { name: 'F' }));
  await vi.waitUntil(() => !isReady());
});

test('a file that is clicked while the next folder is read is not taken from that folder', async () => {
  serveDisks(['E']);
  const pending = { answer: () => {} };
  vi.spyOn(logs, 'getVideoStationFileList').mockImplementation(async (folder) => {
    const isSlow = folder.includes('old');
    if (isSlow) await new Promise<void>((resolve) => Object.assign(pending, { answer: resolve }));
    const toEntry = (name: string, isDir: boolean) => ({ filePath: folder + name, isDir, size: 9, updateTime: 1 });
    return success([toEntry('old', true), toEntry('show.vprj', false)]);
  });
  const files = { titleId: 'udisk', extensions: ['vprj'] } as const;
  setPageLanguage(LocaleId.enUS);
  render(<RemovableDiskBrowser request={{ files, use: vi.fn() }} onClose={vi.fn()} />, {
    wrapper: PageLanguageProvider,
  });
  fireEvent.doubleClick(await screen.findByTitle('old'));
  fireEvent.click(await screen.findByTitle('show.vprj'));
  expect(isReady()).toBe(true);
  await act(async () => pending.answer());
  expect(document.querySelectorAll('.folder-step')).toHaveLength(2);
  expect(isReady()).toBe(false);
});

test('a file that is clicked gives an export its name, also one without an extension', async () => {
  serveDisks(['E']);
  vi.spyOn(logs, 'getVideoStationFileList').mockImplementation(async (folder) =>
    success(
      ['Foyer 2.bin', 'README'].map((name) => ({ filePath: folder + name, isDir: false, size: 9, updateTime: 1 })),
    ),
  );
  const target = { titleId: 'udisk', name: 'EDID', extension: 'bin' } as const;
  render(<RemovableDiskBrowser request={{ target, use: vi.fn() }} onClose={vi.fn()} />);
  const readName = () => document.querySelector<HTMLInputElement>('#disk-file-name')?.value;
  fireEvent.click(await screen.findByTitle('Foyer 2.bin'));
  expect(readName()).toBe('Foyer 2');
  fireEvent.click(await screen.findByTitle('README'));
  expect(readName()).toBe('README');
});

test('what has a name that no file can have is still written into a folder', async () => {
  serveDisks(['E']);
  vi.spyOn(logs, 'getVideoStationFileList').mockResolvedValue(success([]));
  vi.spyOn(ConfigManage, 'getExpandCfg').mockReturnValue({ isBigConsole: true } as never);
  const use = vi.fn(async () => undefined);
  await chooseFolder({ titleId: 'udisk', name: '?', extension: 'Orlan Profile' }, use);
  setPageLanguage(LocaleId.enUS);
  render(<DiskDialogHost />, { wrapper: PageLanguageProvider });

  await vi.waitUntil(isReady);
  await act(async () => fireEvent.click(document.querySelector('.ant-btn-primary') ?? expect.unreachable()));
  expect(use).toHaveBeenCalledWith('E:\\');
});

test('a disk that is still being read is not called unreadable when the one before it answers', async () => {
  serveDisks(['E', 'F']);
  let answer = (_: ReturnType<typeof success<[]>>) => {};
  vi.spyOn(logs, 'getVideoStationFileList').mockImplementation(
    (folder) =>
      new Promise((resolve) => {
        if (folder.startsWith('E')) answer = resolve;
      }),
  );
  const files = { titleId: 'udisk', extensions: ['png'] } as const;
  render(<RemovableDiskBrowser request={{ files, use: vi.fn() }} onClose={vi.fn()} />, {
    wrapper: PageLanguageProvider,
  });
  fireEvent.click(await screen.findByRole('button', { name: 'F' }));
  await act(async () => answer(success([])));
  expect(document.querySelector('.disk-files p')).toBeNull();
});
