/*
 * Sends requests to a simulated model and checks the replies, the reports and the records that
 * result. Each test that needs a model starts its own, so none depends on the changes of another.
 * Records are mostly read back through the same list request that a client would use. Two tables
 * hold the plain cases, one for settings that are taken and one for requests that are refused; the
 * tests after them follow effects that reach other interfaces, files or devices. A stream pull
 * stays pending until advance moves the model's clock.
 */
import { type MediaDescription, write } from 'sdp-transform';
import { expect, test } from 'vitest';
import { startModel } from '../../../tests/support/modelBench';
import { AudioChannelType } from '../../../web/veskos/foundation/enums/audio';
import { ColorGamut, ColorSpace, DynamicRangeMode } from '../../../web/veskos/foundation/enums/colour';
import { PullStreamState, SignalState } from '../../../web/veskos/foundation/enums/interface';
import { CutoutType } from '../../../web/veskos/foundation/enums/layer';
import { ReplyCode } from '../../../web/veskos/foundation/enums/replyCodes';
import { DeviceReportTag as Tag } from '../../../web/veskos/foundation/enums/reportTags';
import { TimingCheckState, TimingField, TimingSelect } from '../../../web/veskos/foundation/enums/timing';
import { listChannelHeaders } from './audioMatrix';
import { readEdid, writeEdid } from './edid';
import { PULL_TIME_MS } from './ipPorts';
import { getInterface, isInput } from './lookups';
import { toTiming } from './timings';

const A = 'SIM30006A';
/**
 * Read alongside the first device, to show that a change stays on the device it was sent to.
 */
const B = 'SIM30006B';
/**
 * The stream tests use interfaces 5 and 6 of this device, which take up a stream as a pair.
 */
const BOX = 'SIM25116A';
/**
 * Has output 161, which a screen uses, and inputs 53 and 54, which share their bandwidth.
 */
const ROOM = 'SIM30006M';

const FULL_HD = { width: 1920, height: 1080, frame: 60 };
const ULTRA_HD = { width: 3840, height: 2160, frame: 60 };
/**
 * Each input that joins sends this same index and position, which is enough here because the limit
 * counts the members of group 3 and not their places.
 */
const HALF = {
  row: 1,
  column: 2,
  index: 0,
  enable: 1,
  position: { x: 0, y: 0, width: 1920, height: 1080 },
  mosaicGroup: 3,
} as const;

/**
 * Adds read to a fresh model. Asking for one id gives a list of one record, so read takes the
 * first entry, from the first device unless another is named.
 */
function start() {
  const model = startModel();
  const read = (interfaceId: number, sn = A) =>
    model.send('GET interface/list-detail', { sn, query: { online: 1, interfaceId } }).data[0];
  return { ...model, read };
}

/**
 * Builds the form of a file upload: the target interfaces travel as JSON text in a field, and the
 * bytes as a file beside it.
 */
const upload = (interfaceId: number, bytes: Uint8Array, name = 'file.bin') => ({
  fields: { interfaceIds: JSON.stringify([{ interfaceId }]) },
  files: [{ field: 'file', name, size: bytes.length, md5: '', bytes }],
});

test('a large processor starts with the inputs of a show, and every id names one thing', () => {
  const { data } = start().send('GET interface/list-detail', { sn: A });
  const inputs = data.filter(isInput);
  expect(inputs.map(({ state }) => state)).toEqual([1, 1, 1, 1, 1, 1, 1, 9, 5, 1, 0, 0]);
  // The fifth input has state 1 and a full timing; the eleventh has state 0, and its actual width
  // is 0.
  expect([inputs[4], inputs[10]]).toMatchObject([{ actualThumbTiming: ULTRA_HD }, { actualThumbTiming: { width: 0 } }]);
  const ids = data.flatMap(({ interfaceId, crops }) => [interfaceId, ...crops.map(({ cropId }) => cropId)]);
  // Crops and interfaces draw on the same ids. The set must hold one id for each interface and
  // three more for the crops; a crop that took the id of an interface would make it smaller.
  expect(new Set(ids).size).toBe(data.length + 3);
});

const WHOLE = Tag.interfaceTag;

