import { toOctets } from '../../../common/toOctets';
import type { MessageId } from '../../foundation/messages/lookup';
import type { NetworkAddresses } from './NetworkAddressForm';

export type AddressFlaws = Partial<Record<'ip' | 'netmask' | 'gateway', MessageId>>;

const ALL_BITS = 0xffffffff;
const LOOPBACK = 127;
/** The first number of the addresses that belong to groups, and not to one machine. */
const FIRST_MULTICAST = 224;

const toBits = (address: string) => toOctets(address)?.reduce((bits, octet) => bits * 256 + octet, 0);

/** Whether an address is a mask: a row of ones and then a row of zeros. */
function isMask(bits: number): boolean {
  const hostBits = ALL_BITS - bits;
  return bits > 0 && hostBits > 0 && ((hostBits + 1) & hostBits) === 0;
}

/** Whether an address can belong to a machine. The first and the last one of a network cannot. */
function isMachine(bits: number, mask: number): boolean {
  const first = Math.floor(bits / 2 ** 24);
  const hostBits = ALL_BITS - mask;
  const host = (bits & hostBits) >>> 0;
  return first > 0 && first !== LOOPBACK && first < FIRST_MULTICAST && host !== 0 && host !== hostBits;
}

/** Says what is wrong with fixed addresses, field by field. */
export function findAddressFlaws({ ip, netmask, gateway }: NetworkAddresses): AddressFlaws {
  const [own, mask, router] = [toBits(ip), toBits(netmask), toBits(gateway)];
  const hasMask = mask !== undefined && isMask(mask);
  const network = hasMask ? mask : ALL_BITS - 0xff;
  const isOwn = own !== undefined && isMachine(own, network);
  const isReached = router !== undefined && isMachine(router, network) && (!isOwn || ((own ^ router) & network) === 0);
  return {
    ...(!isOwn && { ip: 'device-info-network-errorMsg4' }),
    ...(!hasMask && { netmask: 'device-info-network-errorMsg2' }),
    ...(!isReached && { gateway: 'device-info-network-errorMsg3' }),
  };
}
