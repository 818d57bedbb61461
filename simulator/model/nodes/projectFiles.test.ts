import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { makeFolder } from '../../../tests/support/isolatedRun';
import { startModel } from '../../../tests/support/modelBench';
import { RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { ProjectFileRefusal } from '../../../web/veskos/foundation/enums/projectFiles';
import { DeviceReportTag as Tag } from '../../../web/veskos/foundation/enums/reportTags';
import { PROJECT_EXPORT_MS, PROJECT_IMPORT_MS } from './projectFileHandlers';

const [A, B, BOX, SENDER] = ['SIM30006A', 'SIM30006B', 'SIM25116A', 'SIM25116B'] as const;
const ALL = [1, 2];

function startWithFile(devices: string[] = [A, B], extraDevices = 0) {
  const model = startModel({ extraDevices });
  const filePath = join(makeFolder(), 'show.vprj');
  const written = model.send('POST vexhub/project/export', {
    body: { filePath, devices: devices.map((sn) => ({ sn })) },
  });
  expect(written.code).toBe(0);
  model.advance(PROJECT_EXPORT_MS);
  const importTo = (matches: Record<string, string>, path = filePath) =>
    model.send('POST vexhub/project/import', {
      body: { filePath: path, devices: Object.entries(matches).map(([fileSn, sn]) => ({ fileSn, sn, fileType: ALL })) },
    });
  return { ...model, filePath, importTo };
}

test('an import brings back what was deleted since the export, and its presets can be loaded', () => {
  const { send, advance, device, importTo } = startWithFile();
  const screens = device(A).screenList.map(({ guid }) => guid);
  const presets = device(A).presetList.map(({ guid, name }) => ({ guid, name }));
  send('POST vexhub/preset/delete', { body: [{ sn: A, data: presets.map(({ guid }) => guid) }] });
  send('POST vexhub/screen/normal-delete', { body: { guidList: screens } });
  expect(device(A).screenList).toEqual([]);

  expect(importTo({ [A]: A, [B]: B }).code).toBe(0);
  expect(device(A).baseInfo.status).toBe(4);
  expect(device(A).screenList).toEqual([]);
  const progress = advance(PROJECT_IMPORT_MS).filter(({ tag }) => tag === Tag.projectImportProgressTag);
  expect(progress.filter(({ header }) => header.sn === B).map(({ body }) => body)).toMatchObject([
    ...Array(7).fill({ state: 1, type: 1 }),
    { state: 2, type: 1, percent: 100 },
  ]);
  expect(device(A).baseInfo.status).toBe(1);
  expect(device(A).screenList.map(({ guid }) => guid)).toEqual(screens);
  expect(device(A).presetList.map(({ name }) => name)).toEqual(presets.map(({ name }) => name));
  for (const { guid } of presets) expect(device(A).presetList.map((preset) => preset.guid)).not.toContain(guid);

  const serial = device(A).presetList[0]?.serial;
  const body = [A, B].flatMap((sn) =>
    device(sn).presetList.flatMap((preset) =>
      preset.serial === serial ? { sn, data: { presetId: preset.guid, targetRegion: RegionFlag.PGM } as const } : [],
    ),
  );
  expect(send('POST vexhub/preset/apply', { body })).toMatchObject({ code: 0 });
  advance(5000);
  expect(device(A).shownPresets).toContainEqual(
    expect.objectContaining({ guid: body[0]?.data.presetId, region: RegionFlag.PGM }),
  );
});

test('on other devices, screens and guids name the new devices', () => {
  const [X, Y] = ['SIM30006X001', 'SIM30006X002'];
  const { advance, device, importTo } = startWithFile([A, B], 2);
  expect(importTo({ [A]: X, [B]: Y })).toMatchObject({ code: 0 });
  advance(PROJECT_IMPORT_MS);
  expect(device(X).baseInfo.sn).toBe(X);
  expect(JSON.stringify([device(X), device(Y)])).not.toMatch(/SIM30006[AB]\b/);
  expect(device(X).screenList[0]?.snList).toEqual([X, Y]);
});

test('an import that a device misses changes none', () => {
  const { advance, device, importTo, cause, send } = startWithFile();
  send('POST vexhub/screen/normal-delete', { body: { guidList: device(A).screenList.map(({ guid }) => guid) } });
  importTo({ [A]: A, [B]: B });
  cause(B, 'condition', { online: 0 });
  const reports = advance(PROJECT_IMPORT_MS).filter(({ tag }) => tag === Tag.projectImportProgressTag);
  expect(reports.at(-1)).toMatchObject({ header: { sn: A }, body: { state: 3 } });
  expect(device(A).screenList).toEqual([]);
});

test('what cannot be imported whole is refused with its reason', () => {
  const { importTo, filePath, device } = startWithFile([A, B, BOX]);
  const before = device(A);
  const bytes = readFileSync(filePath);
  const [cut, missing] = [join(makeFolder(), 'cut.vprj'), join(makeFolder(), 'missing.vprj')];
  writeFileSync(cut, bytes.subarray(0, -1));
  const { unreadable, brokenScreen, otherDevice } = ProjectFileRefusal;
  expect([
    importTo({ [A]: A, [B]: B }, cut).code,
    importTo({ [A]: A, [B]: B }, missing).code,
    importTo({ [A]: A }).code,
    importTo({ [A]: A, [B]: BOX }).code,
    importTo({ [SENDER]: SENDER }).code,
    importTo({ [A]: A, [B]: A }).code,
  ]).toEqual([unreadable, unreadable, brokenScreen, otherDevice, otherDevice, otherDevice]);
  expect(device(A)).toBe(before);
});

test('an export is refused when its disk is gone or its description too long, and leaves no file', () => {
  const { send, device } = startModel({ extraDevices: 100 });
  const folder = makeFolder({ file: '' });
  const exportTo = (filePath: string, devices: string[]) =>
    send('POST vexhub/project/export', { body: { filePath, devices: devices.map((sn) => ({ sn })) } }).code;
  expect(exportTo(join(folder, 'file', 'show.vprj'), [A])).toBe(ProjectFileRefusal.notWritten);
  expect(exportTo(join(folder, 'pulled', 'show.vprj'), [A])).toBe(ProjectFileRefusal.notWritten);
  const many = Array.from({ length: 100 }, (_, index) => `SIM30006X${String(index + 1).padStart(3, '0')}`);
  expect(exportTo(join(folder, 'show.vprj'), many)).toBe(ProjectFileRefusal.tooManyDevices);
  expect([existsSync(join(folder, 'show.vprj')), device(A).baseInfo.status]).toEqual([false, 1]);
});
