import { expect, test } from 'vitest';
import { buildUniformProtocolFrame, readDeviceReport } from '../../web/common/frames';
import { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';
import { compare, timeOf } from './measure';

const FRAMES = 10_000;

const layerWindow = (layerId: number) => ({ layerId, window: { x: layerId * 7, y: 120, width: 1920, height: 1080 } });

/** A report as a show has them: mostly a small one of a drag, some switches, and now and then a whole list. */
function typicalReport(index: number): [DeviceReportTag, unknown] {
  if (index % 20 === 0) {
    const layers = Array.from({ length: 16 }, (_, id) => ({ ...layerWindow(id), general: { name: `图层 ${id}` } }));
    return [DeviceReportTag.layerListDetailTag, layers];
  }
  if (index % 4 === 0) return [DeviceReportTag.screenFreezeTag, [{ screenId: 1, screenGuid: 'SIM1-1', freeze: 1 }]];
  return [DeviceReportTag.layerWindowTag, [layerWindow(index % 16)]];
}

test('frames', async () => {
  const [encoder, decoder] = [new TextEncoder(), new TextDecoder()];
  const messages = Array.from({ length: FRAMES }, (_, seq) => {
    const [tag, body] = typicalReport(seq);
    const header = { sn: 'SIM1', seq, source: '0b9f6c1e-52a7-4d38-9c41-7e2d8a6f3b10' };
    const frame = buildUniformProtocolFrame(body, tag, header);
    if (!frame) throw new Error('The report does not fit a frame.');
    const [headerBytes, bodyBytes] = [header, body].map((record) => encoder.encode(JSON.stringify(record)));
    return { buffer: frame.buffer, headerBytes, bodyBytes };
  });
  type Message = (typeof messages)[number];

  const ours = ({ buffer }: Message) => readDeviceReport(buffer);
  const bare = ({ headerBytes, bodyBytes }: Message) => ({
    header: JSON.parse(decoder.decode(headerBytes)),
    data: JSON.parse(decoder.decode(bodyBytes)),
  });
  expect(messages.map(ours)).toMatchObject(messages.map(bare));

  const decodeAll = (decode: (message: Message) => unknown) => () => timeOf(async () => messages.forEach(decode));
  await compare(
    'decoding 10,000 device frames, against UTF-8 decoding and JSON.parse of their headers and bodies',
    21,
    decodeAll(ours),
    decodeAll(bare),
  );
});
