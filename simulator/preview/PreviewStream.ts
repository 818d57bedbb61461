/*
 * Turns scenes into numbered FLV messages by painting, coding and packing one frame per call of
 * `next`. Times must rise from call to call, because key frames and stalls are reckoned from
 * earlier ones. Faults are taken when the stream opens or a key frame is due.
 */
import type { TakeFault } from '../faults';
import { bigEndian, FLV_HEADER, toCodecTag, toFrameTag } from './flv';
import { H264Encoder } from './H264Encoder';
import { BLOCK_SIDE } from './Picture';
import { paintScene, type Scene } from './paintScene';

const OPTION_TEXT = 'StreamOption{"sequence":true}';
const UNREADABLE_OPTION_TEXT = OPTION_TEXT.slice(0, -3);
const KEY_FRAME_EVERY_MS = 1000;

/** Makes the messages for one viewer. Each frame builds on the one that was sent last, so some may be left out. */
export class PreviewStream {
  private readonly encoder = new H264Encoder();
  private lastKeyMs?: number;
  private lastNumber = 0;
  private stalledUntilMs = 0;
  private margin = 0;

  constructor(private readonly takeFault: TakeFault) {}

  next(scene: Scene, timeMs: number): Buffer[] {
    if (timeMs < this.stalledUntilMs) return [];
    const isFirst = this.lastKeyMs === undefined;
    // The first frame needs no wish, since the encoder makes a key frame when it has no previous
    // picture.
    const wantsKey = this.lastKeyMs !== undefined && timeMs - this.lastKeyMs >= KEY_FRAME_EVERY_MS;
    if (wantsKey) this.meetFault(timeMs);
    // A stall that has just begun leaves `lastKeyMs` alone, so the first frame after it is a key
    // frame.
    if (timeMs < this.stalledUntilMs) return [];

    const picture = paintScene({ ...scene, height: scene.height + this.margin }, timeMs);
    const frame = this.encoder.encode(picture, wantsKey);
    if (frame.isKey) this.lastKeyMs = timeMs;
    const codecTags = frame.parameterSets ? [toCodecTag(frame.parameterSets, timeMs)] : [];
    const lead = isFirst ? this.open(codecTags) : codecTags.map((tag) => this.number(tag));
    return [...lead, this.number(toFrameTag(frame, timeMs))];
  }

  /** The option is text in a binary message, because a page does not look into text messages. */
  private open(codecTags: Buffer[]): Buffer[] {
    const option = this.takeFault(['streamGarbage']) ? UNREADABLE_OPTION_TEXT : OPTION_TEXT;
    return [Buffer.from(option), Buffer.concat([FLV_HEADER, ...codecTags])];
  }

  private number(tag: Buffer): Buffer {
    return Buffer.concat([bigEndian(4, ++this.lastNumber), tag]);
  }

  private meetFault(timeMs: number): void {
    const fault = this.takeFault(['streamGap', 'streamStall', 'streamResize']);
    // Skipping a number leaves a gap: after 25 the key frame gets 27.
    if (fault?.kind === 'streamGap') this.lastNumber++;
    if (fault?.kind === 'streamStall') this.stalledUntilMs = timeMs + fault.durationMs;
    // One more row of macroblocks makes the encoder send new parameter sets.
    if (fault?.kind === 'streamResize') this.margin = this.margin ? 0 : BLOCK_SIDE;
  }
}
