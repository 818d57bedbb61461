import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, truncateSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { makeFolder, writeFiles } from '../../../tests/support/isolatedRun';
import { connectBridge, readShellLog, startFakeShell } from '../../../tests/support/shellInProcess';
import { getAppTempSubdir } from '../../../utils/cleanStaleTempFiles';
import { BYTES_ADDRESS } from '../bridgeProtocol';

const MIB = 1024 ** 2;
const PNG = Buffer.from('89504e470d0a1a0a', 'hex');
const md5 = (bytes: Uint8Array) => createHash('md5').update(bytes).digest();
const int32 = (value: number) => {
  const bytes = Buffer.alloc(4);
  bytes.writeInt32LE(value);
  return bytes;
};
const int16 = (value: number) => int32(value).subarray(0, 2);
const join8 = (...parts: (string | Uint8Array)[]) => Buffer.concat(parts.map((part) => Buffer.from(part as string)));

/** A running shell, its bridge, and dialogs in which the operator chooses these paths. */
async function startWithFiles(files: Record<string, string | Uint8Array> = {}) {
  const shell = await startFakeShell();
  const folder = makeFolder(files);
  const bridge = connectBridge(shell.main);
  const open = vi.spyOn(shell.platform.dialogs, 'showOpenDialog');
  const save = vi.spyOn(shell.platform.dialogs, 'showSaveDialog');
  const choose = (...names: string[]) => {
    open.mockResolvedValueOnce(names.map((name) => join(folder, name)));
    save.mockResolvedValueOnce(names[0] && join(folder, names[0]));
  };
  return { ...shell, bridge, folder, open, save, choose, at: (name: string) => join(folder, name) };
}

const upgradePackage = (description: string, length = description.length) =>
  join8('Brix', int32(length), description, 'images');

function plugInPackage({ pluginType = 1 as unknown, cut = 0, order = [0, 1] } = {}) {
  const payload = Buffer.from('the plug-in');
  const record = (tag: number, value: Uint8Array) => join8(int16(tag), int32(value.length), value);
  const texts = [{ md5: md5(payload).toString('hex') }, { pluginType }];
  const heads = order.map((tag) => record(tag, Buffer.from(JSON.stringify(texts[tag]))));
  const file = join8('Plugin', ...heads, record(2, payload));
  return file.subarray(0, file.length - cut);
}

function projectFile(description: string, { hash = (digest: string): object => ({ MD5: digest }), cut = 0 } = {}) {
  const body = join8(int16(0), int16(description.length), description, 'rest');
  const header = JSON.stringify(hash(md5(body).toString('hex')));
  const file = join8('BrixProject', int16(0), int16(header.length), header, body);
  return file.subarray(0, file.length - cut);
}

function keyConfig(model = 29711) {
  const rest = join8(int16(model), int32(0));
  return join8(md5(rest), rest);
}

const lut = (dataLines: number, sizeLine = 'LUT_3D_SIZE 2') =>
  [sizeLine, ...Array(dataLines).fill('0 0.5 1e0')].join('\r\n');

test('a chosen file is tested for what it should be', async () => {
  const cases: [
    request: 'upgrade' | 'plugInUpgrade' | 'projectImport' | 'handleThreeDLUTImport',
    code: number,
    bytes: string | Uint8Array,
  ][] = [
    ['upgrade', 0, upgradePackage('{"version":1}')],
    ['upgrade', 103, 'Bri'],
    ['upgrade', 103, 'a text'],
    ['upgrade', 102, upgradePackage('no json')],
    ['upgrade', 102, upgradePackage('{}', 2 ** 31 - 1)],
    ['upgrade', 102, upgradePackage('{}', -1)],
    ['plugInUpgrade', 0, plugInPackage()],
    ['plugInUpgrade', 0, plugInPackage({ order: [1, 0] })],
    ['plugInUpgrade', 103, plugInPackage({ pluginType: '1' })],
    ['plugInUpgrade', 103, plugInPackage({ cut: 3 })],
    ['plugInUpgrade', 102, plugInPackage({ cut: 20 })],
    ['plugInUpgrade', 103, 'a text'],
    ['projectImport', 0, projectFile('{"name":"Main stage"}')],
    ['projectImport', 0, projectFile('{}', { hash: (digest) => ({ MD5: '', md5: digest }) })],
    ['projectImport', 103, projectFile('{}', { hash: (digest) => ({ MD5: digest.toUpperCase() }) })],
    ['projectImport', 103, projectFile('{}', { cut: 1 })],
    ['projectImport', 102, projectFile('{}').subarray(0, 20)],
    ['projectImport', 102, projectFile(JSON.stringify('x'.repeat(40_000)))],
    ['projectImport', 103, 'Brix'],
    ['handleThreeDLUTImport', 0, lut(8)],
    ['handleThreeDLUTImport', 103, `${lut(8)}\n# the end`],
    ['handleThreeDLUTImport', 103, lut(8, 'LUT_3D_SIZE\t2')],
    ['handleThreeDLUTImport', 103, lut(0)],
    // A number that ends in a letter must not be read again from each of its digits.
    ['handleThreeDLUTImport', 103, `${lut(0)}\n0 0 ${'1'.repeat(100_000)}x`],
    ['handleThreeDLUTImport', 102, Buffer.alloc(10 * MIB + 1)],
  ];
  const { bridge, choose, at } = await startWithFiles(
    Object.fromEntries(cases.map(([, , bytes], place) => [`${place}`, bytes])),
  );
  const codes: number[] = [];
  for (const [at, [request]] of cases.entries()) {
    choose(`${at}`);
    codes.push((await bridge[request]()).code);
  }
  expect(codes).toEqual(cases.map(([, code]) => code));
  const file = Uint8Array.from(upgradePackage('{"version":1}'));
  expect(await bridge.upgrade({ filePath: at('0').replaceAll('/', '\\'), isRead: true })).toMatchObject({
    data: { packInfo: { version: 1 }, file },
  });
  expect((await bridge.projectImport()).code).toBe(101);
  expect((await bridge.projectImportByPath({ filePath: '' })).code).toBe(101);
});

