import { generateKeyPairSync, randomBytes, sign } from 'node:crypto';

const [INTEGER, BIT_STRING, OCTET_STRING, OBJECT_ID, TEXT, TIME, SEQUENCE, SET] = [2, 3, 4, 6, 12, 23, 48, 49] as const;
const [VERSION, EXTENSIONS, IP_ADDRESS] = [0xa0, 0xa3, 0x87] as const;
const DAY_MS = 86_400_000;

/**
 * A fresh key and its certificate for an address of this computer, signed by itself. A library for certificates would
 * take longer to load than all else in the simulator.
 */
export function createCertificate(host: string): { key: string; cert: string } {
  const { privateKey, publicKey } = generateKeyPairSync('ec', { namedCurve: 'prime256v1' });
  const algorithm = encode(SEQUENCE, objectId('2a8648ce3d040302')); // ECDSA with SHA-256
  const name = encode(SEQUENCE, encode(SET, encode(SEQUENCE, objectId('550403'), encode(TEXT, Buffer.from(host)))));
  const address = encode(SEQUENCE, encode(IP_ADDRESS, Buffer.from(host.split('.').map(Number))));
  const content = encode(
    SEQUENCE,
    encode(VERSION, encode(INTEGER, Buffer.from([2]))),
    // A number must neither be negative nor begin with a zero.
    encode(INTEGER, Buffer.from([1]), randomBytes(15)),
    algorithm,
    name,
    encode(SEQUENCE, time(Date.now() - DAY_MS), time(Date.now() + 365 * DAY_MS)),
    name,
    publicKey.export({ type: 'spki', format: 'der' }),
    encode(EXTENSIONS, encode(SEQUENCE, encode(SEQUENCE, objectId('551d11'), encode(OCTET_STRING, address)))),
  );
  const signature = encode(BIT_STRING, Buffer.from([0]), sign('sha256', content, privateKey));
  const lines =
    encode(SEQUENCE, content, algorithm, signature)
      .toString('base64')
      .match(/.{1,64}/g) ?? [];
  return {
    key: privateKey.export({ type: 'pkcs8', format: 'pem' }).toString(),
    cert: ['-----BEGIN CERTIFICATE-----', ...lines, '-----END CERTIFICATE-----', ''].join('\n'),
  };
}

/** One element of a certificate: its kind, its length and what is in it. */
function encode(kind: number, ...parts: Uint8Array[]): Buffer {
  const body = Buffer.concat(parts);
  const { length } = body;
  const lengthBytes = length < 0x80 ? [length] : length < 0x100 ? [0x81, length] : [0x82, length >> 8, length & 0xff];
  return Buffer.concat([Buffer.from([kind, ...lengthBytes]), body]);
}

const objectId = (hex: string) => encode(OBJECT_ID, Buffer.from(hex, 'hex'));

/** Such as "261228003500Z". */
const time = (ms: number) => encode(TIME, Buffer.from(`${new Date(ms).toISOString().replace(/^20|\D|\d{3}Z$/g, '')}Z`));
