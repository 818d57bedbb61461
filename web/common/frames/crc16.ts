/** The table for the checksum CRC-16/X-25, by its reflected polynomial 0x8408. */
export const CRC16_X25_TABLE = Uint16Array.from({ length: 256 }, (_, byte) => {
  let value = byte;
  for (let bit = 0; bit < 8; bit++) value = value & 1 ? (value >>> 1) ^ 0x8408 : value >>> 1;
  return value;
});

/** The checksum of these bytes, by CRC-16/X-25. */
export function calculateCRC16(bytes: Uint8Array): number {
  let value = 0xffff;
  for (let at = 0; at < bytes.length; at++) {
    value = (value >>> 8) ^ (CRC16_X25_TABLE[((bytes[at] as number) ^ value) & 0xff] as number);
  }
  return value ^ 0xffff;
}

export const verifyCRC16 = (bytes: Uint8Array, checksum: number) => calculateCRC16(bytes) === checksum;

/** The bytes followed by their checksum, low byte first. */
export function appendCRC16(bytes: Uint8Array): Uint8Array {
  const checked = new Uint8Array(bytes.length + 2);
  checked.set(bytes);
  new DataView(checked.buffer).setUint16(bytes.length, calculateCRC16(bytes), true);
  return checked;
}

/** Undoes `appendCRC16`. Gives nothing when the checksum does not fit. */
export function verifyAndExtractData(checked: Uint8Array): Uint8Array | undefined {
  const [low, high] = checked.subarray(-2);
  const bytes = checked.subarray(0, -2);
  return low !== undefined && high !== undefined && verifyCRC16(bytes, low | (high << 8)) ? bytes : undefined;
}
