import { createHash } from 'node:crypto';
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Readable } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import { encode as encodeJpeg } from 'jpeg-js';
import { ZipFile } from 'yazl';
import { KeptFiles } from './KeptFiles';
import { localDisk } from './localDisk';
import { createSeed } from './model/createSeed';
import { nameConfigFile, writeConfigFile } from './model/desk/configFile';
import { writePdf } from './model/desk/writePdf';
import { writeUpgradePackage } from './model/nodes/upgradePackage';
import { encodePng } from './model/pictures/imaging/codecs';
import { SimulatedService } from './SimulatedService';
import { listCameras } from './server/listCameras';

const SWITCHERS = ['SIM30006A', 'SIM30006B'];
const SENDER = 'SIM25116A';

const md5 = (bytes: Uint8Array) => createHash('md5').update(bytes).digest('hex');
const text = (value: unknown) => Buffer.from(typeof value === 'string' ? value : JSON.stringify(value));

function int(value: number, size: 2 | 4): Buffer {
  const bytes = Buffer.alloc(size);
  bytes.writeIntLE(value, 0, size);
  return bytes;
}

/** Writes a valid file of every kind that the console reads or writes, for trying imports. Gives their names. */
export async function writeSamples(folder: string): Promise<string[]> {
  mkdirSync(folder, { recursive: true });
  const files = { ...writeSimpleFiles(), ...(await writePackages()), ...readFromDevices(folder) };
  for (const [name, bytes] of Object.entries(files)) if (bytes) localDisk.write(join(folder, name), bytes);
  return Object.keys(files);
}

/** The files that devices and the service hand out, asked from simulated ones. */
function readFromDevices(folder: string): Record<string, Uint8Array | undefined> {
  const files = new KeptFiles();
  const service = new SimulatedService(createSeed('127.0.0', files), {
    machine: { password: '', now: Date.now, disk: localDisk, files },
    after: () => {},
    save: () => {},
    broadcast: () => {},
    warn: () => {},
  });
  const deviceOf = (sn: string) => service.state.devices[sn] ?? raise(`There is no device ${sn}.`);

  function ask(name: string, sn: string, fields: Record<string, string | number>, body?: unknown): Uint8Array {
    const { ip, port } = deviceOf(sn).baseInfo;
    const query = new URLSearchParams(Object.entries(fields).map(([key, value]) => [key, String(value)]));
    const reply = service.carryOut({ name, query, headers: { ip, port: String(port) }, body });
    return 'bytes' in reply ? reply.bytes : reply.code === 0 ? new Uint8Array() : raise(`${name}: ${reply.message}`);
  }

  const [switcher, sender] = [deviceOf(SWITCHERS[0] ?? ''), deviceOf(SENDER)];
  const { interfaceId = 0 } = switcher.interfaceList[0] ?? {};
  const [stream] = Object.values(service.state.devices).flatMap(({ baseInfo, interfaceList }) =>
    interfaceList.flatMap((port) => (port.streamInfo ? { sn: baseInfo.sn, interfaceId: port.interfaceId } : [])),
  );
  const cabinetId = sender.cabinetList[0]?.cabinetID ?? 0;
  const picture = switcher.pictureList[0]?.pictureId ?? 0;
  const [config] = service.state.desk.configs;

  const filePath = join(folder, 'Project.vprj');
  ask('POST vexhub/project/export', SENDER, {}, { filePath, devices: SWITCHERS.map((sn) => ({ sn })) });
  const path = join(folder, 'Correction coefficients.json');
  const idList = sender.cabinetList.map(({ cabinetID }) => cabinetID);
  ask('POST vexhub/correction/cabinet/coefficient/export', SENDER, {}, { idList, objType: 0, path });
  return {
    // The service has already written these two.
    'Project.vprj': undefined,
    'Correction coefficients.json': undefined,
    'EDID.bin': ask('GET interface/edid-file', switcher.baseInfo.sn, { interfaceId }),
    ...(stream && { 'Stream.sdp': ask('GET interface/sdp-file', stream.sn, { interfaceId: stream.interfaceId }) }),
    'Fix adjust.bin': ask('GET cabinet/correction/avgcoefficient', SENDER, { cabinetId, x: 0, y: 0, w: 64, h: 32 }),
    'Picture.bmp': ask('GET picture/export', switcher.baseInfo.sn, { pictureId: picture, pictureType: 0, type: 1 }),
    'Cameras.csv': listCameras(service.state).bytes,
    ...(config && { [nameConfigFile(config)]: writeConfigFile(config, files) }),
  };
}

