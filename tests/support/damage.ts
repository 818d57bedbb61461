import { createHash } from 'node:crypto';
import { Dice } from '../soak/Dice';

/** Texts with a special meaning to some format or to a file system. */
const NASTY = ['../../', '..\\..\\', '/', '\0', '"', '{}', ']', '<', '&#x0;', 'null', '-1', '1e999', '0', '__proto__'];
const EXTREMES = [0, 1, -1, 0x7fff, 0xffff, 0x7fffffff, -0x80000000];
const md5 = (bytes: Uint8Array) => createHash('md5').update(bytes).digest();

/** Put the digest of a damaged file right, by its extension. Otherwise the digest would give all damage away. */
const SEALS: Record<string, (bytes: Buffer) => void> = {
  '.vprj'(bytes) {
    const headerEnd = 15 + bytes.readInt16LE(13);
    const digestAt = bytes.indexOf('"MD5":"') + 7;
    if (digestAt > 7 && digestAt < headerEnd) {
      bytes.write(md5(bytes.subarray(headerEnd)).toString('hex'), digestAt);
    }
  },
  ' Profile'(bytes) {
    bytes.writeUInt32LE(bytes.length - 22, 18);
    md5(bytes.subarray(16)).copy(bytes);
  },
  'EDID.bin'(bytes) {
    for (let end = 128; end <= bytes.length; end += 128) {
      const sum = bytes.subarray(end - 128, end - 1).reduce((total, byte) => total + byte, 0);
      bytes.writeUInt8((256 - (sum % 256)) % 256, end - 1);
    }
  },
};

/** Makes copies of a valid file that are cut short or changed in places. The same seed gives the same copies. */
export function* damageFile(name: string, whole: Buffer, count: number, seed: string): Generator<Buffer> {
  const dice = new Dice(`${seed} ${name}`);
  const seal = Object.entries(SEALS).find(([ending]) => name.endsWith(ending))?.[1];
  for (let made = 0; made < count; made++) {
    let bytes: Buffer = Buffer.from(whole);
    do bytes = damage(bytes, dice);
    while (bytes.length > 0 && dice.chance(0.3));
    if (seal && dice.chance(0.6)) {
      try {
        seal(bytes);
      } catch {
        // Too little is left of the file to hold a digest.
      }
    }
    yield bytes;
  }
}

/** Chooses a place, mostly near the beginning or the end, where lengths and names stand. */
function choosePlace(count: number, dice: Dice): number {
  const distance = Math.floor(count ** dice.between(0, 1)) - 1;
  return dice.chance(0.6) ? distance : count - 1 - distance;
}

function damage(bytes: Buffer, dice: Dice): Buffer {
  const at = choosePlace(bytes.length, dice);
  const [before, after] = [bytes.subarray(0, at), bytes.subarray(at)];
  const ways: (() => Buffer)[] = [
    () => before,
    () => Buffer.concat([before, after.subarray(dice.whole(0, after.length))]),
    () => Buffer.concat([before, after.subarray(0, dice.whole(1, 64)), after]),
    () => Buffer.concat([before, Buffer.from(dice.pick(NASTY)), after]),
    () => overwrite(bytes, at, Buffer.from(dice.pick(NASTY))),
    () => overwrite(bytes, at, Buffer.of(dice.whole(0, 255))),
    () => overwrite(bytes, at, Buffer.from(Int32Array.of(dice.pick(EXTREMES)).buffer)),
    () => changeValues(bytes, dice),
  ];
  return dice.pick(ways)();
}

function overwrite(bytes: Buffer, at: number, part: Buffer): Buffer {
  part.copy(bytes, at);
  return bytes;
}

/** Changes only the values in a text such as JSON, so that it can still be read. */
function changeValues(bytes: Buffer, dice: Dice): Buffer {
  const values = [...bytes.toString('latin1').matchAll(/"[^"]{0,40}"|\d+/g)];
  const chosen = values[choosePlace(values.length, dice)];
  if (!chosen) return bytes;
  const { index, 0: value } = chosen;
  const changed = Buffer.from(dice.pick(['null', '{}', '[]', '""', '-1', '0', '1e999', '99999999']));
  return Buffer.concat([bytes.subarray(0, index), changed, bytes.subarray(index + value.length)]);
}