// Each row holds the request, the interface, the fields to send, the tags of the reports in order
// and, if the record should differ from what was sent, the fields to expect. The last column shows
// derived values: gamut preset 255 gives actual 0, and dynamic range preset 1 brings the actual
// depth to 10. Input 3 takes a new timing at once, while input 11 stores the preset but keeps an
// actual width of 0.
test.for([
  ['PUT interface/color-space', 1, { colorSpace: { preset: 2 } }, [WHOLE], { colorSpace: { preset: 2, actual: 2 } }],
  ['PUT interface/color-depth', 1, { colorDepth: { preset: 12 } }, [WHOLE]],
  [
    'PUT interface/color-gamut',
    1,
    { colorGamut: { preset: 255 } },
    [WHOLE],
    { colorGamut: { preset: 255, actual: 0 } },
  ],
  ['PUT interface/color-range', 1, { colorRange: { preset: 0 } }, [WHOLE]],
  [
    'PUT interface/color-dynamic-range',
    1,
    { colorDynamicRange: { preset: 1 } },
    [WHOLE],
    { colorDynamicRange: { actual: 1 }, colorDepth: { actual: 10 } },
  ],
  ['PUT interface/preset-thumb-timing', 3, { presetThumbTiming: ULTRA_HD }, [WHOLE], { actualThumbTiming: ULTRA_HD }],
  [
    'PUT interface/preset-thumb-timing',
    11,
    { presetThumbTiming: ULTRA_HD },
    [WHOLE],
    { presetThumbTiming: ULTRA_HD, actualThumbTiming: { width: 0 } },
  ],
  [
    'PUT interface/preset-timing',
    103,
    { presetTiming: toTiming(ULTRA_HD) },
    [WHOLE],
    { actualThumbTiming: ULTRA_HD, timingSelect: { select: TimingSelect.presetTiming } },
  ],
  [
    'PUT interface/hdr',
    1,
    { hdr: { sdr: { gamma: 2.4 } } },
    [Tag.interfaceHdrTag, Tag.interfaceHdrConfigTag],
    { hdr: { sdr: { gamma: 2.4 }, hlg: { peakLuminance: 1000 } } },
  ],
  ['PUT interface/ledhdr', 101, { hdr: { hlg: { peakLuminance: 600 } } }, [Tag.interfaceHdrTag]],
  ['PUT interface/hdcp', 101, { hdcp: { enable: 1, preset: 3 } }, [WHOLE], { hdcp: { actual: 3 } }],
  ['PUT interface/image-quality', 1, { imageQuality: { hue: -20, shadow: { R: 7 } } }, [Tag.interfaceColorAdjustTag]],
  ['PUT interface/cutout', 1, { cutout: { enable: 1, hue: { spill: 9 } } }, [Tag.interfaceCutoutTag]],
  ['PUT interface/remove-interlace', 4, { removeInterlace: { enable: 1 } }, [WHOLE]],
  ['PUT interface/compatibility-mode', 3, { compatibilityMode: 1 }, [Tag.interfaceCompatibilityModeTag, WHOLE]],
  ['PUT interface/reverseControl', 3, { reverseControl: { ip: '10.0.0.5', port: 5900, enable: 1 } }, [WHOLE]],
  [
    'PUT interface/three-d',
    3,
    { threeD: { sourceFormat: 1 } },
    [Tag.interfaceThreeDTag],
    { threeD: { presetSource: { sourceFormat: 1 } } },
  ],
  ['PUT interface/input/driver', 1, { EQLevel: 3 }, [], { inputDriver: { EQLevel: 3 } }],
  ['PUT interface/test-pattern', 101, { testPattern: { enable: 1, type: 8 } }, [WHOLE]],
  ['PUT interace/mvr/aspect-ratio-lock', 201, { locked: 0 }, [], { aspectRatioLocked: 0 }],
] as const)(
  '%s changes interface %i of that device only, and reports it',
  ([name, interfaceId, fields, tags, expected]) => {
    const { send, read } = start();
    const before = read(interfaceId, B);
    const { code, reports } = send(name, { sn: A, seq: 7, body: [{ interfaceId, ...fields }] as never });
    // The lists must be equally long, so a report too many fails as well as a missing one. The
    // sequence number 7 has to come back in the header of each report.
    expect([code, reports]).toMatchObject([0, tags.map((tag) => ({ tag, header: { sn: A, seq: 7 } }))]);
    // Rows without a fifth column expect to find the very fields that were sent.
    expect(read(interfaceId)).toMatchObject(expected ?? fields);
    expect(read(interfaceId, B)).toEqual(before);
  },
);