function writeSimpleFiles(): Record<string, Uint8Array> {
  const [width, height] = [320, 180];
  const pixels = Uint8Array.from({ length: width * height * 4 }, (_, at) =>
    at % 4 === 3 ? 255 : Math.floor((255 * ((at >> 2) % width)) / width),
  );
  const points = [0, 1].flatMap((b) => [0, 1].flatMap((g) => [0, 1].map((r) => `${r} ${g} ${b}`)));
  return {
    'Table.cube': text(['TITLE "Unchanged"', 'LUT_3D_SIZE 2', ...points, ''].join('\n')),
    'Cabinet library.bcp': text('sample'),
    'Cabinet library.rcfgx': text('sample'),
    'Buttons.companionconfig': text({ version: 4, type: 'full', pages: {} }),
    'Picture.png': encodePng({ width, height, pixels }),
    'Picture.jpg': encodeJpeg({ width, height, data: Buffer.from(pixels) }, 90).data,
    'Running order.txt': text('Doors open at 19:00.\n'),
    'Running order.pdf': writePdf(['Doors open at 19:00.']),
  };
}

async function writePackages(): Promise<Record<string, Uint8Array>> {
  const [switcherModel, senderModel, deskModel] = [30006, 25116, 29711];
  const upgrade = writeUpgradePackage({ version: 'V9.9.9', modelId: switcherModel });

  const plugIn = text('a plug-in');
  const records = [text({ md5: md5(plugIn) }), text({ pluginType: 1 }), plugIn].flatMap((value, tag) => [
    int(tag, 2),
    int(value.length, 4),
    value,
  ]);
  const plugInPackage = Buffer.concat([text('Plugin'), ...records]);
  const hardware = await zip({ 'readme.txt': text('the hardware package') });
  const page =
    '<w:document xmlns:w="http://schemas.openxmlformats.org/wordprocessingml/2006/main"><w:body><w:p><w:r><w:t>Doors open at 19:00.</w:t></w:r></w:p></w:body></w:document>';
  const relation = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships/officeDocument';
  const packageTypes = 'http://schemas.openxmlformats.org/package/2006';
  return {
    'Firmware V9.9.9.img': upgrade,
    'Firmware V1.0.0 (older).img': writeUpgradePackage({ version: 'V1.0.0', modelId: switcherModel }),
    'Firmware V9.9.9 (sender).img': writeUpgradePackage({ version: 'V9.9.9', modelId: senderModel }),
    'Firmware V9.9.9 (small desk).img': writeUpgradePackage({ version: 'V9.9.9', modelId: deskModel }),
    'Firmware V1.0.0 (small desk, older).img': writeUpgradePackage({ version: 'V1.0.0', modelId: deskModel }),
    'Firmware V9.9.9 (damaged).img': upgrade.subarray(0, -1),
    'Plug-in.vplg': plugInPackage,
    'Plug-in (damaged).vplg': plugInPackage.subarray(0, -1),
    'Console update.zip': await zip({ 'hardware.zip': hardware, 'console.exe': text('MZ') }),
    'Running order.docx': await zip({
      '[Content_Types].xml': text(
        `<Types xmlns="${packageTypes}/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Override PartName="/word/document.xml" ContentType="application/vnd.openxmlformats-officedocument.wordprocessingml.document.main+xml"/></Types>`,
      ),
      '_rels/.rels': text(
        `<Relationships xmlns="${packageTypes}/relationships"><Relationship Id="r1" Type="${relation}" Target="word/document.xml"/></Relationships>`,
      ),
      'word/document.xml': text(page),
    }),
  };
}

function zip(files: Record<string, Buffer>): Promise<Buffer> {
  const archive = new ZipFile();
  for (const [name, bytes] of Object.entries(files)) archive.addBuffer(bytes, name, { mtime: new Date(2030, 0, 1) });
  archive.end();
  return buffer(archive.outputStream as Readable);
}

function raise(message: string): never {
  throw new Error(message);
}
