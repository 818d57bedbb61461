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