// In the first row the entry for interface 3 is valid and the one for interface 1 is not, which
// shows that one bad entry makes the whole request fail, with the good one dropped too.
test.for([
  [
    'PUT interface/general',
    [
      { interfaceId: 3, general: { name: 'New' } },
      { interfaceId: 1, general: { name: 'Camera 2' } },
    ],
    'name Camera 2 already exist',
  ],
  ['PUT interface/general', [{ interfaceId: 99, general: { name: 'New' } }], 'no interface 99'],
  ['PUT interface/cutout', [{ interfaceId: 101, cutout: { enable: 1 } }], 'has no cutout'],
  ['PUT interface/color-depth', [{ interfaceId: 5, colorDepth: { preset: 10 } }], 'is exceeded'],
  ['PUT interface/color-depth', [{ interfaceId: 2, colorDepth: { preset: 12 } }], 'does not take this depth'],
  ['PUT interface/preset-thumb-timing', [{ interfaceId: 101, presetThumbTiming: ULTRA_HD }], 'in use by screen Main'],
  [
    'PUT interface/preset-thumb-timing',
    [{ interfaceId: 2, presetThumbTiming: { ...FULL_HD, width: 1000 } }],
    'does not support',
  ],
  ['PUT interface/cutout/color', { type: 1, interfaceId: 11, cursor: { enable: 1 } }, 'has no signal'],
  ['POST audio/matrix-mapping', [{ columnHeader: '1', rowHeader: '2', mappingEnable: 1 }], 'no such crosspoint'],
] as const)('%s is refused and changes nothing (%#)', ([name, body, message]) => {
  const { send, service } = start();
  const before = service.state;
  expect(send(name, { sn: A, body: body as never })).toMatchObject({
    code: ReplyCode.badParameter,
    message: expect.stringContaining(message),
    reports: [],
  });
  // Compares the object itself and not its contents, so even an equal copy of the state would
  // fail. Handlers may therefore write to a record before they refuse, as long as the state they
  // were given is dropped.
  expect(service.state).toBe(before);
});

test('a gamut that does not go with the sampling has a code of its own', () => {
  const { send } = start();
  // The sampling has to be set first, since it is what makes the gamut in the next request
  // unacceptable.
  send('PUT interface/color-space', { sn: A, body: [{ interfaceId: 1, colorSpace: { preset: ColorSpace.YCbCr422 } }] });
  const body = [{ interfaceId: 1, colorGamut: { preset: ColorGamut.DCIP3 } }];
  expect(send('PUT interface/color-gamut', { sn: A, body }).code).toBe(ReplyCode.COLOR_SPACE_SETTING);
});

test('a new name shows in the layers and screens that use the interface', () => {
  const { send, device } = start();
  // An input and an output get the same name in one request, which is allowed because names need
  // to be unique only within a category.
  const body = [1, 101].map((interfaceId) => ({ interfaceId, general: { name: 'Keynote' } }));
  const { reports } = send('PUT interface/general', { sn: A, body });
  // Both renames share one report, and the layer sources follow in a second one, after the names
  // are stored.
  expect(reports).toMatchObject([{ tag: Tag.renameInputSourceTag, body }, { tag: Tag.layerSourceTag }]);
  expect(device(A).layerList.map(({ source }) => source.general.sourceName)).toContain('Keynote');
  expect(device(A).screenList[0]?.mosaic.outputs[0]?.name).toBe('Keynote');
});

test("the HDR panel's own form of the request is stored, and a reset takes all back", () => {
  const { send, read } = start();
  const before = read(2);
  // This form wraps the entries in a list and puts the light level fields beside hdr, where the
  // table above sends a bare array with hdr alone.
  const list = [{ interfaceId: 2, maxCll: 4000, maxCllOverWrite: 1 as const, hdr: { sdr: { gamma: 2.6 } } }];
  // The second report is the one with the HDR configuration; the first has the tag for HDR itself.
  expect(send('PUT interface/hdr', { sn: A, body: { list } }).reports[1]?.body).toMatchObject(list);
  send('PUT interface/reset/hdr', { sn: A, body: [{ interfaceId: 2 }] });
  // The whole record is compared, so a field that the reset forgets, such as maxCll, would show
  // here.
  expect(read(2)).toEqual(before);
});

