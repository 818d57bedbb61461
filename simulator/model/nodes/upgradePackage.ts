/*
 * Builds and reads firmware packages in one layout: the magic bytes, a length-prefixed JSON
 * description, a length-prefixed Base64 list of image sizes, then the images end to end. An image
 * repeats the pattern with the magic, a length-prefixed head that holds an MD5, and the content.
 * The writer makes a package with a single image, while the reader walks as many as the list names
 * and returns the description once they have passed.
 */
import { createHash } from 'node:crypto';
import * as v from 'valibot';
import { refuse } from '../Refusal';

// Firmware packages. All numbers in them are little-endian.

export interface PackageDescription {
  /** The model of the devices that the package is for. */
  modelId: number;
  version: string;
}

const MAGIC = Buffer.from('Brix');

const DESCRIPTION = v.pipe(v.string(), v.parseJson(), v.object({ modelId: v.number(), version: v.string() }));
/**
 * A size may come as a number or as a numeric string. Without the conversion, adding a string to
 * the running place would join text instead of summing.
 */
const IMAGE_LIST = v.pipe(
  v.string(),
  v.parseJson(),
  v.object({
    systemImages: v.array(v.object({ size: v.pipe(v.union([v.number(), v.string()]), v.transform(Number)) })),
  }),
);
const IMAGE_HEAD = v.pipe(v.string(), v.parseJson(), v.object({ md5: v.string() }));

const md5 = (bytes: Uint8Array) => createHash('md5').update(bytes).digest('hex');

/**
 * The prefix counts UTF-8 bytes, not characters, so "é" gets a length of 2.
 */
function withLength(text: string): Buffer {
  const length = Buffer.alloc(4);
  length.writeInt32LE(Buffer.byteLength(text));
  return Buffer.concat([length, Buffer.from(text)]);
}

export function writeUpgradePackage(description: PackageDescription, content = 'a system image'): Buffer {
  const head = withLength(JSON.stringify({ md5: md5(Buffer.from(content)) }));
  const image = Buffer.concat([MAGIC, head, Buffer.from(content)]);
  // The size covers the whole image with its magic and head. For the default content that is 4 + 4
  // + 42 + 14 = 64 bytes.
  const list = Buffer.from(JSON.stringify({ systemImages: [{ name: 'system', size: image.length }] }));
  return Buffer.concat([MAGIC, withLength(JSON.stringify(description)), withLength(list.toString('base64')), image]);
}

/** Reads what a package is for. Refuses one of which anything is damaged or missing. */
export function readUpgradePackage(file: Uint8Array): PackageDescription {
  const bytes = Buffer.from(file);
  try {
    const description = readSection(bytes, MAGIC.length);
    const list = readSection(bytes, description.end);
    const { systemImages } = v.parse(IMAGE_LIST, Buffer.from(list.text, 'base64').toString());
    let place = list.end;
    // The place moves on by the listed size, so images must follow one another in list order. A
    // slice past the end of the file is cut short, and the length check in isSound then fails.
    const areSound = systemImages.every(({ size }) => {
      const start = place;
      place += size;
      return isSound(bytes.subarray(start, place), size);
    });
    if (startsWithMagic(bytes) && areSound) return v.parse(DESCRIPTION, description.text);
  } catch {
    // Whatever the error says, the package is damaged.
  }
  // Both kinds of failure end here: an error thrown while parsing and a check that came out false.
  return refuse('the package is damaged');
}

const startsWithMagic = (bytes: Buffer) => bytes.subarray(0, MAGIC.length).equals(MAGIC);

function isSound(image: Buffer, size: number): boolean {
  const head = readSection(image, MAGIC.length);
  return (
    image.length === size &&
    startsWithMagic(image) &&
    v.parse(IMAGE_HEAD, head.text).md5 === md5(image.subarray(head.end))
  );
}

/**
 * Returns the text and the place just after it, where the next section begins. A length of 10 at
 * place 4 gives the bytes 8 to 17 and the end 18. A negative length makes the end smaller than the
 * start and throws.
 */
function readSection(bytes: Buffer, place: number): { text: string; end: number } {
  const start = place + 4;
  const end = start + bytes.readInt32LE(place);
  if (end < start || end > bytes.length) throw new Error('The package ends too early.');
  return { text: bytes.subarray(start, end).toString(), end };
}
