/*
 * Runs file transfers through the bridge of a shell in this process and checks three things: the
 * code each call answers, what lies on the disk afterwards and what the device was asked. Devices
 * come from a simulator, or from small local HTTP servers where a test needs a reply that never
 * comes or is held back. Long waits use the shell's clock, which a test advances by hand. A test
 * therefore starts a transfer without awaiting it, waits until the request has arrived at the
 * server, and only then moves the clock or changes the disk.
 */
import { once } from 'node:events';
import { chmodSync, existsSync, mkdirSync, readdirSync, readFileSync, renameSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { delimiter, join } from 'node:path';
import { Readable } from 'node:stream';
import { setTimeout as delay } from 'node:timers/promises';
import { expect, onTestFinished, test, vi } from 'vitest';
import { getToken } from '../../../simulator/model/nodes/login';
import { toDeviceRecord } from '../../../simulator/model/state';
import type { Simulator } from '../../../simulator/startSimulator';
import { makeFolder, simulate, writeFiles } from '../../../tests/support/isolatedRun';
import { connectBridge, readShellLog, startFakeShell } from '../../../tests/support/shellInProcess';
import { readWhole } from './serviceFiles';
import { unpack } from './unpack';

/**
 * Both are keys into `service.state.devices`. The tests take interfaces and pictures from the
 * first and LED cabinets from the second.
 */
const [SWITCHER, SENDER] = ['SIM30006A', 'SIM25116A'];

/** A shell beside simulated devices, and an operator who saves to the path that a request names. */
async function startWithDevices() {
  // Filled by `prepare` below, so it holds nothing until `startFakeShell` has been awaited.
  let simulator: Simulator | undefined;
  const shell = await startFakeShell({
    serviceAnswers: false,
    async prepare(_, run) {
      simulator = await simulate(run);
    },
  });
  // The cast goes through `unknown` because the assignment happens inside a callback, which the
  // compiler does not follow. It still takes the variable for undefined here.
  const { service, httpUrl } = simulator as unknown as Simulator;
  const folder = makeFolder();
  // Looks the device up at the time of the call. An unknown serial number gives an empty address
  // instead of an exception.
  const accessOf = (sn: string) => {
    const device = service.state.devices[sn];
    return { connectUrl: device ? toDeviceRecord(device).connectUrl : '', token: getToken(sn) };
  };
  // Tests set the operator's answer with `mockResolvedValue`: a path for a choice, `undefined` for
  // a dismissed dialog.
  const save = vi.spyOn(shell.platform.dialogs, 'showSaveDialog');
  const open = vi.spyOn(shell.platform.dialogs, 'showOpenDialog');
  const at = (name: string) => join(folder, name);
  return { ...shell, bridge: connectBridge(shell.main), service, httpUrl, folder, at, accessOf, save, open };
}

/** A device that takes every request and answers none, but for an address under `/empty`. */
async function startSilentDevice() {
  // An address under `/empty` gets a success status without a body. The others keep their
  // connection open with no reply at all.
  const silent = createServer((request, response) => void (request.url?.startsWith('/empty') && response.end()));
  // `close` alone would wait for the unanswered connections, so these are cut as well.
  onTestFinished(() => void silent.close().closeAllConnections());
  // Port 0 lets the system pick a free port, which `address()` can tell only once the server
  // listens.
  await once(silent.listen(0, '127.0.0.1'), 'listening');
  return { silent, silentUrl: `http://127.0.0.1:${(silent.address() as AddressInfo).port}` };
}

// The first export leaves a good file. Five failures follow, each ending in 103: an unknown
// interface, a port where nobody listens, a cut connection, an empty reply and a device that stays
// silent. The good file must outlive them all.
test('an EDID file goes to the disk and comes back, and a refusal never passes for a file', async () => {
  const { bridge, service, at, accessOf, run, clock } = await startWithDevices();
  const access = accessOf(SWITCHER);
  const interfaceId = service.state.devices[SWITCHER]?.interfaceList[0]?.interfaceId ?? 0;
  const filePath = at('port.bin');
  // The argument is spread last, so a case can replace a single field, such as `connectUrl`, and
  // keep the rest valid.
  const exportEdid = (importData: object) =>
    bridge.edidExportByPath({ filePath, importData: { ...access, interfaceId, ...importData } });
  expect(await exportEdid({})).toMatchObject({ code: 0, fileName: 'port.bin' });
  const written = readFileSync(filePath);
  // An EDID consists of blocks of 128 bytes.
  expect(written.length % 128).toBe(0);

  expect((await exportEdid({ interfaceId: 99_999 })).code).toBe(103);
  expect((await exportEdid({ connectUrl: 'http://127.0.0.1:9' })).code).toBe(103);
  service.faults.add({ kind: 'cutOff', endpoint: 'GET interface/edid-file', times: 1 });
  expect((await exportEdid({})).code).toBe(103);
  const { silent, silentUrl } = await startSilentDevice();
  expect((await exportEdid({ connectUrl: `${silentUrl}/empty` })).code).toBe(103);
  // Not awaited, because it can end only after the clock has moved.
  const waiting = exportEdid({ connectUrl: silentUrl });
  // Without this wait the clock could move before the transfer has begun, and its limit would then
  // start too late to expire.
  await once(silent, 'request');
  // The same length as `LONGEST_TRANSFER_MS`, passed on the shell's clock without a real minute
  // going by.
  await clock.advance(60_000);
  expect((await waiting).code).toBe(103);
  expect(readFileSync(filePath)).toEqual(written);
  // The listing also shows that no failed attempt has left a partial file beside the good one.
  expect(readdirSync(at(''))).toEqual(['port.bin']);

  const importData = { ...access, interfaceIds: [{ interfaceId }] };
  // The page may send a path with backslashes, which must lead to the same file on any system.
  expect((await bridge.edidImportByPath({ filePath: filePath.replaceAll('/', '\\'), importData })).code).toBe(0);
  expect(Object.keys(service.state.devices[SWITCHER]?.edidFiles ?? {})).toEqual([String(interfaceId)]);
  // One byte more than 1 MiB, that is 1,048,577 bytes, is refused with 102.
  writeFiles(at(''), { large: Buffer.alloc(1024 ** 2 + 1) });
  expect((await bridge.edidImportByPath({ filePath: at('large'), importData })).code).toBe(102);
  // A file that cannot be read makes the call reject instead of answering with a code.
  await expect(bridge.edidImportByPath({ filePath: at('gone'), importData })).rejects.toThrow(/^ENOENT: /);
  const unreachable = { ...importData, connectUrl: 'http://127.0.0.1:9' };
  // An unreachable device also rejects here, while the same import with `sdpImport` answers 103.
  // Callers have to handle both forms.
  await expect(bridge.edidImportByPath({ filePath, importData: unreachable })).rejects.toThrow('connect ECONNREFUSED');
  expect((await bridge.edidImportByPath({ filePath, importData: unreachable, sdpImport: true })).code).toBe(103);
  // Checked last, so that the log covers the successful transfers as well as the failed ones.
  expect(readShellLog(run)).not.toContain(access.token);
});

test('a device that never stops sending does not fill the memory of the shell', async () => {
  // Chunks of 1000 bytes against a limit of 5000: the fifth reaches 5000 and still passes, the
  // sixth makes 6000 and throws.
  const endless = Readable.from(repeat(Buffer.alloc(1000)));
  await expect(readWhole(endless, 5000)).rejects.toThrow('too long');
  // Throwing inside `for await` destroys the stream, so the source is asked for nothing more.
  expect(endless.destroyed).toBe(true);
});

/**
 * Has no end of its own. It produces an item only when the stream pulls one, and stops when the
 * stream is destroyed.
 */
function* repeat<Item>(item: Item) {
  for (;;) yield item;
}

test('pictures are exported alone or in an archive, and a cancel stops only what runs', async () => {
  const { bridge, service, at, accessOf, save } = await startWithDevices();
  const emblem = service.state.devices[SWITCHER]?.pictureList.find(({ general }) => general.name === 'Emblem');
  const pictureId = emblem?.pictureId ?? 0;
  // Two entries with one name, which also contains a slash. In the archive the slash must become
  // an underscore and the second entry must get a number.
  const pictureList = Array(2).fill({ pictureId, pictureType: 0, type: 1, fileName: 'Logo/a' });
  const exportData = { ...accessOf(SWITCHER), pictureList };
  // A cancel while nothing runs must not carry over to the exports that follow.
  await bridge.handleGalleryExportCancel();

  save.mockResolvedValue(at('image.zip'));
  // For several pictures this call only settles the path and answers 100. The archive is written
  // by `savePictureFile` afterwards.
  expect(await bridge.handleGalleryExport({ exportData })).toMatchObject({
    code: 100,
    data: { filePath: at('image.zip') },
  });
  expect((await bridge.savePictureFile({ exportPath: at('image.zip'), exportData })).code).toBe(0);
  await unpack(at('image.zip'), at('unpacked'));
  // The numbered name comes first because a space sorts before a dot.
  expect(readdirSync(at('unpacked'))).toEqual(['Logo_a (2).bmp', 'Logo_a.bmp']);
  // A bitmap file begins with the letters BM.
  expect(readFileSync(at('unpacked/Logo_a.bmp')).toString('latin1', 0, 2)).toBe('BM');

  // One lost picture does not spoil the archive: the call answers 0 and names what is missing.
  const withLost = {
    ...exportData,
    pictureList: [...pictureList, { ...pictureList[0], pictureId: 9999, fileName: 'Lost' }],
  };
  expect(await bridge.savePictureFile({ exportPath: at('part.zip'), exportData: withLost })).toMatchObject({
    code: 0,
    data: { missingFileNames: ['Lost'] },
  });

  // With a single picture and a path given, the same call writes the file at once and answers 0.
  const one = { ...exportData, pictureList: pictureList.slice(0, 1), path: at('one.bmp') };
  expect((await bridge.handleGalleryExport({ exportData: one })).code).toBe(0);
  expect(existsSync(at('one.bmp'))).toBe(true);

  // Keeps the export below pending until the fault is cleared, so there is something to cancel.
  service.faults.add({ kind: 'drop', endpoint: 'GET picture/export' });
  const running = bridge.savePictureFile({ exportPath: at('never.bmp'), exportData: one });
  // A promise cannot be asked whether it has settled, hence the flag.
  let hasEnded = false;
  void running.then(() => {
    hasEnded = true;
  });
  await bridge.handleGalleryExportCancel(at('another.bmp'));
  // Real time, in which a cancel that hit the wrong export would show.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(hasEnded).toBe(false);
  // The export is recognised by its path, even when that is written with backslashes.
  await bridge.handleGalleryExportCancel(at('never.bmp').replaceAll('/', '\\'));
  expect((await running).code).toBe(103);
  service.faults.clear();
  // If no picture at all can be fetched the call answers 102. Unpacking once more proves that the
  // earlier archive at this path is still intact.
  const missing = { ...exportData, pictureList: pictureList.map((item) => ({ ...item, pictureId: 9999 })) };
  expect((await bridge.savePictureFile({ exportPath: at('image.zip'), exportData: missing })).code).toBe(102);
  await unpack(at('image.zip'), at('unpacked again'));
});

test('the files of LED walls, cameras and desks reach the chosen path', async () => {
  const { bridge, service, at, accessOf, save, open, httpUrl, run, clock } = await startWithDevices();
  const cabinetId = service.state.devices[SENDER]?.cabinetList[0]?.cabinetID ?? 0;
  const path = at('wall.json');
  const exportUrl = '/vesko/v1/vexhub/correction/cabinet/coefficient/export';
  const request = { exportUrl, params: { idList: [cabinetId], objType: 0, path: path.replaceAll('/', '\\') } };
  expect((await bridge.exportCorrectionRequest(request)).code).toBe(0);
  expect(JSON.parse(readFileSync(path, 'utf8'))).toMatchObject([{ cabinetID: cabinetId }]);
  // A cabinet number that the device does not have.
  expect((await bridge.exportCorrectionRequest({ exportUrl, params: { ...request.params, idList: [1] } })).code).toBe(
    103,
  );
  // A success status without any text also says that the file was written.
  expect((await bridge.exportCorrectionRequest({ ...request, exportUrl: '/cameras.csv' })).code).toBe(0);

  save.mockResolvedValue(at('area'));
  const area = { ...accessOf(SENDER), cabinetId, x: 0, y: 0, width: 64, height: 32 };
  expect((await bridge.CTLFixAdjustExport({ exportData: area })).code).toBe(0);
  // The file that was just exported serves as the import, which makes this a round trip.
  open.mockResolvedValue([at('area')]);
  const importData = { ...accessOf(SENDER), params: { cabinetId } };
  expect((await bridge.CTLFixAdjustImport({ importData })).code).toBe(0);
  // The question mark turns whatever path is appended into a query, so the reply is CSV text. It
  // carries no code, hence 199 and not success.
  const silent = { ...importData, connectUrl: `${httpUrl}/cameras.csv?` };
  expect((await bridge.CTLFixAdjustImport({ importData: silent })).code).toBe(199);
  expect(await bridge.uploadCorrectionCoefficient()).toMatchObject({ code: 101, data: { filePaths: [at('area')] } });
  const { silent: mute, silentUrl: connectUrl } = await startSilentDevice();
  // Kept as functions so that each transfer starts in its own round. Started together, both would
  // run out at the first advance of the clock.
  for (const transfer of [
    () => bridge.CTLFixAdjustExport({ exportData: { ...area, connectUrl } }),
    () => bridge.CTLFixAdjustImport({ importData: { ...importData, connectUrl } }),
  ]) {
    const waiting = transfer();
    await once(mute, 'request');
    await clock.advance(60_000);
    expect((await waiting).code).toBe(103);
  }
  // Forgets the calls made so far but keeps the answer. The check further down then covers only
  // the calls that bring their own path, which must open no dialog.
  open.mockClear();
  const chosen = { filePath: at('area').replaceAll('/', '\\') };
  expect((await bridge.CTLFixAdjustImport({ ...chosen, importData })).code).toBe(0);
  // The area file is longer than one byte, so this limit refuses it with 102.
  expect((await bridge.CTLFixAdjustImport({ ...chosen, importData, maxBytes: 1 })).code).toBe(102);
  expect(await bridge.uploadCorrectionCoefficient(chosen)).toMatchObject({
    data: { filePaths: [at('area')], fileSizes: [readFileSync(at('area')).length] },
  });
  expect(open).not.toHaveBeenCalled();

  save.mockResolvedValue(at('cameras.csv'));
  const cameras = { fileName: 'cameras.csv', onlineFilePath: `${httpUrl}/cameras.csv` };
  expect((await bridge.handleExportIpcFile({ exportData: cameras })).code).toBe(0);
  expect(readFileSync(at('cameras.csv'), 'utf8')).toContain('name,ip,port');
  expect((await bridge.handleExportIpcFile({ exportData: { ...cameras, onlineFilePath: `${httpUrl}/no` } })).code).toBe(
    103,
  );
  // The device answers an unknown picture with a refusal instead of a file. That text must not
  // replace the CSV from before.
  const refused = {
    ...cameras,
    onlineFilePath: `${accessOf(SWITCHER).connectUrl}/vesko/v1/picture/export?pictureId=9999`,
  };
  expect((await bridge.handleExportIpcFile({ exportData: refused })).code).toBe(103);
  expect(readFileSync(at('cameras.csv'), 'utf8')).toContain('name,ip,port');
  save.mockResolvedValue(at('library.bcp'));
  // The numbers 0 to 99, each of which must become one byte of the file.
  const data = Array.from({ length: 100 }, (_, index) => index);
  expect((await bridge.handleExportDeviceBcpFile({ exportData: { fileName: 'library', data } })).code).toBe(0);
  expect([...readFileSync(at('library.bcp'))]).toEqual(data);
  // This sequence would appear if the request had been logged with its data.
  expect(readShellLog(run)).not.toContain('41,42,43');
  save.mockResolvedValue(undefined);
  expect((await bridge.handleExportDeviceBcpFile({ exportData: { fileName: 'library', data } })).code).toBe(-1);

  // An entry may be a path or an object with a `url`, and one with neither is passed over. Both
  // usable entries end in the same name, so the second is numbered.
  const resPath = ['/cameras.csv', { url: `${httpUrl}/cameras.csv` }, {}];
  expect(await bridge.handleCustomKeyExport({ filePath: at(''), importData: { resPath } })).toMatchObject({
    code: 0,
    fileName: 'cameras.csv, cameras (2).csv',
  });
  // With no usable entry left, the answer is 104.
  expect(await bridge.handleCustomKeyExport({ filePath: at(''), importData: { resPath: [{}] } })).toMatchObject({
    code: 104,
  });
});

/** A device that gives a file only once the test says so. */
async function startSlowDevice() {
  // The handler uses `answers` before its declaration, which works because no request can arrive
  // until `listen` has been called. Each request adds a function that completes its own reply.
  const slow = createServer((_, response) => void answers.push(() => response.end('content')));
  const answers: (() => void)[] = [];
  onTestFinished(() => void slow.close().closeAllConnections());
  await once(slow.listen(0, '127.0.0.1'), 'listening');
  return { answers, connectUrl: `http://127.0.0.1:${(slow.address() as AddressInfo).port}` };
}

test('nothing is written to another stick that has taken the place of the first during the transfer', async () => {
  const { bridge, at } = await startWithDevices();
  const { answers, connectUrl } = await startSlowDevice();
  const device = { connectUrl, token: '' };
  const picture = { pictureId: 1, pictureType: 0, type: 1, fileName: 'Logo' };
  mkdirSync(at('stick'));
  // The first file of several is complete before the change, and the second is on its way.
  const importData = { connectUrl, resPath: ['first.profile', 'second.profile'] };
  // The two files are fetched one after the other: the second request appears only after the first
  // has been answered.
  const keys = bridge.handleCustomKeyExport({ filePath: at('stick'), importData });
  await expect.poll(() => answers.length).toBe(1);
  answers.shift()?.();
  await expect.poll(() => answers.length).toBe(1);
  const exports = [
    keys,
    bridge.edidExportByPath({ filePath: at('stick/port.bin'), importData: { ...device, interfaceId: 1 } }),
    bridge.savePictureFile({ exportPath: at('stick/a.bmp'), exportData: { ...device, pictureList: [picture] } }),
    bridge.savePictureFile({
      exportPath: at('stick/a.zip'),
      exportData: { ...device, pictureList: [picture, picture] },
    }),
    bridge.CTLFixAdjustExport({
      filePath: at('stick/area'),
      exportData: { ...device, cabinetId: 1, x: 0, y: 0, width: 1, height: 1 },
    }),
  ];
  // Five requests are open: the second key file and one from each of the other four exports. The
  // archive asks for its two pictures in turn, so it counts once.
  await expect.poll(() => answers.length).toBe(exports.length);
  // The path stays the same but now leads to a different, empty folder, as when one stick is
  // swapped for another.
  renameSync(at('stick'), at('pulled'));
  mkdirSync(at('stick'));
  // Repeats because the archive may ask for its second picture only after the first. `splice(0)`
  // empties the list, so no reply is completed twice.
  const answerAll = setInterval(() => answers.splice(0).forEach((answer) => void answer()), 5);
  onTestFinished(() => clearInterval(answerAll));
  expect((await Promise.all(exports)).map(({ code }) => code)).not.toContain(0);
  // Nothing may reach the new folder. The old one must still hold the file that was complete
  // before the change.
  expect([readdirSync(at('stick')), readdirSync(at('pulled'))]).toEqual([
    [],
    expect.arrayContaining(['first.profile']),
  ]);
});

// Each row gives the kind of end, the seconds until the process exits, the files in the folder at
// that moment and the names the operator is told are lost.
test.for([
  ['quit is still completed', 5, ['port.bin'], []],
  ['quit is reported as lost when it does not come', 10, [], [expect.stringContaining('port.bin')]],
  ['crash leaves no half behind and hardly delays the relaunch', 1, [], []],
] as const)('a file on its way at a %s', async ([title, seconds, files, told]) => {
  const { bridge, at, clock, platform } = await startWithDevices();
  const tell = vi.spyOn(platform.dialogs, 'showUnsavedFile');
  const { answers, connectUrl } = await startSlowDevice();
  mkdirSync(at('stick'));
  // Lists the folder at the very moment of exit, so the result shows what the process really left
  // behind.
  const left = vi.spyOn(platform.shellProcess, 'exit').mockImplementation(() => readdirSync(at('stick')));
  const importData = { connectUrl, token: '', interfaceId: 1 };
  void bridge.edidExportByPath({ filePath: at('stick/port.bin'), importData });
  await expect.poll(() => answers.length).toBe(1);
  if (title.startsWith('quit')) platform.quit();
  else platform.events.emit('process-gone', { kind: 'page', reason: 'crashed', exitCode: 1 });
  // Stops one millisecond short of the limit. In the second row that is 9,999 ms, when the shell
  // must still be waiting, and the last millisecond then ends it.
  await clock.advance(seconds * 1000 - 1);
  expect(platform.ended).toBeUndefined();
  // Only the row that expects a file gets its reply, just before the time is up.
  if (files.length > 0) answers[0]?.();
  await clock.advance(1);
  await expect.poll(() => platform.ended?.status).toBe(0);
  // One entry in the list also means that the process exited exactly once.
  expect(left.mock.results.map(({ value }) => value)).toEqual([files]);
  expect(tell.mock.calls.map(([name]) => name)).toEqual(told);
});

test('a quit leaves a virtual device running until it has given the file that is on its way', async () => {
  const { bridge, at, clock, platform } = await startWithDevices();
  const { answers, connectUrl } = await startSlowDevice();
  // The virtual device has the address of the slow server, so its requests gather in the same list
  // as the file request.
  await bridge.sendVirtualDevices([{ sn: 'VD1', connectUrl, timeNow: 1 }]);
  const importData = { connectUrl, token: '', interfaceId: 1 };
  void bridge.edidExportByPath({ filePath: at('port.bin'), importData });
  await expect.poll(() => answers.length).toBe(1);
  platform.quit();
  // Real time for a request to the virtual device to arrive too early. The list must still hold
  // the file request alone.
  await delay(100);
  expect(answers).toHaveLength(1);
  answers[0]?.();
  // A further request comes only after the file has been given.
  await expect.poll(() => answers.length).toBe(2);
  // Completes the held replies and moves the clock on by a second in each round, until the shell
  // has ended.
  async function passASecond() {
    for (const answer of answers) answer();
    await clock.advance(1000);
    return platform.ended?.status;
  }
  await expect.poll(passASecond).toBe(0);
});

test('a key configuration is written whatever its name, also from below the path of the commands', async () => {
  const desk = createServer((_, response) => response.end('configuration')).listen(0, '127.0.0.1');
  onTestFinished(() => void desk.close());
  await once(desk, 'listening');
  const { bridge, at } = await startWithDevices();
  const connectUrl = `http://127.0.0.1:${(desk.address() as AddressInfo).port}`;
  // The last part of the path is decoded to name the file. `%3A` and `%3F` are a colon and a
  // question mark, which become underscores, while `%20` stays a space.
  const resPath = ['keys/Gala%3A%20Act%202%3F.profile', '/vesko/v1/keys/Default.Orlan%20Mini%20Profile'];
  expect(await bridge.handleCustomKeyExport({ filePath: at(''), importData: { connectUrl, resPath } })).toMatchObject({
    code: 0,
    fileName: 'Gala_ Act 2_.profile, Default.Orlan Mini Profile',
  });
  expect(readdirSync(at('')).sort()).toEqual(['Default.Orlan Mini Profile', 'Gala_ Act 2_.profile']);
});

test('a desk cannot have the shell give a command where it is to fetch a key configuration', async () => {
  const { bridge, service, httpUrl, at } = await startWithDevices();
  const answer = vi.spyOn(service, 'answer');
  const command = 'vesko/v1/vexhub/correction/screen/coefficient?param={"path":"/home/show.vprj"}';
  // Four spellings of one command: as a path, as a full address, with its first letter encoded
  // (`%76` is v), and climbing out of another folder through an encoded slash.
  for (const path of [`/${command}`, `${httpUrl}/${command}`, `/%76${command.slice(1)}`, `/files/..%2f${command}`]) {
    const importData = { connectUrl: httpUrl, resPath: [path] };
    expect((await bridge.handleCustomKeyExport({ filePath: at(''), importData })).code).toBe(103);
  }
  // The code 103 could also follow a request that was sent and failed. The spy shows that none
  // reached the service.
  expect(answer.mock.calls.filter(([{ name }]) => name.includes('coefficient'))).toEqual([]);
});

test('a desk that never hands its key configuration out does not hold the export up for ever', async () => {
  const { bridge, at, clock } = await startWithDevices();
  const { silent, silentUrl } = await startSilentDevice();
  // A single path may come as plain text instead of a list.
  const importData = { connectUrl: silentUrl, resPath: 'keys/Gala.profile' };
  const waiting = bridge.handleCustomKeyExport({ filePath: at(''), importData });
  await once(silent, 'request');
  await clock.advance(60_000);
  expect((await waiting).code).toBe(103);
  expect(readdirSync(at(''))).toEqual([]);
});

test('a document becomes a PDF of its own, never an older one', async () => {
  const { bridge, at, run, clock } = await startWithDevices();
  const cfg = { runtime: 'orlanpro' };
  // The folder that `getVeskoOrTintafluxDir` gives for this runtime off Windows, below the data
  // folder of the run.
  const official = join(run.folder, 'data/Tintaflux/data/vexhub/static/smartscreen/staticfile');
  writeFiles(at(''), {
    'bin/soffice': '',
    'Plan.txt': 'Doors open at 19:00',
    'Ready.pdf': '%PDF-1.7',
    'Scan.PDF': '%PDF-1.4',
    'odd.txt': '\0',
  });
  // Stands in for the converter with a shell script, which must be marked executable before it can
  // be started.
  const installConverter = (script: string) => {
    writeFiles(at('bin'), { soffice: `#!/bin/sh\n${script}\n` });
    chmodSync(at('bin/soffice'), 0o755);
  };
  const { PATH } = process.env;
  // The folder goes in front so that `soffice` is found there first. The rest of the path stays,
  // since the scripts need `touch`, `sleep` and `cp`.
  vi.stubEnv('PATH', at('bin') + delimiter + PATH);
  // Goes through both steps as the page does: validation first, then the import with the data it
  // returned. A refused validation is handed back as the result.
  const importFile = async (name: string) => {
    const answer = await bridge.handlePdfFileValidate({ cfg, pathList: [at(name)] });
    if (answer.code !== 0 || !('data' in answer)) return answer;
    return bridge.handlePdfFileImport({
      ...(answer.data as { name: string; fileName: string; fileType: string }),
      cfg,
    });
  };

  expect(await importFile('Ready.pdf')).toMatchObject({ code: 0, data: { path: join(official, 'Ready.pdf') } });
  // The ending is written in lower case, and the content is taken over unchanged.
  expect(await importFile('Scan.PDF')).toMatchObject({ code: 0, data: { path: join(official, 'Scan.pdf') } });
  expect(readFileSync(join(official, 'Scan.pdf'), 'utf8')).toBe('%PDF-1.4');
  expect((await importFile('odd.txt')).code).toBe(105);
  // `Plan.txt` would become `Plan.pdf`, which collides with the listed `PLAN.pdf` because case
  // does not count.
  expect(
    await bridge.handlePdfFileValidate({ cfg, pathList: [at('Plan.txt')], fileList: [{ name: 'PLAN.pdf' }] }),
  ).toMatchObject({ code: 106 });

  // A converter that reports success without making a file must lead to 103. The older PDF of the
  // same name must not be taken for its result.
  writeFiles(official, { 'Plan.pdf': 'older' });
  installConverter('exit 0');
  expect(await importFile('Plan.txt')).toMatchObject({ code: 103, message: '文件转换失败，未生成PDF文件' });
  // The marker file tells the test that the program is running, so the clock moves only after the
  // time limit has been set.
  installConverter(`touch ${at('started')}; sleep 60`);
  const late = importFile('Plan.txt');
  await expect.poll(() => existsSync(at('started'))).toBe(true);
  // Lets the conversion run out of time, which answers 104 and leaves the older PDF as it was.
  await clock.advance(120_000);
  expect((await late).code).toBe(104);
  expect(readFileSync(join(official, 'Plan.pdf'), 'utf8')).toBe('older');

  // With an empty search path no converter can be started, and the message has to name the program
  // that is needed.
  vi.stubEnv('PATH', '');
  expect(await importFile('Plan.txt')).toMatchObject({ code: 103, message: expect.stringContaining('LibreOffice') });
  vi.stubEnv('PATH', at('bin') + delimiter + PATH);

  // The fourth argument is the document and the sixth the folder for the result. Copying the text
  // makes it visible that the new file has replaced the older one.
  installConverter('cp "$4" "$6/Plan.pdf"');
  expect(await importFile('Plan.txt')).toMatchObject({ code: 0, data: { name: 'Plan.pdf' } });
  expect(readFileSync(join(official, 'Plan.pdf'), 'utf8')).toBe('Doors open at 19:00');
  expect(readdirSync(official).sort()).toEqual(['Plan.pdf', 'Ready.pdf', 'Scan.pdf']);
  expect((await bridge.getSmartScreenStaticPictureStorageUsage()).code).toBe(0);
});

test('only the folders of a virtual device are deleted', async () => {
  const { bridge, run } = await startWithDevices();
  const data = join(run.folder, 'data');
  writeFiles(data, {
    'Vesko/data/bxserver/SN1/a': '',
    'Vesko/log/VeskoServer/SN1/b': '',
    'Vesko/data/bxserver/SN2/c': '',
  });
  // Puts the code and the status of each target into one list, so `[1]` means refused with no
  // target touched.
  const statusOf = async (path: string) => {
    const { code, targets } = await bridge.deleteFolderRecursive(path);
    return [code, ...targets.map(({ status }) => status)];
  };
  const nothing = [1];
  for (const path of [
    '',
    '.',
    'Vesko',
    'Vesko\\data\\bxserver',
    '..\\..\\data\\bxserver\\SN1',
    'Vesko\\data\\other\\SN2',
    '/etc',
  ]) {
    // The path is passed as the message, so a failure names the case in question.
    expect(await statusOf(path), path).toEqual(nothing);
  }
  // Mixes both kinds of separator, as a path can when the page appends its own part to the data
  // folder.
  const path = `${data}/Vesko\\data\\bxserver\\SN1`;
  expect(await statusOf(path)).toEqual([0, 'missing', 'deleted', 'deleted', 'missing']);
  // Deleting again is no error: the code stays 0 and all four targets are reported as missing.
  expect(await statusOf(path)).toEqual([0, 'missing', 'missing', 'missing', 'missing']);
  expect(existsSync(join(data, 'Vesko/data/bxserver/SN2/c'))).toBe(true);
});