test('the drivers of an output are read back with its record', () => {
  const { send, read } = start();
  const levels = { mode: 1, deEmphasisLevel: 1, swingLevel: 3, resistanceLevel: 2 };
  // The mode goes in before the levels, to prove that the driver request merges into the same
  // settings and does not wipe outputMode.
  send('PUT interface/hdmi/output/mode', { sn: A, body: { interfaceId: 101, mode: 4 } });
  send('PUT interface/hdmi/output/driver', { sn: A, body: { interfaceId: 101, ...levels } });
  expect(read(101)?.hdmiOutputDriver).toEqual({ outputMode: 4, ...levels });

  const body = { interfaceId: 213, mode: 1, preEmphasisLevel: 3 } as const;
  expect(send('PUT interface/dp/output/driver', { sn: A, body }).reports).toMatchObject([
    { tag: Tag.interfaceDpDriverTag, body },
  ]);
  // The record holds the level as the text '3', although the request and the report carry the
  // number 3.
  expect(read(213)?.dpOutputDriver).toEqual({ mode: 1, preEmphasisLevel: '3' });
});

test('a check answers per device, with limits that the setter agrees with', () => {
  const { send } = start();
  const entry = (sn: string, interfaceId: number, width: number) => ({
    sn,
    interfaceId,
    tagName: 'width',
    thumbTiming: { ...ULTRA_HD, width },
  });
  // The entries for the first device stand on both sides of the one for the second. The answer has
  // to gather them by device: two results for the first, in the order asked, and one for the
  // second.
  const { data } = send('POST vexhub/interface/thumbtiming-check', {
    body: [entry(A, 103, 3840), entry(B, 103, 5000), entry(A, 105, 3000)],
  });
  // A width of 3840 at 60 frames needs 594 of the 600 available and is a standard timing, while
  // 3000 is not. Frame rates come multiplied by the scale, so 5000 means 50; at a width of 5000
  // the rate of 60 is no longer on offer.
  expect(data).toMatchObject([
    {
      sn: A,
      estimateThumbTimingResponse: [
        { state: TimingCheckState.standard, currentBandwidth: 594, maxBandwidth: 600 },
        { state: TimingCheckState.nonstandard },
      ],
    },
    { sn: B, estimateThumbTimingResponse: [{ frame: { scale: 100, value: [2400, 2500, 3000, 5000] } }] },
  ]);

  // The limit that the check gave for the second device is fed to the setter, which must take
  // exactly that width and refuse one 2 pixels wider. This fails if the two ever calculate their
  // limits differently.
  const widest = data[1]?.estimateThumbTimingResponse[0]?.tagValueMax ?? 0;
  const set = (width: number) =>
    send('PUT interface/preset-thumb-timing', {
      sn: B,
      body: [{ interfaceId: 103, presetThumbTiming: { ...ULTRA_HD, width } }],
    }).code;
  expect([set(widest), set(widest + 2)]).toEqual([0, ReplyCode.badParameter]);
});

test('HDR needs more than 8 bits', () => {
  const body = [{ interfaceId: 1, tagName: TimingField.dynamicRange, value: DynamicRangeMode.HLG }];
  // The list must match in full, so a depth of 8 among the answers would fail.
  expect(start().send('POST interface/depth-rectify', { sn: A, body }).data).toMatchObject([
    { tagValueEnum: [10, 12] },
  ]);
});

test('a pick tells the colour under the cursor and leaves the key as it is', () => {
  const { send, read } = start();
  // Kept from before the pick, because the colour found belongs in the reply only and must not
  // become the key.
  const key = read(1)?.cutout?.hue;
  const body = { type: CutoutType.color, interfaceId: 1, cursor: { pos: { x: 1300, y: 10 } } };
  expect(send('PUT interface/cutout/color', { sn: A, body }).data.cursor.color).toEqual({ R: 46, G: 175, B: 85 });
  expect(read(1)?.cutout?.hue).toEqual(key);
});

test('a mosaic takes two inputs', () => {
  const { send } = start();
  const join = (interfaceId: number) => send('POST interface/mosaic', { sn: A, body: { interfaceId, ...HALF } });
  expect(join(1).reports).toMatchObject([{ tag: Tag.interfaceMosaicTag, body: { interfaceId: 1, ...HALF } }]);
  // Input 1 is already in the group. Input 3 makes two and may join again without being counted
  // twice; input 7 would be the third.
  expect([3, 3, 7].map((id) => join(id).code)).toEqual([0, 0, ReplyCode.badParameter]);
});

