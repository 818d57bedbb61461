const TWO_ZEROS = Buffer.of(0, 0);
const ESCAPE = 3;

/** Writes one H.264 NAL unit. */
export class NalWriter {
  private readonly chunks: Uint8Array[] = [];
  private pending = 0;
  private pendingBits = 0;

  /** Begins a unit. Every one is marked as one that later pictures depend on. */
  constructor(type: number) {
    this.bits(3, 0b011).bits(5, type);
  }

  bits(count: number, value: number): this {
    for (let bit = count - 1; bit >= 0; bit--) {
      this.pending = (this.pending << 1) | ((value >>> bit) & 1);
      if (++this.pendingBits < 8) continue;
      this.chunks.push(Uint8Array.of(this.pending));
      this.pending = this.pendingBits = 0;
    }
    return this;
  }

  /** Writes an unsigned Exp-Golomb code. The code of 0 is the same for signed numbers. */
  golomb(value: number): this {
    const length = 32 - Math.clz32(value + 1);
    return this.bits(length - 1, 0).bits(length, value + 1);
  }

  alignedBytes(bytes: Uint8Array): void {
    this.align().chunks.push(bytes);
  }

  finish(): Buffer {
    const raw = Buffer.concat(this.bits(1, 1).align().chunks);
    // Bytes that look like a start code are broken up, because none may stand inside a unit.
    const parts: Uint8Array[] = [];
    let start = 0;
    for (let at = raw.indexOf(TWO_ZEROS); at >= 0; at = raw.indexOf(TWO_ZEROS, at + 2)) {
      if (raw.readUInt8(at + 2) > ESCAPE) continue;
      parts.push(raw.subarray(start, at + 2), Uint8Array.of(ESCAPE));
      start = at + 2;
    }
    return Buffer.concat([...parts, raw.subarray(start)]);
  }

  private align(): this {
    return this.bits((8 - this.pendingBits) % 8, 0);
  }
}
