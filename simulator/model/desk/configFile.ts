import { createHash } from 'node:crypto';
import * as v from 'valibot';
import { CONFIG_DAMAGED_MESSAGE, configContent } from '../../../web/veskos/api/contract/desk/keyConfigs';
import { ConsoleDeviceModel } from '../../../web/veskos/foundation/enums/deskConfig';
import type { CustomConfig } from '../../../web/veskos/foundation/types/deskConfig';
import { refuse } from '../Refusal';

// The MD5 of all that follows, the model (u16), the length of the data (u32), and the data. Numbers are little-endian.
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

const fileContent = v.pipe(v.string(), v.parseJson(), configContent);

const digestOf = (file: Buffer) => createHash('md5').update(file.subarray(MODEL_OFFSET)).digest();

/** Signs that mean something in a path are written as numbers, so two names never become one file. */
export function nameConfigFile({ configName, deviceModel }: CustomConfig): string {
  const toNumber = (sign: string) => `%${sign.charCodeAt(0).toString(16).padStart(2, '0')}`;
  return configName.replace(/[\p{Cc}%/\\:*?"<>|]/gu, toNumber) + EXTENSIONS[deviceModel];
}

export function writeConfigFile(config: CustomConfig): Uint8Array {
  const data = Buffer.from(JSON.stringify(v.parse(configContent, config)));
  const file = Buffer.concat([Buffer.alloc(DATA_OFFSET), data]);
  file.writeUInt16LE(config.deviceModel, MODEL_OFFSET);
  file.writeUInt32LE(data.length, LENGTH_OFFSET);
  digestOf(file).copy(file);
  return file;
}

export function readConfigFile(bytes: Uint8Array = new Uint8Array()) {
  const file = Buffer.from(bytes);
  const isWhole =
    file.length >= DATA_OFFSET &&
    file.readUInt32LE(LENGTH_OFFSET) === file.length - DATA_OFFSET &&
    digestOf(file).equals(file.subarray(0, MODEL_OFFSET));
  const content = v.safeParse(fileContent, file.subarray(DATA_OFFSET).toString());
  if (!isWhole || !content.success) refuse(CONFIG_DAMAGED_MESSAGE);
  return { deviceModel: file.readUInt16LE(MODEL_OFFSET), ...content.output };
}
