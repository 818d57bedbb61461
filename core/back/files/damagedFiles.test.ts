/*
 * Feeds damaged copies of valid sample files to the readers of the console and of the simulated
 * service, and checks that each copy is read or refused within limits of time and memory. Two
 * starters each build a table from a sample's name to a reader, and the first test runs through
 * both tables. The other tests pin down when `unpack` refuses an archive: for an impossible name,
 * for too many entries or bytes, and for a false size.
 */
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { zipSync } from 'fflate';
import { expect, test, vi } from 'vitest';
import { readDocuments, toListing } from '../../../simulator/featureDescriptions';
import { PROJECT_IMPORT_MS } from '../../../simulator/model/nodes/projectFileHandlers';
import { readUpgradePackage } from '../../../simulator/model/nodes/upgradePackage';
import { Refusal } from '../../../simulator/model/Refusal';
import { writeSamples } from '../../../simulator/writeSamples';
import { damageFile } from '../../../tests/support/damage';
import { makeFolder } from '../../../tests/support/isolatedRun';
import { startModel } from '../../../tests/support/modelBench';
import { connectBridge, startFakeShell } from '../../../tests/support/shellInProcess';
import { UpgradePackageReader } from '../../../web/orlanmini/maintenance/upgradePackage';
import { readOpenedFile } from '../../../web/veskos/device/project/projectFiles';
import { parseDeviceConfigFiles } from '../../../web/veskos/device/utils/xml/parseListing';
import { ConsoleDeviceModel } from '../../../web/veskos/foundation/enums/deskConfig';
import { unpack } from './unpack';

/**
 * Fixed rather than random, so that the file number in a failure message can lead back to the same
 * damage in another run.
 */
const SEED = 'files from outside';
const FILES_PER_READER = 200;
/** The time limit for one damaged file: far more than any file takes, also on a busy machine. */
const MOST_MS = 5000;
/**
 * In kilobytes, the unit of `maxRSS`: 400 * 1024 = 409,600 KB, or 400 MB.
 */
const MOST_GROWTH_KB = 400 * 1024;

/**
 * Serial numbers of devices in the simulated model. The service readers need a screen and a
 * cabinet on `SENDER`, and an interface with `streamInfo` on `STREAMED`.
 */
const [A, B, SENDER, STREAMED] = ['SIM30006A', 'SIM30006B', 'SIM25116A', 'SIM30006M'];

/** What the folders around the unpacked archive hold. A file beside these has been written outside its own folder. */
const ONLY_INSIDE = [['a'], ['b'], ['inside']];

/** The readers by the name of a valid file, with a number where several functions read the same kind. */
type Readers = Record<string, (path: string, bytes: Buffer) => unknown>;

/** Lets a reader refuse a file, but only by an error that its callers expect. */
const mayFail = async (read: () => unknown, Expected: new (...args: never[]) => Error = Error) => {
  try {
    // The `await` has to stay: a promise returned without it would reject outside this `try`.
    return await read();
  } catch (error) {
    // With `Refusal` as the expected kind, a `TypeError` from careless parsing fails the test.
    // With the default, any `Error` passes.
    expect(error).toBeInstanceOf(Expected);
  }
};

