import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { makeFolder } from '../../../../../tests/support/isolatedRun';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { keptDocuments } from '../../../device/reports/serviceData';
import { fileListState } from '../../../foundation/stores/consoleAtoms';
import { importDocuments } from './importDocuments';

test('the shell is told of every document that is there, however little the page knows', async () => {
  const { service } = await startLiveConsole();
  const handlePdfFileValidate = vi.fn(async () => ({ code: 106 }));
  vi.stubGlobal('window', Object.assign(globalThis.window ?? {}, { desktopBridge: { handlePdfFileValidate } }));
  expect(fileListState.get().fileList).toEqual([]);
  expect(await importDocuments(['Plan.txt'])).toContain('Plan.txt');
  const fileList = service.state.smartFiles.map(({ name }) => ({ name }));
  expect(handlePdfFileValidate).toHaveBeenCalledWith(expect.objectContaining({ fileList }));

  service.faults.add({ kind: 'refusal', code: 1, endpoint: 'GET vexhub/video-station/file/smart-file-list' });
  expect(await importDocuments(['Plan.txt'])).toContain('Plan.txt');
  expect(handlePdfFileValidate).toHaveBeenCalledOnce();
});

test('an import of several documents is under way until the last one is there, also when one is not taken', async () => {
  await startLiveConsole();
  await keptDocuments.read();
  const folder = makeFolder();
  const known = fileListState.get().fileList.length;
  const seen: boolean[] = [];
  const desktopBridge = {
    handlePdfFileValidate: async ({ pathList: [name = ''] }: { pathList: string[] }) => ({
      code: name === 'Plan.txt' ? 106 : 0,
      data: { name, fileName: name, fileType: 'pdf' },
    }),
    async handlePdfFileImport({ name }: { name: string }) {
      await expect.poll(() => fileListState.get().fileList).toHaveLength(known + seen.length);
      seen.push(fileListState.get().isImporting);
      const path = join(folder, name);
      writeFileSync(path, 'made');
      return { code: 0, data: { name, path } };
    },
  };
  vi.stubGlobal('window', Object.assign(globalThis.window ?? {}, { desktopBridge }));

  const taken: string[] = [];
  const reason = await importDocuments(['One.pdf', 'Plan.txt', 'Two.pdf'], (path) => taken.push(path));
  expect([reason, taken]).toEqual([expect.stringMatching(/^Plan\.txt: .+$/), ['One.pdf', 'Two.pdf']]);
  expect([seen, fileListState.get().isImporting]).toEqual([[true, true], false]);
});

test('a document is refused with the name of the program that is missing for it', async () => {
  await startLiveConsole();
  const desktopBridge = {
    handlePdfFileValidate: async () => ({ code: 0, data: { name: 'a.txt', fileName: 'a', fileType: '.txt' } }),
    handlePdfFileImport: async () => ({ code: 103, message: '文件转换失败，未找到LibreOffice路径' }),
  };
  vi.stubGlobal('window', Object.assign(globalThis.window ?? {}, { desktopBridge }));
  expect(await importDocuments(['a.txt'])).toContain('LibreOffice');
});
