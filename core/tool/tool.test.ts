/*
 * Checks the helpers that `./index` exports, mostly against real files, links and sockets; only
 * the displays are made up. Each test builds its own input, so none needs another to have run
 * before it.
 */
import { symlinkSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { display } from '../../tests/support/FakePlatform';
import { claimRun, holdPort, makeFolder } from '../../tests/support/isolatedRun';
import * as tool from './index';

// Code 0 means sound, 105 that the content does not fit the extension, 108 that the extension is
// not allowed. The bytes from d1dd on are not valid UTF-8 and pass only as GB 18030. Those from
// 8950 on fail in both, since 1a is a control character.
test.for([
  ['a.PDF', '%PDF-1.7', 0],
  ['a.pdf', '%PD', 105],
  ['a.docx', '%PDF-1.7', 105],
  ['a.xlsx', 'PK\x03\x04', 0],
  ['a.ppt', Buffer.from('d0cf11e0a1b11ae100', 'hex'), 0],
  ['a.txt', 'one\ttwo\r\n', 0],
  ['a.txt', 'eight by 中', 0],
  ['a.txt', Buffer.from('d1ddb3f60d0a', 'hex'), 0],
  ['a.txt', Buffer.from('89504e470d0a1a0a', 'hex'), 105],
  ['a.txt', 'one\0two', 105],
  ['a.rtf', '{', 108],
] as const)('the document %s: %#', async ([name, content, code]) => {
  expect((await tool.validateFileType(join(makeFolder({ [name]: content }), name))).code).toBe(code);
});

test('folder sizes go to any depth and through no link', async () => {
  const folder = makeFolder({ 'a.PNG': '1', 'deep/er/b.jpeg': '22', 'icons/c.ico': '4444' });
  symlinkSync(makeFolder({ 'big.png': '88888888' }), join(folder, 'link'));
  // 7 is 1 + 2 + 4 bytes and 3 leaves out the icon; the 8 bytes behind the link are in neither.
  expect([await tool.calculateDirTotalSize(folder), await tool.calculateDirImageTotalSize(folder)]).toEqual([7, 3]);
  expect(await tool.findFoldersWithJSFiles(folder)).toEqual([join(folder, 'icons')]);
});

test('sizes change their unit strictly above it', () => {
  expect([1024, 1025, 2 ** 20, 1.5 * 2 ** 30].map(tool.formatMem)).toEqual(['1024B', '1.00KB', '1024.00KB', '1.50G']);
});

test('only displays that are not built in count as external', () => {
  const displays = ['SUB_HDMI-1', 'MAIN_HDMI-2', 'HDMI-1', ''].map((label) => display(label));
  expect(tool.getNoConsoleScreens(displays)).toEqual(displays.slice(2));
});

test('checkConnection tells an open port from a closed one', async () => {
  const { page } = (await claimRun()).ports;
  // This has to come before `holdPort`, while nothing listens on the port.
  await expect(tool.checkConnection('127.0.0.1', page)).rejects.toMatchObject({ code: 'ECONNREFUSED' });
  await holdPort(page);
  await expect(tool.checkConnection('127.0.0.1', page)).resolves.toBeUndefined();
});