/** The readers of the console, called in the way in which its pages call them. */
async function startConsoleReaders(): Promise<Readers> {
  const { main, platform } = await startFakeShell();
  const bridge = connectBridge(main);
  const open = vi.spyOn(platform.dialogs, 'showOpenDialog');
  // The target folder lies three levels deep so that an escape is seen: `../x` would land in
  // `a/b`, `../../x` in `a` and `../../../x` in the outermost folder, and all three are listed
  // after unpacking.
  const around = makeFolder({ 'a/b/inside/file': '' });
  /** Waits for an answer of the bridge. A rejected call would leave the operator without a word. */
  const answers = async (call: Promise<{ code: number; data?: unknown }>) => {
    const { code, data } = await call;
    expect(code).toBeTypeOf('number');
    // Success promises data to the page, so code 0 without an object is a failure here.
    if (code === 0) expect(data).toBeInstanceOf(Object);
    return { code, data };
  };
  // The path is queued before the call and serves the next dialog only. The call therefore has to
  // open exactly one dialog, or the path would be left over for a later reader.
  const chosen = (ask: () => Promise<{ code: number }>) => (path: string) => {
    open.mockResolvedValueOnce([path]);
    return answers(ask());
  };
  const takeDocument = (path: string) =>
    answers(bridge.handlePdfFileValidate({ pathList: [path], cfg: { runtime: 'orlan' } }));
  // A key must be the name of a sample, apart from a final space and digit, because the test loads
  // the valid file by it.
  return {
    'Firmware V9.9.9.img': async (filePath) => {
      const { code, data } = await answers(bridge.upgrade({ filePath }));
      if (code === 0) expect((data as { packInfo: unknown }).packInfo).toBeInstanceOf(Object);
    },
    'Firmware V9.9.9.img 2': (_, bytes) => mayFail(() => UpgradePackageReader(bytes)),
    'Plug-in.vplg': chosen(() => bridge.plugInUpgrade()),
    'Console update.zip': chosen(() => bridge.handleUpdate()),
    'Console update.zip 2': async (path) => {
      await mayFail(() => unpack(path, join(around, 'a/b/inside')));
      expect([readdirSync(around), readdirSync(join(around, 'a')), readdirSync(join(around, 'a/b'))]).toEqual(
        ONLY_INSIDE,
      );
    },
    'Project.vprj': async (filePath) => readOpenedFile(await answers(bridge.projectImportByPath({ filePath }))),
    'Table.cube': chosen(() => bridge.handleThreeDLUTImport()),
    'Default.Orlan Mini Profile': (path) => answers(bridge.handleCustomKeyImport({ path: [path] })),
    'Picture.png': (path) => answers(bridge.handleGalleryImport({ path: [path] })),
    'Running order.pdf': takeDocument,
    'Running order.docx': takeDocument,
    'Running order.txt': takeDocument,
    'Description.xml': (_, bytes) => mayFail(() => parseDeviceConfigFiles(bytes.toString())),
  };
}

