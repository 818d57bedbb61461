import { beforeEach, describe, expect, test, vi } from 'vitest';
import {
  appendCRC16,
  buildUniformProtocolFrame,
  calculateCRC16,
  createFrameSequence,
  createParser,
  ParseError,
  parseUniformProtocol,
  quickParse,
  readDeviceReport,
  type UniformParseOptions,
  verifyAndExtractData,
} from './index';

const HEADER = { sn: 'SIM1', seq: 3 };
const BODY = [{ screenId: 1, screenGuid: 'SIM1-1', freeze: 1 }];
const KNOWN_FRAME = Buffer.from(
  '4252495800010000000000000000000060009294 70df0100000001000000000000000000 00001500'.replaceAll(' ', '') +
    '7b22736e223a2253494d31222c22736571223a337d1311070000003100' +
    '5b7b2273637265656e4964223a312c2273637265656e47756964223a2253494d312d31222c22667265657a65223a317d5d',
  'hex',
);
/** Where the second record of the known frame begins. */
const TLV2 = 61;
const UNCHECKED = { enableChecksum: false };

const build = (body: unknown, header: unknown = HEADER) =>
  buildUniformProtocolFrame(body, 0x071113, header) as Uint8Array;
const join = (...parts: ArrayLike<number>[]) => Uint8Array.from(parts.flatMap((part) => Array.from(part)));

function patched(changes: Record<number, number>, length = KNOWN_FRAME.length): Uint8Array {
  return Object.assign(Uint8Array.from(KNOWN_FRAME), changes).slice(0, length);
}

/** Gives random numbers, the same in every run. */
function createRandom(seed: number) {
  return (below: number) => {
    seed = (Math.imul(seed, 1103515245) + 12345) >>> 0;
    return Math.floor((seed / 2 ** 32) * below);
  };
}

beforeEach(() => {
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
});

test('the checksum is CRC-16/X-25', () => {
  const digits = new TextEncoder().encode('123456789');
  expect([calculateCRC16(digits), calculateCRC16(new Uint8Array())]).toEqual([0x906e, 0]);
  expect(appendCRC16(digits)).toEqual(join(digits, [0x6e, 0x90]));
  expect(
    [
      [0x6e, 0x90],
      [0x90, 0x6e],
    ].map((sum) => verifyAndExtractData(join(digits, sum))),
  ).toEqual([digits, undefined]);
});

describe('writing', () => {
  test.for([0x071113, [0x13, 0x11, 0x07, 0]])('gives the known frame byte for byte: %j', (command) => {
    expect(buildUniformProtocolFrame(BODY, command, HEADER, 1)).toEqual(Uint8Array.from(KNOWN_FRAME));
  });

  test('counts bytes, also beyond 64 KiB', () => {
    const body = '中'.repeat(30_000);
    const frame = build(body);
    expect(quickParse(frame)).toMatchObject({
      frameHead: { tunnelId: 1, frameLength: frame.length - 22 },
      tlv2: { jsonData: body },
    });
    expect(parseUniformProtocol(frame, { enableExtendedLength: false }).tlv2.actualDataLength).toBe(90_002 - 65_536);
  });

  test('gives nothing for what does not fit a frame', () => {
    expect([build({ big: 1n }), build({}, 'x'.repeat(70_000))]).toEqual([undefined, undefined]);
  });

  test('numbers frames from 2 and never sets the response bit', () => {
    const late = createFrameSequence(2 ** 31 - 3);
    expect([createFrameSequence()(), late(), late()]).toEqual([2, 2 ** 31 - 2, 1]);
  });
});