test('the files of one import are refused together', async () => {
  const { bridge, at, run } = await startWithFiles({
    'a.PC': keyConfig(),
    'b.PC': keyConfig(7),
    'short.PC': Buffer.alloc(21),
    'damaged.PC': Buffer.alloc(22),
    'large.PC': Buffer.alloc(MIB + 1),
    'other.Profile': keyConfig(),
    'small.pc': keyConfig(),
    'pixel.bmp': PNG,
    'text.png': 'no picture',
    'large.png': PNG,
  });
  const importKeys = async (names: string[], importData = {}) =>
    (await bridge.handleCustomKeyImport({ path: names.map(at), importData })).code;
  expect([
    await importKeys(['a.PC', 'small.pc'], { deviceMode: 29711, exetName: '.PC' }),
    await importKeys(['a.PC', 'b.PC'], { deviceMode: 29711 }),
    await importKeys(['a.PC', 'short.PC']),
    await importKeys(['damaged.PC']),
    await importKeys(['large.PC']),
    await importKeys(['a.PC', 'other.Profile']),
    await importKeys(['a.PC'], { exetName: '.Profile' }),
    await importKeys(['missing.PC']),
  ]).toEqual([0, 110, 108, 109, 102, 113, 113, 112]);

  const importPictures = async (...names: string[]) => bridge.handleGalleryImport({ path: names.map(at) });
  expect(await importPictures('pixel.bmp')).toMatchObject({
    code: 0,
    data: [{ name: 'pixel.bmp', type: 'bmp', fileData: Uint8Array.from(PNG) }],
  });
  truncateSync(at('large.png'), 1024 ** 3);
  expect((await importPictures('large.png', 'pixel.bmp')).code).toBe(104);
  expect(await importPictures('large.png', 'pixel.bmp', 'text.png')).toMatchObject({
    code: 105,
    data: { invalidFileNames: ['text.png'] },
  });
  expect((await importPictures('missing.png')).code).toBe(105);
  expect(readShellLog(run)).toContain('图库导入');
});

test('large answers come over the page server, once, and no other page gets them', async () => {
  const bytes = Buffer.alloc(3 * MIB, 'picture');
  PNG.copy(bytes);
  const { bridge, at, origin } = await startWithFiles({ 'a.png': bytes });
  const fetched = vi.spyOn(globalThis, 'fetch');
  const answer = await bridge.handleGalleryImport({ path: [at('a.png')] });
  expect(answer).toMatchObject({ code: 0, data: [{ name: 'a.png' }] });
  expect(
    answer.code === 0 &&
      'data' in answer &&
      Buffer.compare((answer.data as { fileData: Uint8Array }[])[0]?.fileData ?? PNG, bytes),
  ).toBe(0);

  const address = String(fetched.mock.calls[0]?.[0]);
  expect(address).toContain(origin);
  expect((await fetch(address)).status).toBe(404);
  expect((await fetch(address, { headers: { origin: 'http://elsewhere.example' } })).status).toBe(403);
});

