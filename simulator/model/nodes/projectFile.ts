import { createHash } from 'node:crypto';
import { gunzipSync, gzipSync } from 'node:zlib';
import * as v from 'valibot';
import { isRecord } from '../../../web/common/isRecord';
import { ProjectFileRefusal } from '../../../web/veskos/foundation/enums/projectFiles';
import type { ProjectFileInfo } from '../../../web/veskos/foundation/types/projectFile';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';

// The file holds the magic, two bytes, the header with its length, two bytes, the description with its length, and the
// devices. Texts are JSON, lengths are signed numbers of two bytes, little-endian, and the MD5 covers all that follows
// the header.
const MAGIC = Buffer.from('BrixProject');
const MOST_TEXT_BYTES = 0x7fff;
const FORMAT = 1;
/** A small file can unpack to more than the memory holds. */
const MOST_CONTENT_BYTES = 512 * 1024 * 1024;

export interface ProjectContent {
  devices: Record<string, Partial<DeviceState>>;
  /** Pictures, fonts and uploaded files in Base64, by the path that the devices name. */
  files: Record<string, string>;
}

export interface ProjectFile {
  info: ProjectFileInfo;
  content: ProjectContent;
}

const headerOf = v.object({ MD5: v.string() });
const contentOf = v.object({
  devices: v.record(v.string(), v.custom<Partial<DeviceState>>(isRecord)),
  files: v.record(v.string(), v.string()),
});

const md5Of = (bytes: Uint8Array) => createHash('md5').update(bytes).digest('hex');

/** Writes a project file. Refuses a description that is too long for its two bytes of length. */
export function writeProjectFile(info: ProjectFileInfo, collectContent: () => ProjectContent): Buffer {
  const description = withLength(info);
  const body = Buffer.concat([description, gzipSync(JSON.stringify(collectContent()))]);
  return Buffer.concat([MAGIC, withLength({ MD5: md5Of(body), version: FORMAT }), body]);
}

export function readProjectFile(bytes: Uint8Array): ProjectFile {
  try {
    const file = Buffer.from(bytes);
    const [header, afterHeader] = readText(file, MAGIC.length);
    const { MD5 } = v.parse(headerOf, header);
    if (!file.subarray(0, MAGIC.length).equals(MAGIC) || MD5 !== md5Of(file.subarray(afterHeader))) throw new Error();
    const [info, afterInfo] = readText(file, afterHeader);
    const text = gunzipSync(file.subarray(afterInfo), { maxOutputLength: MOST_CONTENT_BYTES }).toString();
    const content = v.parse(contentOf, JSON.parse(text));
    return { info: info as ProjectFileInfo, content };
  } catch {
    return refuse('the project file cannot be read', ProjectFileRefusal.unreadable);
  }
}

function withLength(value: object): Buffer {
  const text = Buffer.from(JSON.stringify(value));
  if (text.length > MOST_TEXT_BYTES) {
    refuse('the project has too many devices and screens for one file', ProjectFileRefusal.tooManyDevices);
  }
  const head = Buffer.alloc(4);
  head.writeUInt16LE(FORMAT);
  head.writeInt16LE(text.length, 2);
  return Buffer.concat([head, text]);
}

function readText(file: Buffer, at: number): [value: unknown, end: number] {
  const start = at + 4;
  const end = start + file.readInt16LE(at + 2);
  return [JSON.parse(file.subarray(start, end).toString()), end];
}
