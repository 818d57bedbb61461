import { createHash } from 'node:crypto';
import * as v from 'valibot';
import { CONFIG_DAMAGED_MESSAGE, configContent } from '../../../web/veskos/api/contract/desk/keyConfigs';
import { ConsoleDeviceModel } from '../../../web/veskos/foundation/enums/deskConfig';
import type { CustomConfig } from '../../../web/veskos/foundation/types/deskConfig';
import type { Files } from '../machine';
import { packFiles, unpackFiles } from '../packFiles';
import { refuse } from '../Refusal';

// The MD5 of all that follows, the model (u16), the length of the data (u32), and the data. All are little-endian.
const MODEL_OFFSET = 16;
const LENGTH_OFFSET = 18;
const DATA_OFFSET = 22;

const EXTENSIONS: Record<ConsoleDeviceModel, string> = {
  [ConsoleDeviceModel.orlanmini]: '.Orlan Mini Profile',
  [ConsoleDeviceModel.orlan]: '.Orlan Profile',
  [ConsoleDeviceModel.orlanpro]: '.Orlan Pro Profile',
  [ConsoleDeviceModel.skelda]: '.Skelda Profile',
  [ConsoleDeviceModel.skeldapro]: '.Skelda Pro Profile',
  [ConsoleDeviceModel.pc]: '.PC',
};

/** The size of the largest file that the console imports. */
const MAX_BYTES = 1024 * 1024;

const fileContent = v.pipe(
  v.string(),
  v.parseJson(),
  v.object({ ...configContent.entries, files: v.optional(v.record(v.string(), v.string()), {}) }),
);

const digestOf = (file: Buffer) => createHash('md5').update(file.subarray(MODEL_OFFSET)).digest();

/** The file name of a configuration. Signs with a meaning in paths become numbers, so no two names share a file. */
export function nameConfigFile({ configName, deviceModel }: CustomConfig): string {
  const toNumber = (sign: string) => `%${sign.charCodeAt(0).toString(16).padStart(2, '0')}`;
  return configName.replace(/[\p{Cc}%/\\:*?"<>|]/gu, toNumber) + EXTENSIONS[deviceModel];
}

/** Writes a configuration with the pictures of its keys. */
export function writeConfigFile(config: CustomConfig, files: Files): Uint8Array {
  const content = v.parse(configContent, config);
  const data = Buffer.from(JSON.stringify({ ...content, files: packFiles(files, content) }));
  if (DATA_OFFSET + data.length > MAX_BYTES) refuse('the configuration with its pictures is too large for a file');
  const file = Buffer.concat([Buffer.alloc(DATA_OFFSET), data]);
  file.writeUInt16LE(config.deviceModel, MODEL_OFFSET);
  file.writeUInt32LE(data.length, LENGTH_OFFSET);
  digestOf(file).copy(file);
  return file;
}

export function readConfigFile(bytes: Uint8Array = new Uint8Array(), files: Files) {
  const file = Buffer.from(bytes);
  const isWhole =
    file.length >= DATA_OFFSET &&
    file.readUInt32LE(LENGTH_OFFSET) === file.length - DATA_OFFSET &&
    digestOf(file).equals(file.subarray(0, MODEL_OFFSET));
  const content = v.safeParse(fileContent, file.subarray(DATA_OFFSET).toString());
  if (!isWhole || !content.success) refuse(CONFIG_DAMAGED_MESSAGE);
  const { files: pictures, ...config } = content.output;
  unpackFiles(files, pictures);
  return { deviceModel: file.readUInt16LE(MODEL_OFFSET), ...config };
}