test('an EDID holds the timing as the standard lays it out', () => {
  // The name has 22 characters, more than the 13 that an EDID text descriptor holds, and must not
  // make the block longer. The timing starts at byte 54 with the pixel clock, low byte first in
  // steps of 10 kHz: 148.5 MHz is 14850, or 0x3a02, and is written 02 3a.
  const bytes = writeEdid(toTiming(FULL_HD), 'A very long input name');
  // The bytes say 148.5 MHz, 1920 + 280 pixels, 1080 + 45 lines, and porches and pulses of 88, 44, 4 and 5.
  expect(Buffer.from(bytes.subarray(54, 66)).toString('hex')).toBe('023a801871382d40582c4500');
  // An EDID block is 128 bytes long, and its last byte is chosen so that the sum of them all is a
  // multiple of 256.
  expect([bytes.length, bytes.reduce((sum, byte) => sum + byte, 0) % 256]).toEqual([128, 0]);

  // An interlaced timing has to survive being written and read. Only standardType is expected to
  // be 0 afterwards, whatever the timing had.
  const interlaced = toTiming({ ...FULL_HD, frame: 50, interlaced: 1 });
  expect(readEdid(writeEdid(interlaced, ''))).toEqual({ ...interlaced, standardType: 0 });
});

test("one input's EDID gives another its timing, and comes back as it went in; a damaged one is refused", () => {
  const { send, read } = start();
  const download = (interfaceId: number) =>
    send('GET interface/edid-file', { sn: A, query: { interfaceId } }).data.bytes;
  const bytes = download(5);
  // One more in a single byte shifts the sum by 1 modulo 256, so the checksum no longer fits; the
  // second file is cut from 128 bytes to 100.
  for (const damaged of [bytes.map((byte, at) => (at === 60 ? byte + 1 : byte)), bytes.subarray(0, 100)]) {
    expect(send('PUT interface/edid-file', { sn: A, form: upload(3, damaged) }).code).toBe(ReplyCode.badParameter);
  }
  send('PUT interface/edid-file', { sn: A, form: upload(3, bytes) });
  expect(read(3)).toMatchObject({ actualThumbTiming: ULTRA_HD, timingSelect: { select: TimingSelect.edidFile } });
  // The upload is kept byte for byte, not written anew from the timing that was read out of it.
  expect(download(3)).toEqual(bytes);

  // A timing set by hand takes over from the file, so the next download describes 1920 pixels and
  // not the uploaded 3840.
  send('PUT interface/preset-thumb-timing', { sn: A, body: [{ interfaceId: 3, presetThumbTiming: FULL_HD }] });
  expect(readEdid(download(3)).horizontal.addTime).toBe(1920);
});

test('an IP input pulls its stream, and its SDP file tunes in another', () => {
  const { send, read, advance } = start();
  const pullState = (interfaceId: number) =>
    send('GET interface/stream', { sn: BOX, query: { interfaceId } }).data.state;
  // Both ports are set in one request but end differently: the pull on 5 succeeds and the one on 6
  // fails, so each needs a state of its own.
  const streamInfo = [
    { interfaceId: 5, destIp: '239.1.2.3', port: 6000, srcIp: '10.0.0.7', role: 0 },
    { interfaceId: 6, destIp: '10.9.9.9', port: 6000, srcIp: '0.0.0.0', role: 1 },
  ];
  // The fractional rate and the interlacing are there to be carried through the SDP file further
  // down.
  const thumbTiming = { ...FULL_HD, frame: 59.94, interlaced: 1 };
  send('PUT interface/stream', { sn: BOX, body: { streamInfo, thumbTiming, colorSpace: 2, colorDepth: 10 } });
  // The request only begins the pull. Its outcome can be read once PULL_TIME_MS has gone by.
  expect(pullState(5)).toBe(PullStreamState.pulling);
  advance(PULL_TIME_MS);
  expect([5, 6].map(pullState)).toEqual([PullStreamState.success, PullStreamState.fail]);

  const { bytes } = send('GET interface/sdp-file', { sn: BOX, query: { interfaceId: 5 } }).data;
  // The first 30 bytes of a good file are not enough to be parsed, and the refusal says so.
  expect(send('PUT interface/sdp-file', { sn: BOX, form: upload(6, bytes.subarray(0, 30)) }).message).toContain(
    'parsed',
  );
  send('PUT interface/sdp-file', { sn: BOX, form: upload(6, bytes, 'feed.sdp') });
  // A stream from a file has to be pulled like one set by hand, so the clock must move on again
  // before there is a signal.
  advance(PULL_TIME_MS);
  expect(read(6, BOX)).toMatchObject({
    state: SignalState.haveSignal,
    actualThumbTiming: thumbTiming,
    streamInfo: read(5, BOX)?.streamInfo,
    fileInfo: { fileName: 'feed.sdp' },
  });
  expect(send('DELETE interface/sdp-file', { sn: BOX, body: [{ interfaceId: 6 }] }).reports).toMatchObject([
    { tag: Tag.interfaceSdpFileTag, body: { interfaceId: 6, sdpFileName: '' } },
  ]);
});