/** What the simulated service reads. A crash there is a complaint, which fails the test at its end. */
function startServiceReaders(): Readers {
  const { send, advance, device, service } = startModel();
  // Imitates an uploaded form, in which each field is JSON text: `{ params: { cabinetId: 5 } }`
  // becomes a field `params` with `{"cabinetId":5}`.
  const formOf = (field: string, bytes: Buffer, fields: Record<string, unknown> = {}) => ({
    fields: Object.fromEntries(Object.entries(fields).map(([key, value]) => [key, JSON.stringify(value)])),
    files: [{ field, name: 'a file', size: bytes.length, md5: '', bytes }],
  });
  // A list with the device's first interface, or an empty one when it has none.
  const interfacesOf = (sn: string) =>
    device(sn)
      .interfaceList.slice(0, 1)
      .map(({ interfaceId }) => ({ interfaceId }));
  const stream = device(STREAMED).interfaceList.find(({ streamInfo }) => streamInfo);
  const cabinetId = device(SENDER).cabinetList[0]?.cabinetID ?? 0;
  const wall = { screenId: device(SENDER).screenList[0]?.guid ?? '', cabinetIds: [cabinetId] };

  // Takes a picture through its whole life, so that damage that the import accepts can still show
  // in the export. Deleting it keeps accepted pictures from piling up over the many damaged files.
  const takePicture = (_: string, bytes: Buffer) => {
    const description = { type: 1, pictureObj: { type: 1 }, general: { name: 'Logo', width: 64, height: 64 } };
    const { code } = send('PUT picture/import', { sn: A, form: formOf('pictureFile', bytes, { description }) });
    if (code !== 0) return;
    advance(60_000);
    // The import gives no id that is used here, so the last picture in the list is taken for the
    // new one.
    const { pictureId = 0 } = device(A).pictureList.at(-1) ?? {};
    send('GET picture/export', { sn: A, query: { pictureId, pictureType: 0, type: 1 } });
    send('DELETE picture', { sn: A, body: { pictureIds: [pictureId] } });
  };
  const readers: Readers = {
    'EDID.bin': (_, bytes) =>
      send('PUT interface/edid-file', { sn: A, form: formOf('file', bytes, { interfaceIds: interfacesOf(A) }) }),
    'Stream.sdp': (_, bytes) =>
      send('PUT interface/sdp-file', { sn: STREAMED, form: formOf('file', bytes, { interfaceIds: [stream] }) }),
    'Fix adjust.bin': (_, bytes) =>
      send('POST vexhub/cabinet/correction/avgcoefficient', {
        sn: SENDER,
        form: formOf('file', bytes, { params: { cabinetId } }),
      }),
    'Correction coefficients.json': (path) =>
      send('POST vexhub/correction/cabinet/coefficient', { body: { ...wall, coefficientType: 0, path } }),
    'Firmware V9.9.9.img 3': (_, bytes) => mayFail(() => readUpgradePackage(bytes), Refusal),
    'Project.vprj 2': (filePath) => {
      const devices = [A, B].map((sn) => ({ fileSn: sn, sn, fileType: [1, 2] }));
      const { code } = send('POST vexhub/project/import', { body: { filePath, devices } });
      // The model's clock is moved on by the length of an import, so that trouble in its later
      // steps falls to this file and not to the next.
      if (code === 0) advance(PROJECT_IMPORT_MS);
    },
    'Default.Orlan Mini Profile 2': (path) => {
      const deviceModel = ConsoleDeviceModel.orlanmini;
      const before = send('GET vexhub/video-station/key/custom-config-list', { query: { deviceModel } }).data;
      send('PUT vexhub/video-station/key/custom/import', { body: { paths: [path] } });
      const after = send('GET vexhub/video-station/key/custom-config-list', { query: { deviceModel } }).data;
      // Keeps the ids that were not there before: with 1 and 2 before and 1, 2 and 7 after, only 7
      // is left, and only that is deleted.
      const configIDs = after.flatMap(({ configID }) =>
        before.some((one) => one.configID === configID) ? [] : configID,
      );
      if (configIDs.length > 0) send('DELETE vexhub/video-station/key/custom', { body: { configIDs } });
    },
    'Picture.png 2': takePicture,
    'Picture.jpg': takePicture,
  };
  // A replacer for `JSON.stringify`, which would otherwise write NaN and Infinity as null without
  // a word.
  const refuseEndless = (_key: string, value: unknown) => {
    if (typeof value === 'number' && !Number.isFinite(value)) throw new Error('A device holds an endless number.');
    return value;
  };
  return Object.fromEntries(
    Object.entries(readers).map(([name, read]) => [
      name,
      async (path, bytes) => {
        const before = service.state;
        await read(path, bytes);
        // What a device has taken in must be fit to be saved and sent.
        for (const sn of [A, STREAMED, SENDER]) {
          // Compares by identity, which relies on the model replacing the state of a device that
          // changes instead of altering it in place. Devices left untouched are skipped.
          if (before.devices[sn] !== service.state.devices[sn]) JSON.stringify(device(sn).interfaceList, refuseEndless);
        }
      },
    ]),
  );
}

