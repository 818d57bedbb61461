// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import * as logs from '../endpoints/logs';
import { RemovableDiskBrowser } from './RemovableDiskBrowser';

afterEach(cleanup);

const success = <Data,>(data: Data) => ({ code: 0, message: '', data }) as const;

test('several pictures are chosen at once, and a damaged one has an icon in place of its picture', async () => {
  const disk = { path: 'E:\\', diskNumber: 'E', busType: 'USB', name: 'Show', driveType: 'Removable' } as const;
  vi.spyOn(logs, 'fetchUDiskList').mockResolvedValue(success([disk]));
  vi.spyOn(logs, 'putSoftwareLogEnable').mockResolvedValue(success(undefined) as never);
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

/** Plugs in the disks E and F, whose folders are read by `list`. */
function plugInDisks(
  list: (folder: string) => Promise<Awaited<ReturnType<typeof logs.getVideoStationFileList>>>,
): void {
  const disks = ['E', 'F'].map(
    (letter) =>
      ({ path: `${letter}:\\`, diskNumber: letter, busType: 'USB', name: letter, driveType: 'Removable' }) as const,
  );
  vi.spyOn(logs, 'fetchUDiskList').mockResolvedValue(success(disks));
  vi.spyOn(logs, 'putSoftwareLogEnable').mockResolvedValue(success(undefined) as never);
  vi.spyOn(logs, 'getVideoStationFileList').mockImplementation(list);
  setPageLanguage(LocaleId.enUS);
}

test('nothing is written to the old disk while another one is being read', async () => {
  plugInDisks((folder) => (folder.startsWith('E') ? Promise.resolve(success([])) : new Promise(() => {})));
  const target = { titleId: 'udisk', name: 'EDID', extension: 'bin' } as const;
  render(<RemovableDiskBrowser request={{ target, use: vi.fn() }} onClose={vi.fn()} />, {
    wrapper: PageLanguageProvider,
  });
  const isReady = () => document.querySelector<HTMLButtonElement>('.ant-btn-primary')?.disabled === false;
  await vi.waitUntil(isReady);

  fireEvent.click(screen.getByRole('button', { name: 'F' }));
  await vi.waitUntil(() => !isReady());
});

test('a disk that is still being read is not called unreadable when the one before it answers', async () => {
  let answer = (_: ReturnType<typeof success<[]>>) => {};
  plugInDisks(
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
