/** Four numbers with dots between. Some programs would read a number with a leading zero as an octal one. */
const ADDRESS = /^(0|[1-9]\d{0,2})(\.(0|[1-9]\d{0,2})){3}$/;

/** Gives the four numbers of an IPv4 address, or nothing for any other text. */
export function toOctets(address: string): number[] | undefined {
  const octets = ADDRESS.test(address) ? address.split('.').map(Number) : undefined;
  return octets?.every((octet) => octet <= 255) ? octets : undefined;
}
