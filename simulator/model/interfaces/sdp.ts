import { ColorDepth, ColorSpace } from '../../../web/veskos/foundation/enums/colour';
import { InterlaceMode } from '../../../web/veskos/foundation/enums/timing';
import type { StreamInfo } from '../../../web/veskos/foundation/types/interface';
import type { ThumbTiming } from '../../../web/veskos/foundation/types/timing';
import { refuse } from '../Refusal';
import type { TimingWish } from './timings';

// SDP files, the session descriptions of uncompressed video streams.

const ANY_SENDER = '0.0.0.0';

/** The names of the colour spaces, in the order of `ColorSpace`. */
const SAMPLINGS = ['RGB', 'YCbCr-4:4:4', 'YCbCr-4:2:2', 'YCbCr-4:2:0'];

export function writeSdp(name: string, stream: StreamInfo, { width, height, frame, interlaced }: ThumbTiming): string {
  const { destIp, port, srcIp, packetType, colorSpace, colorDepth } = stream;
  // The description counts frames where a timing counts fields.
  const frames = interlaced ? frame / 2 : frame;
  const rate = Number.isInteger(frames) ? frames : `${Math.round(frames) * 1000}/1001`;
  const format = `sampling=${SAMPLINGS[colorSpace]}; width=${width}; height=${height}; exactframerate=${rate}; depth=${colorDepth}`;
  return [
    'v=0',
    `o=- 1 1 IN IP4 ${srcIp}`,
    `s=${name}`,
    't=0 0',
    `m=video ${port} RTP/AVP ${packetType}`,
    `c=IN IP4 ${destIp}/32`,
    ...(srcIp === ANY_SENDER ? [] : [`a=source-filter: incl IN IP4 ${destIp} ${srcIp}`]),
    `a=rtpmap:${packetType} raw/90000`,
    `a=fmtp:${packetType} ${format}${interlaced ? '; interlace' : ''}`,
    '',
  ].join('\r\n');
}

export interface DescribedStream {
  stream: Partial<StreamInfo>;
  timing: TimingWish;
}

/** Reads the video streams of a description. One that is sent twice, for safety, has a section for each port. */
export function readSdp(text: string): [DescribedStream, ...DescribedStream[]] {
  const [session = '', ...sections] = text.split(/^(?=m=)/m);
  const [first, ...others] = sections.filter((section) => section.startsWith('m=video')).map(readVideo(session));
  return first ? [first, ...others] : refuse('the SDP file cannot be parsed: it has no video');
}

const readVideo =
  (session: string) =>
  (section: string): DescribedStream => {
    // What stands before the first section holds for every section that does not say otherwise.
    const find = (pattern: RegExp) => (pattern.exec(section) ?? pattern.exec(session))?.[1];
    const need = (pattern: RegExp) => find(pattern) ?? refuse('the SDP file cannot be parsed');
    const [frames = 0, seconds = 1] = need(/exactframerate=([\d/]+)/)
      .split('/')
      .map(Number);
    const isInterlaced = /;\s*interlace\b/.test(section);
    return {
      stream: {
        destIp: need(/^c=IN IP4 ([\d.]+)/m),
        port: Number(need(/^m=video (\d+)/m)),
        packetType: Number(need(/^m=video \d+ \S+ (\d+)/m)),
        srcIp: find(/^a=source-filter: ?incl IN IP4 \S+ ([\d.]+)/m) ?? ANY_SENDER,
        colorSpace: Math.max(ColorSpace.RGB444, SAMPLINGS.indexOf(find(/sampling=([^;\s]+)/) ?? '')),
        colorDepth: Number(find(/depth=(\d+)/) ?? ColorDepth.bit8),
      },
      timing: {
        width: Number(need(/width=(\d+)/)),
        height: Number(need(/height=(\d+)/)),
        frame: Math.round((frames / seconds) * (isInterlaced ? 2 : 1) * 100) / 100,
        interlaced: isInterlaced ? InterlaceMode.Interlaced : InterlaceMode.LineByLine,
      },
    };
  };