test('damaged files of every kind are read or refused, and do no harm', { timeout: 120_000 }, async () => {
  const [samples, folder] = [makeFolder(), makeFolder()];
  await writeSamples(samples);
  // Made from the simulator's own descriptions and laid beside the other samples, so that the loop
  // can load it by name like them.
  writeFileSync(join(samples, 'Description.xml'), toListing(readDocuments('smallDevice')));
  const readers = { ...(await startConsoleReaders()), ...startServiceReaders() };
  // Taken after the readers have started, so that their start does not count. `maxRSS` is a peak
  // that never falls, so the allowed growth is shared by all damaged files of the run, not granted
  // to each.
  const mostKb = process.resourceUsage().maxRSS + MOST_GROWTH_KB;

  for (const [reader, read] of Object.entries(readers)) {
    // `Firmware V9.9.9.img 3` becomes `Firmware V9.9.9.img`. The digits within the name stay,
    // since only a single one after a space at the end is cut.
    const name = reader.replace(/ \d$/, '');
    // Each damaged copy overwrites the last under the sample's own name, so a reader that goes by
    // the extension still accepts it.
    const path = join(folder, name);
    const whole = readFileSync(join(samples, name));
    let number = 0;
    for (const bytes of damageFile(name, whole, FILES_PER_READER, SEED)) {
      const which = `${reader}, damaged file ${number++}`;
      writeFileSync(path, bytes);
      const startedAtMs = performance.now();
      // An error that the reader does not expect itself is thrown here and fails the test.
      await read(path, bytes);
      expect(performance.now() - startedAtMs, `ms for ${which}`).toBeLessThan(MOST_MS);
      expect(process.resourceUsage().maxRSS, `memory for ${which}`).toBeLessThan(mostKb);
    }
  }
});

test('an archive is refused for a name that no file can have, before anything of it is opened', async () => {
  const [samples, folder] = [makeFolder(), makeFolder()];
  await writeSamples(samples);
  // The new name is as long as the old one, so the lengths and offsets in the archive still hold.
  // `latin1` turns each byte into one character and back, which leaves all other bytes as they
  // were.
  const archive = readFileSync(join(samples, 'Console update.zip'), 'latin1').replaceAll('console.exe', 'consol\0.exe');
  writeFileSync(join(folder, 'update.zip'), archive, 'latin1');
  await expect(unpack(join(folder, 'update.zip'), join(folder, 'inside'))).rejects.toThrow('must not hold');
});

// The archive holds three files of 1000 bytes. Three entries exceed 2, and 3000 bytes exceed 2500.
// With 10 bytes stated for each file the listing adds up to a harmless 30, so the excess can only
// show while unpacking. The last case meets both limits exactly and must pass.
test.for([
  ['too many entries', { entries: 2, bytes: 1e6 }, 0, 'holds too much'],
  ['too many bytes', { entries: 10, bytes: 2500 }, 0, 'holds too much'],
  ['more bytes than it says', { entries: 10, bytes: 2500 }, 10, 'too many bytes'],
  ['as much as allowed', { entries: 3, bytes: 3000 }, 0, undefined],
] as const)('an archive with %s', async ([, limits, saysBytes, flaw]) => {
  const folder = makeFolder();
  const archive = zipSync(Object.fromEntries(['a', 'b', 'c'].map((name) => [name, new Uint8Array(1000)])));
  // The offset is passed along because the archive may begin in the middle of a larger buffer.
  const records = new DataView(archive.buffer, archive.byteOffset);
  // The bound keeps `getUint32` from reading past the end, which would throw.
  const isInList = (at: number) => at + 4 <= archive.length && records.getUint32(at, true) === 0x02014b50;
  // A `saysBytes` of 0 ends the loop at once and leaves the true sizes in place. Otherwise each
  // entry in the archive's listing gets the false size, while the packed content stays the same.
  for (let at = 0; saysBytes && at < archive.length; at++)
    if (isInList(at)) records.setUint32(at + 24, saysBytes, true);
  writeFileSync(join(folder, 'a.zip'), archive);
  const unpacked = unpack(join(folder, 'a.zip'), join(folder, 'inside'), limits);
  await (flaw ? expect(unpacked).rejects.toThrow(flaw) : expect(unpacked).resolves.toBeUndefined());
});
