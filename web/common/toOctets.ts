const ADDRESS = /^(\d{1,3})\.(\d{1,3})\.(\d{1,3})\.(\d{1,3})$/;

/** Gives the four numbers of an IPv4 address, or nothing for any other text. */
export function toOctets(address: string): number[] | undefined {
  const octets = ADDRESS.exec(address)?.slice(1).map(Number);
  return octets?.every((octet) => octet <= 255) ? octets : undefined;
}