test('an output of a screen sends its stream elsewhere, but never with another timing than its screen', () => {
  const { send, read } = start();
  // Only the interlacing varies between the calls, so it alone decides whether the timing still
  // fits that of the screen.
  const sendStream = (interlaced: number) => {
    const streamInfo = [{ interfaceId: 161, destIp: '239.1.2.3', port: 6000, srcIp: '0.0.0.0', role: 0 }];
    const thumbTiming = { ...FULL_HD, interlaced };
    return send('PUT interface/stream', { sn: ROOM, body: { streamInfo, thumbTiming, colorSpace: 2, colorDepth: 10 } });
  };
  // The refused request comes first, and the same destination is then accepted with the timing
  // that the screen has.
  expect(sendStream(1).message).toContain('in use by screen Stream');
  expect(sendStream(0).code).toBe(0);
  expect(read(161, ROOM)?.streamInfo?.destIp).toBe('239.1.2.3');
});

test('a file with a section for each port tunes in both, and one without video changes nothing', () => {
  const { send, read, advance } = start();
  const readStreams = () => [5, 6].map((id) => read(id, BOX)?.streamInfo);
  // The form names interface 5 alone, yet a file with two sections is expected to set 6 as well.
  const uploadText = (text: string) => send('PUT interface/sdp-file', { sn: BOX, form: upload(5, Buffer.from(text)) });
  // Writes a session around the given sections. The DUP group marks the sections named primary and
  // secondary as two copies of one stream.
  const describe = (media: MediaDescription[]) =>
    write({
      version: 0,
      origin: { username: '-', sessionId: 1, sessionVersion: 1, netType: 'IN', ipVer: 4, address: '10.0.1.5' },
      name: 'Camera',
      timing: { start: 0, stop: 0 },
      groups: [{ type: 'DUP', mids: 'primary secondary' }],
      media,
    });
  const before = readStreams();
  const audio = describe([{ type: 'audio', port: 5004, protocol: 'RTP/AVP', payloads: '97', rtp: [], fmtp: [] }]);
  // An empty file, control characters and a well-formed description with audio only are refused
  // alike, and both ports are compared after each.
  for (const useless of ['', '\0\x01\x02', audio]) {
    expect(uploadText(useless).code).toBe(ReplyCode.badParameter);
    expect(readStreams()).toEqual(before);
  }

  // The rate of 30000/1001 counts frames, and interlaced video has two fields in each, so 29.97
  // turns into the 59.94 that is expected at the end. The /64 after the address is a time to live
  // and must not end up in destIp.
  const toSection = (destIp: string, srcIp: string, mid: string): MediaDescription => ({
    type: 'video',
    port: 5010,
    protocol: 'RTP/AVP',
    payloads: '100',
    mid,
    connection: { version: 4, ip: `${destIp}/64` },
    rtp: [{ payload: 100, codec: 'raw', rate: 90_000 }],
    fmtp: [
      {
        payload: 100,
        config: 'sampling=YCbCr-4:2:2; width=1920; height=1080; exactframerate=30000/1001; depth=10; interlace',
      },
    ],
    sourceFilter: { filterMode: 'incl', netType: 'IN', addressTypes: 'IP4', destAddress: destIp, srcList: srcIp },
  });
  const sections = [toSection('239.7.0.1', '10.0.1.5', 'primary'), toSection('239.7.0.2', '10.0.2.5', 'secondary')];
  uploadText(describe(sections));
  advance(PULL_TIME_MS);
  // Payload type 100 comes back as packetType, and the 4:2:2 sampling as colorSpace 2.
  const common = { port: 5010, packetType: 100, colorSpace: 2, colorDepth: 10 };
  expect(readStreams()).toMatchObject([
    { destIp: '239.7.0.1', srcIp: '10.0.1.5', ...common },
    { destIp: '239.7.0.2', srcIp: '10.0.2.5', ...common },
  ]);
  expect(read(6, BOX)?.actualThumbTiming).toMatchObject({ width: 1920, frame: 59.94, interlaced: 1 });
});