describe('reading', () => {
  test.for([
    [patched({}, 21), {}, 'INSUFFICIENT_DATA', '消息长度不足，至少需要22字节，实际21字节'],
    [patched({ 3: 0 }), {}, 'INVALID_FRAME_DELIMITER', '无效的Frame Delimiter，期望"BRIX"'],
    [patched({ 5: 7 }), { strictMode: true }, 'UNSUPPORTED_FRAME_TYPE', '不支持的Frame Type: 7'],
    [patched({ 20: 0, 21: 0 }, 30), {}, 'CHECKSUM_FAILED', 'Frame Head校验失败，期望：0，计算：57200'],
    [patched({}, 100), {}, 'INSUFFICIENT_DATA', '消息长度不足，期望118字节，实际100字节'],
    [patched({ 14: 2, 16: 16 }), UNCHECKED, 'INSUFFICIENT_DATA', '期望131110字节'],
    [patched({ 16: 0 }, 22), UNCHECKED, 'INSUFFICIENT_DATA', '至少需要32字节'],
    [patched({ 30: 3 }), { strictMode: true }, 'UNSUPPORTED_REQUEST_BODY_TYPE', '不支持的Request Body Type: 3'],
    [patched({ 38: 75 }), {}, 'INSUFFICIENT_DATA', 'TLV头部长度不足'],
    [patched({ [TLV2 + 6]: 50 }), {}, 'INSUFFICIENT_DATA', 'TLV数据长度不足，需要119字节，实际118字节'],
    [patched({ [TLV2 + 8]: 0 }), { strictMode: true }, 'JSON_PARSE_FAILED', 'JSON解析失败: '],
    [patched({ [TLV2 + 8]: 0 }), {}, 'CHECKSUM_FAILED', 'Frame Body校验失败，期望：38034'],
  ] as [Uint8Array, UniformParseOptions, string, string][])('refuses case %#', ([frame, options, type, message]) => {
    const refusal = expect.objectContaining({ name: 'ParseError', type, message: expect.stringContaining(message) });
    expect(() => parseUniformProtocol(frame, options)).toThrow(refusal);
  });

  test.for([
    [{ 4: 0x21, 5: 7, 9: 0xff }, { frameHead: { version: 1, priority: 2, frameType: 7, dst: 0xff000000 } }],
    [{ 15: 0x80 }, { frameHead: { tunnelId: 0x8000, frameLength: 96 } }],
    [
      { 25: 0x80, 26: 3, 28: 1 },
      { isMultiPacket: true, requestHead: { seqId: 1, isResponse: true, packetIndex: 1 } },
    ],
    [{ [TLV2 + 5]: 0x80 }, { tlv2: { data: new Uint8Array() } }],
  ] as const)('accepts the unusual: %j', ([changes, expected]) => {
    expect(parseUniformProtocol(patched(changes), UNCHECKED)).toMatchObject(expected);
  });

  test('the data of a frame outlives its buffer', () => {
    const buffer = patched({});
    const { tlv2 } = quickParse(buffer);
    buffer.fill(0);
    expect(new TextDecoder().decode(tlv2.data)).toBe(JSON.stringify(BODY));
  });

  test("a report keeps the reader's own fields, and its tag when the body is broken", () => {
    const report = readDeviceReport(build(BODY, { ...HEADER, frameHead: 'forged' }).buffer as ArrayBuffer);
    expect(report).toMatchObject({ tag: 0x071113, header: { ...HEADER, frameHead: { frameType: 1 } }, data: BODY });
    expect(readDeviceReport(patched({ [TLV2 + 8]: 0 }))).toMatchObject({ tag: 0x071113, data: undefined });
  });

  test('10,000 damaged or random frames give a frame or a ParseError, and no stream loses or invents a byte', () => {
    const random = createRandom(1);
    for (let round = 0; round < 10_000; round++) {
      const changes = Object.fromEntries(Array.from({ length: 1 + random(8) }, () => [random(70), random(256)]));
      // Half of the noise begins with the delimiter, or the reader would never look further.
      const noise = join(
        KNOWN_FRAME.subarray(0, 4 * random(2)),
        Array.from({ length: random(200) }, () => random(256)),
      );
      const frame = round % 4 === 0 ? noise : patched(changes, random(2) ? undefined : random(118));
      const parser = createParser({ enableChecksum: random(2) === 0, strictMode: random(2) === 0 });
      try {
        parser.parse(frame);
      } catch (error) {
        if (!(error instanceof ParseError)) throw error;
      }
      const { packets, invalidPackets, remaining = [] } = parser.extractAllCompletePackets(frame);
      expect(join(...packets, ...invalidPackets, remaining).length).toBe(frame.length);
    }
  });
});

test('a stream gives the same frames however it is cut, also after noise and a damaged length', () => {
  const frames = [build(1), build('BRIX'), build([3])];
  const [first, second, third] = frames as [Uint8Array, Uint8Array, Uint8Array];
  const stream = join(
    [66, 82, 0],
    first,
    patched({ 15: 0x7f }),
    second,
    patched({ 100: 0 }),
    third,
    first.slice(0, 30),
  );

  for (const size of [1, 2, 7, 23, 100, stream.length]) {
    const found: Uint8Array[] = [];
    let rest: ArrayLike<number> = [];
    for (let at = 0; at < stream.length; at += size) {
      const { packets, remaining = [] } = createParser().extractAllCompletePackets(
        join(rest, stream.slice(at, at + size)),
      );
      found.push(...packets);
      rest = remaining;
    }
    expect([found, rest]).toEqual([frames, first.slice(0, 30)]);
  }
});
