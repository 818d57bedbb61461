// Reads firmware packages. All numbers in them are little-endian.
import { md5 } from 'hash-wasm';

export interface UpgradePackageInfo {
  /** The description in the package. */
  data: Record<string, unknown>;
  /** Whether every system image is intact. */
  bln: boolean;
}

export interface PackageSection {
  dataLength: number;
  /** Where the next section begins. */
  dataIndex: number;
  dataStr: string;
}

const MAGIC = 'Brix';
const LENGTH_BYTES = 4;

const toText = (bytes: Uint8Array) => new TextDecoder('utf-8', { fatal: true }).decode(bytes);
const hasMagic = (bytes: Uint8Array) => [...MAGIC].every((letter, at) => bytes[at] === letter.charCodeAt(0));

/** Reads a text, which has its length before it. Fails when the length runs past the bytes. */
export function readPackageSection(bytes: Uint8Array, offset: number): PackageSection {
  const dataLength = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength).getInt32(offset, true);
  const dataIndex = offset + LENGTH_BYTES;
  const end = dataIndex + dataLength;
  if (dataLength < 0 || end > bytes.length) throw new RangeError('The package ends too early.');
  return { dataLength, dataIndex, dataStr: toText(bytes.subarray(dataIndex, end)) };
}

/** Whether the image there is whole, and has the digest that it carries. */
export async function checkSystemImage(bytes: Uint8Array, offset: number, size: number): Promise<boolean> {
  const image = bytes.subarray(offset, offset + size);
  if (image.length !== size || !hasMagic(image)) return false;
  try {
    const { dataStr, dataIndex, dataLength } = readPackageSection(image, MAGIC.length);
    return JSON.parse(dataStr).md5 === (await md5(image.subarray(dataIndex + dataLength)));
  } catch {
    return false;
  }
}

/** Reads a whole package. Fails when its description or its list of images cannot be read. */
export async function UpgradePackageReader(bytes: Uint8Array): Promise<UpgradePackageInfo> {
  const description = readPackageSection(bytes, MAGIC.length);
  const list = readPackageSection(bytes, description.dataIndex + description.dataLength);
  const { systemImages }: { systemImages: { size: number | string }[] } = JSON.parse(
    toText(Uint8Array.from(atob(list.dataStr), (letter) => letter.charCodeAt(0))),
  );
  let offset = list.dataIndex + list.dataLength;
  const checks = systemImages.map((image) => {
    const start = offset;
    const size = Number(image.size);
    offset += size;
    return checkSystemImage(bytes, start, size);
  });
  const results = await Promise.all(checks);
  return { data: JSON.parse(description.dataStr), bln: results.every((result) => result === true) };
}