test("a port keeps its own address, and cannot take that of another device's port", () => {
  const { send, read } = start();
  const take = (ip = '') =>
    send('PUT interface/ip', { sn: A, body: { interfaceId: 301, dhcp: 0, ip, netmask: '255.255.0.0', gateway: '' } });
  // The port's own address does not count as occupied, so a request that repeats it goes through.
  expect(take(read(301)?.netInfo?.ip).code).toBe(0);
  // Addresses are compared across devices, not just within the one that gets the request.
  expect(take(read(301, B)?.netInfo?.ip).message).toBe('manage param invalid: Network ip has been occupied');
});

test('a column of the audio matrix is fed by one row at most', () => {
  const { send, device } = start();
  const [columnHeader = ''] = listChannelHeaders([getInterface(device(A), 101)], AudioChannelType.TX);
  const [left = '', right = ''] = listChannelHeaders(device(A).interfaceList, AudioChannelType.RX);
  // Switches one crosspoint, then reads the whole matrix and returns the headers of the rows that
  // feed the column.
  function map(rowHeader: string, mappingEnable: 0 | 1) {
    send('POST audio/matrix-mapping', { sn: A, body: [{ columnHeader, rowHeader, mappingEnable }] });
    const { data } = send('GET audio/matrix-detail', { sn: A });
    return data.rowHeader.filter((_, row) => data.matrixData[row]?.[data.columnHeader.indexOf(columnHeader)]);
  }
  expect(columnHeader).toBe('6,0,0,101,1');
  // Switching on the right row pushes out the left one. Switching off the left row then changes
  // nothing, as it no longer feeds the column, and switching off the right one leaves it without a
  // source.
  expect([map(left, 1), map(right, 1), map(left, 0), map(right, 0)]).toEqual([[left], [right], [right], []]);
});

test('a signal that goes and comes back is reported unasked', () => {
  const { cause, read } = start();
  const before = read(5);
  const [report] = cause(A, 'signal', { interfaceId: 5, signal: 'none' });
  // No request stands behind this report, so its sequence number is 0.
  expect(report).toMatchObject({ tag: Tag.interfaceTag, header: { seq: 0 } });
  expect(read(5)).toMatchObject({ state: SignalState.noSignal, actualThumbTiming: { width: 0, frame: 0 } });
  cause(A, 'signal', { interfaceId: 5, signal: 'good' });
  // The whole record has to return, including the actual timing that was zeroed while the signal
  // was gone.
  expect(read(5)).toEqual(before);
});

test('inputs that share their bandwidth get one timing, by hand and by a file', () => {
  const sn = 'SIM30006M';
  const { send, read } = start();
  // Inputs 53 and 54 share their bandwidth; 51 does not belong to them and has to stay at 1920
  // throughout.
  const readWidths = () => [53, 54, 51].map((interfaceId) => read(interfaceId, sn)?.presetThumbTiming.width);
  const presetThumbTiming = { width: 1280, height: 720, frame: 60 };
  // Only 54 is named here and 53 has to follow; the file below goes to 53, so that 54 follows in
  // turn.
  send('PUT interface/preset-thumb-timing', { sn, body: [{ interfaceId: 54, presetThumbTiming }] });
  expect(readWidths()).toEqual([1280, 1280, 1920]);
  const bytes = writeEdid(toTiming({ width: 1600, height: 900, frame: 60 }), '');
  send('PUT interface/edid-file', { sn, form: upload(53, bytes) });
  expect(readWidths()).toEqual([1600, 1600, 1920]);
});