test('pictures and cabinet files of a plugged-in disk are read, and nothing else of this machine', async () => {
  const { bridge, platform, origin, at } = await startWithFiles({ 'secret.png': PNG, 'secret.bcp': 'library' });
  expect((await bridge.getUDiskPathName()).data).toEqual([]);
  const disks = join(platform.getPath('appData'), 'vesko-simulator/disks');
  writeFiles(disks, { 'Show/look.png': PNG, 'Show/text.png': 'no picture', 'Show/Tile V2.0.bcp': 'library' });
  const { data } = await bridge.getUDiskPathName();
  expect(data).toMatchObject([{ name: 'Show', diskNumber: 'Show', driveType: 'Removable', busType: 'USB' }]);

  const statusOf = async (path: string) =>
    (await fetch(`${origin}/shell/disk-pictures/${encodeURIComponent(path)}`)).status;
  expect([
    await statusOf(`${data[0]?.path}look.png`),
    await statusOf(`${data[0]?.path}text.png`),
    await statusOf(at('secret.png')),
    await statusOf(`${data[0]?.path}..\\..\\..\\..\\secret.png`),
  ]).toEqual([200, 404, 404, 404]);

  const readCabinetFile = async (path: string) => {
    const response = await fetch(`${origin}/shell/disk-cabinet-files/${encodeURIComponent(path)}`);
    return response.ok ? [response.headers.get('Content-Length'), await response.text()] : response.status;
  };
  expect([
    await readCabinetFile(`${data[0]?.path}Tile V2.0.bcp`),
    await readCabinetFile(`${data[0]?.path}look.png`),
    await readCabinetFile(at('secret.bcp')),
  ]).toEqual([['7', 'library'], 404, 404]);
});

test('a project that the service wrote is read back', async () => {
  const { bridge, at, run } = await startWithFiles();
  const reply = await fetch(`http://127.0.0.1:${run.ports.http}/vesko/v1/vexhub/project/export`, {
    method: 'POST',
    body: JSON.stringify({ filePath: at('show.vprj').replaceAll('/', '\\'), devices: [{ sn: 'SIM30006A' }] }),
  });
  expect(await reply.json()).toMatchObject({ code: 0 });
  expect(await bridge.projectImportByPath({ filePath: at('show.vprj').replaceAll('/', '\\') })).toMatchObject({
    code: 0,
    data: { filePath: at('show.vprj'), jsonInfo: { devices: [{ sn: 'SIM30006A' }] } },
  });
});

test('a project file cannot make the page fetch an address', async () => {
  const description = JSON.stringify({ name: 'Show', [BYTES_ADDRESS]: 'http://127.0.0.1:9/' });
  const { bridge, at } = await startWithFiles({ 'show.vprj': projectFile(description) });
  expect(await bridge.projectImportByPath({ filePath: at('show.vprj') })).toMatchObject({
    code: 0,
    data: { jsonInfo: { name: 'Show' } },
  });
});

test('button configurations reach a disk whole or not at all', async () => {
  const { bridge, at, folder } = await startWithFiles({ 'disk/old.companionconfig': 'old' });
  const srcPath = getAppTempSubdir('plugIn');
  writeFiles(srcPath, { 'old.companionconfig': 'new', 'notes.txt': 'not for the disk' });
  await bridge.copyFileToUDisk({ srcPath, destPath: at('disk') });
  expect(readdirSync(at('disk'))).toEqual(['old.companionconfig']);
  expect(readFileSync(at('disk/old.companionconfig'), 'utf8')).toBe('new');
  expect(existsSync(srcPath)).toBe(false);

  // A folder cannot be replaced by a file, which fails only once the file is complete.
  writeFiles(srcPath, { 'a.companionconfig': 'new' });
  writeFiles(folder, { 'taken/a.companionconfig/inner': '' });
  await expect(bridge.copyFileToUDisk({ srcPath, destPath: at('taken') })).rejects.toThrow();
  expect(readdirSync(at('taken'))).toEqual(['a.companionconfig']);
  expect(existsSync(srcPath)).toBe(true);
  const late = { srcPath, destPath: at('disk'), plugInExportFileName: 'late.companionconfig' };
  await expect(bridge.copyFileToUDisk(late)).rejects.toThrow('not there yet');
  await expect(bridge.copyFileToUDisk({ srcPath: folder, destPath: at('disk') })).rejects.toThrow('Only the exported');
});

test('a dialog belongs to the window with the focus, except where files are only chosen', async () => {
  const { bridge, main, open, save } = await startWithFiles();
  await main.blur();
  await bridge.projectImport();
  await main.focus();
  await bridge.projectImport();
  await bridge.saveFile();
  await bridge.selectFiles();
  expect(open.mock.calls.map(([, parent]) => parent)).toEqual([undefined, main, undefined]);
  expect(save.mock.calls[0]?.[1]).toBe(main);

  // The import of key configurations insists on a window, and takes any when none has the focus.
  await main.blur();
  expect((await bridge.handleCustomKeyImport({})).code).toBe(101);
  expect(open.mock.lastCall?.[1]).toBeDefined();
});
