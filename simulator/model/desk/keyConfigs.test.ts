/*
 * Checks the key configurations through requests to a started model, from the defaults and copies
 * to files and sharing between consoles. `openDesk` prepares a model with a temporary folder and
 * short calls for the service's own desk, while requests with the serial number `MINI` go to a
 * small console. Within a test the state carries over from one request to the next, so the order
 * of the steps matters. Exports and imports use real files, and the reports are checked along with
 * the answers.
 */
import { createHash, randomBytes } from 'node:crypto';
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { startModel } from '../../../tests/support/modelBench';
import { ConfigAddType, ConfigUseState, ConsoleDeviceModel } from '../../../web/veskos/foundation/enums/deskConfig';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';

const deviceModel = ConsoleDeviceModel.orlan;
const MINI = 'SIM29711A';

/**
 * Each call starts a new model with a folder of its own, which is removed when the test ends, so
 * tests cannot disturb each other. `original` is the configuration in use at the start, which is
 * the default one.
 */
function openDesk() {
  const model = startModel();
  const { send } = model;
  const folder = mkdtempSync(join(tmpdir(), 'desk-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const original = send('GET vexhub/video-station/key/active-custom', { query: { deviceModel } }).data;
  const list = () => send('GET vexhub/video-station/key/custom-config-list', { query: { deviceModel } }).data;
  const read = (configID: number) => send('GET vexhub/video-station/key/custom', { query: { configID } }).data;
  // Returns the whole answer, so that a test can read the message of a refusal. `create` is for
  // calls that are expected to succeed.
  const tryCreate = (configName: string) =>
    send('POST vexhub/video-station/key/custom', { body: { ...original, addType: ConfigAddType.saveAs, configName } });
  const create = (configName: string) => tryCreate(configName).data.configID;
  const activate = (configID: number) =>
    send('PUT vexhub/video-station/key/active-custom-config', { body: { configID, deviceModel } });
  return { ...model, folder, original, list, read, tryCreate, create, activate };
}

test.for([
  [ConsoleDeviceModel.orlanmini, 64],
  [ConsoleDeviceModel.skelda, 87],
  [ConsoleDeviceModel.orlanpro, 203],
] as const)('model %i starts with a default configuration of %i keys and a default habit', ([model, keyCount]) => {
  const { send } = startModel();
  const config = send('GET vexhub/video-station/key/active-custom', { query: { deviceModel: model } }).data;
  const keyCodes = config.areaList.flatMap(({ keyList }) => keyList.map(({ keyCode }) => keyCode));
  // The number of keys and the number of distinct codes must be the same, so a code that occurs
  // twice fails here.
  expect([config.isDefault, keyCodes.length, new Set(keyCodes).size]).toEqual([true, keyCount, keyCount]);

  const query = { configId: config.configID, state: ConfigUseState.used };
  expect(send('GET vexhub/video-station/habit', { query }).data).toMatchObject([{ defaultHabit: true }]);
});

test('a configuration of an operator is there from the start, with its macro and picture', () => {
  const { send, files } = startModel();
  const query = { deviceModel: ConsoleDeviceModel.skelda };
  const [original, tour] = send('GET vexhub/video-station/key/custom-config-list', { query }).data;
  expect([original?.state, tour?.state]).toEqual([ConfigUseState.used, ConfigUseState.unuse]);

  const read = (configID = 0) => send('GET vexhub/video-station/key/custom', { query: { configID } }).data;
  const { areaList, customFuncs, musicMIDIInfos } = read(tour?.configID);
  const keys = areaList.flatMap(({ keyList }) => keyList);
  // Comparing whole lists shows that exactly one key carries a macro, and that it points to the
  // first custom function.
  expect(keys.filter(({ isMulKey }) => isMulKey).map(({ funcId }) => funcId)).toEqual([customFuncs[0]?.funcId]);
  // `keyStyles` is JSON in a string. Keys without a picture give an empty list and drop out.
  const looks = keys.flatMap(({ keyStyles = '{}' }) => JSON.parse(keyStyles).backgroundImage ?? []);
  // A path that leads to no file gives `undefined`, which is no number, so this proves both that
  // there is one picture and that it can be read.
  expect(looks.map((path) => files.read(path)?.length)).toEqual([expect.any(Number)]);

  // Kind, index and page together identify a control, so the 100 entries must give 100 different
  // texts.
  const identities = musicMIDIInfos.map(({ deviceType, deviceIndex, page }) => `${deviceType} ${deviceIndex} ${page}`);
  expect([identities.length, new Set(identities).size]).toEqual([100, 100]);
  expect(read(original?.configID).musicMIDIInfos.every(({ open }) => !open)).toBe(true);
});

test('a copy gets a free name and is neither the default nor in use, up to the limit', () => {
  const { create, tryCreate, list, send } = openDesk();
  // A name that ends in a space always gets a number here, starting with 1. `Gala` stays as it is
  // the first time and becomes `Gala 1` the second time.
  const [, , gala] = ['Configuration File ', 'Configuration File ', 'Gala', 'Gala'].map(create);
  expect(list().map(({ configName, isDefault, state }) => [configName, isDefault, state])).toEqual([
    ['Default', true, 1],
    ['Configuration File 1', false, 0],
    ['Configuration File 2', false, 0],
    ['Gala', false, 0],
    ['Gala 1', false, 0],
  ]);
  // Renaming does not look for a free number as copying does. A name that is taken is refused.
  const body = { configID: Number(gala), configName: 'Gala 1' };
  expect(send('PUT vexhub/video-station/key/custom-config-attr', { body }).message).toMatch('already exist');

  // The default counts towards the limit. Five configurations are there already, so the loop adds
  // 123, from `Show 5` to `Show 127`.
  while (list().length < 128) create(`Show ${list().length}`);
  expect(tryCreate('One more').message).toBe('the number of configuration files cannot exceed 128');
});

test('saving tells the desk only of the configuration in use, and never changes the default', () => {
  const { create, activate, read, send, original } = openDesk();
  const configID = create('Gala');
  // The default argument is read anew at each call. Cutting the layout to two areas makes a save
  // visible.
  const save = (config = read(configID)) =>
    send('PUT vexhub/video-station/key/custom', { body: { ...config, areaList: config.areaList.slice(0, 2) } });
  // The copy is not in use yet, so saving it changes the desk without a report.
  expect(save()).toMatchObject({ code: 0, reports: [] });
  expect(read(configID).areaList).toHaveLength(2);

  const changed = [{ tag: DeviceReportTag.deskConfigTag, header: { sn: '' }, body: { configID, deviceModel } }];
  expect(activate(configID).reports).toMatchObject(changed);
  expect(save().reports).toMatchObject(changed);
  expect(save(original).code).not.toBe(0);
  // The state differs because `Gala` was activated in between. Everything else must be as it was
  // before the refused save.
  expect(read(original.configID)).toEqual({ ...original, state: ConfigUseState.unuse });
});

test('a deletion spares the default and the one in use, as a whole, and takes the habits along', () => {
  const { create, activate, list, send, original } = openDesk();
  const [used, spare] = [create('Gala'), create('Spare')];
  activate(used);
  const remove = (...configIDs: number[]) => send('DELETE vexhub/video-station/key/custom', { body: { configIDs } });
  // `spare` comes before `used`, so it could be deleted before the refusal. Three remaining
  // configurations show that the refused request left nothing behind.
  expect([remove(spare, used).code, remove(original.configID).code]).not.toContain(0);
  expect(list()).toHaveLength(3);

  remove(spare);
  expect(list()).toHaveLength(2);
  expect(send('GET vexhub/video-station/habit', { query: { configId: spare } }).data).toEqual([]);
});

test('an export stays in its folder and comes back whole; a damaged file is refused', () => {
  const { create, folder, send, list, read } = openDesk();
  // The name would lead out of the folder if it were used as a path. In the file name its slash
  // becomes `%2f`.
  const configID = create('../Gala');
  // The folder is given as the console writes it, with backslashes and one at the end, which
  // `toDiskPath` has to turn round.
  const path = `${folder.replaceAll('/', '\\')}\\`;
  send('POST vexhub/video-station/key/custom/export', {
    body: { configIDs: [configID], path, deviceMode: deviceModel },
  });
  expect(readdirSync(folder)).toEqual(['..%2fGala.Orlan Profile']);

  const file = join(folder, '..%2fGala.Orlan Profile');
  const bytes = readFileSync(file);
  // The file starts with 16 bytes of MD5 over all that follows. Then come the model in 2 bytes and
  // the length of the content in 4, both little-endian, so the content starts at 16 + 2 + 4 = 22.
  expect(bytes.subarray(0, 16)).toEqual(createHash('md5').update(bytes.subarray(16)).digest());
  expect([bytes.readUInt16LE(16), bytes.readUInt32LE(18)]).toEqual([deviceModel, bytes.length - 22]);

  const importFile = (sn?: string) =>
    send('PUT vexhub/video-station/key/custom/import', { sn, body: { paths: [file] } });
  // The file is intact, but the small console is of another model and refuses it with the message
  // for damaged files.
  expect(importFile(MINI).message).toBe('config file has err');
  importFile();
  const keysOf = (id = 0) => read(id).areaList.map(({ keyList }) => keyList);
  // The third entry follows the default and the exported copy. The name returns with its slash and
  // gets a number, because the first one still has it.
  expect(list()[2]?.configName).toBe('../Gala 1');
  expect(keysOf(list()[2]?.configID)).toEqual(keysOf(configID));

  // Ten bytes do not even hold the checksum. The other file has one byte of its content
  // overwritten, in a copy of the buffer, so that the checksum no longer fits.
  for (const damaged of [bytes.subarray(0, 10), Buffer.from(bytes).fill('x', 38, 39)]) {
    writeFileSync(file, damaged);
    expect(importFile().message).toBe('config file has err');
  }
});

test('only a picture is taken from the disk for a key', () => {
  const { folder, send, original, files } = openDesk();
  function importImage(content: Buffer) {
    writeFileSync(join(folder, 'key.png'), content);
    const fields = { srcPath: join(folder, 'key.png'), configID: String(original.configID) };
    return send('POST vexhub/video-station/key/image/import', { form: { fields, files: [] } });
  }
  // These are the first eight bytes of a PNG file, of which `keepPicture` compares four.
  const picture = Buffer.from('89504e470d0a1a0a', 'hex');
  expect(files.read(importImage(picture).data)).toEqual(picture);
  // The file is called `key.png` this time too, so it is the content that gets it refused.
  expect(importImage(Buffer.from('private notes')).code).not.toBe(0);
});

test('the pictures of the keys travel in the file, which is never larger than the console takes', () => {
  const { create, original, folder, send, list, read, files } = openDesk();
  // Random bytes hardly compress, so a picture weighs about as much as asked for, however it is
  // packed.
  const picture = (size: number) => Buffer.concat([Buffer.from('89504e470d0a1a0a', 'hex'), randomBytes(size)]);
  function paint(configID: number, size: number): string {
    const backgroundImage = files.keep(picture(size), 'png');
    // The change is made in a copy, so it can reach the desk only through the request below.
    const config = structuredClone(read(configID));
    const [area] = config.areaList;
    if (area?.keyList[0]) area.keyList[0].keyStyles = JSON.stringify({ backgroundImage });
    send('PUT vexhub/video-station/key/custom', { body: config });
    return backgroundImage;
  }
  const configID = create('Gala');
  const path = paint(configID, 2000);
  const [large] = [create('Large')];
  paint(large, 800_000);

  const exportTo = (...configIDs: number[]) =>
    send('POST vexhub/video-station/key/custom/export', {
      body: { configIDs, path: folder, deviceMode: original.deviceModel },
    });
  expect(exportTo(configID, large).message).toMatch('too large');
  // The small configuration comes first and would fit, yet it is not written either, as the export
  // makes its files before it writes one.
  expect(readdirSync(folder)).toEqual([]);
  expect(exportTo(configID).code).toBe(0);

  const elsewhere = startModel();
  // The other model does not know the picture yet, so finding it after the import proves that it
  // came with the file.
  expect(elsewhere.files.read(path)).toBeUndefined();
  const paths = [join(folder, 'Gala.Orlan Profile')];
  expect(elsewhere.send('PUT vexhub/video-station/key/custom/import', { body: { paths } }).code).toBe(0);
  // The picture must be found under the same path, since the style of the key refers to it by that
  // path.
  expect(elsewhere.files.read(path)).toEqual(files.read(path));
  // The default, `Gala` and `Large` are still the only ones here, so the import touched just the
  // other model.
  expect(list()).toHaveLength(3);
});

test('a small console hands its files out by addresses, and takes them back as uploads', () => {
  const { send, files } = startModel();
  const deviceModel = ConsoleDeviceModel.orlanmini;
  const list = () => send('GET vexhub/video-station/key/custom-config-list', { sn: MINI, query: { deviceModel } }).data;
  const configIDs = list().map(({ configID }) => configID);
  const { resPath = [] } = send('POST vexhub/video-station/key/custom/export', {
    sn: MINI,
    body: { configIDs, deviceMode: deviceModel },
  }).data;
  expect(resPath).toEqual([expect.stringMatching(/^\/files\/[0-9a-f]{32}\.profile\/Default\.Orlan%20Mini%20Profile$/)]);

  // Of `/files/<hash>.profile/<name>`, the parts 1 and 2 form the path under which the file is
  // kept. The name at the end serves the download alone.
  const bytes = files.read(resPath[0]?.split('/').slice(1, 3).join('/') ?? '');
  const form = { fields: {}, files: [{ field: 'configFile', name: 'a', size: 1, md5: '', bytes }] };
  expect(send('POST vexhub/video-station/key/custom/import-stream', { sn: MINI, form }).code).toBe(0);
  // The default is exported and comes back as a second configuration, beside the one it was made
  // from.
  expect(list()).toHaveLength(2);
});

test('sharing answers with the targets that failed', () => {
  const { create, send } = openDesk();
  const { reports } = send('GET vexhub/console-list', { query: { modelIds: `${deviceModel},29714` } });
  const found = reports.map(({ body }) => (body as { deviceIp: string }).deviceIp);
  expect(found).toHaveLength(4);

  // The last target was not among the reported consoles, and it is answered like one that is
  // offline.
  const shareTarget = [...found, '10.9.9.9'].map((targetIP) => ({ targetIP, deviceMode: deviceModel, uploadURL: 'x' }));
  const body = { configIDs: [create('Gala')], shareTarget };
  // Of five targets, three are named with a reason. The other two took the configuration and are
  // therefore missing.
  expect(send('POST vexhub/video-station/key/custom/configShare', { body }).data).toEqual([
    { targetIP: '192.168.0.23', message: 'the number of configuration files cannot exceed 128' },
    { targetIP: '192.168.0.24', message: 'device offline' },
    { targetIP: '10.9.9.9', message: 'device offline' },
  ]);
});

test('a configuration from another console is there when it is told', () => {
  const { cause, list } = openDesk();
  // The incident is caused at the small console, but `configArrives` ignores the device and adds
  // to the service's own desk, which is the one that `list` reads.
  const reports = cause(MINI, 'configArrives', { deviceModel, name: 'Tour', sourceIP: '192.168.0.21' });
  expect(reports).toMatchObject([
    { tag: DeviceReportTag.sharedConfigTag, body: { sourceIP: '192.168.0.21', fileInfos: [{ configName: 'Tour' }] } },
  ]);
  expect(list().map(({ configName }) => configName)).toEqual(['Default', 'Tour']);
});
