import { toOctets } from '../../../common/toOctets';
import { PortRole } from '../../foundation/enums/ports';
import type { InterfaceRecord } from '../../foundation/types/interface';

/** Where the stream of one port goes, and who sends it. */
export interface StreamEndpoint {
  interfaceId: number;
  destIp: string;
  port: number;
  /** Empty, or "0.0.0.0", for any sender. */
  srcIp: string;
  role: PortRole;
}

export const ANY_SENDER = '0.0.0.0';

const STREAM_DEFAULTS = {
  ipMasterDefVal: '239.0.20.1',
  ipBackUpDefVal: '239.0.20.101',
  port: 5004,
  sfpIP: ANY_SENDER,
} as const;

export const LAST_PORT = 65_535;

/** The multicast addresses of the ports follow one another from here, so that no two send to the same one. */
const MULTICAST_NETWORK = '239.0.20.';
const MULTICAST_BASE = 1;

type Port = Pick<InterfaceRecord, 'interfaceId' | 'interfaceIdObj' | 'streamInfo'>;

/** What a port has now. No stream goes to an empty address or to port 0: the device has not been told of one yet. */
export function readEndpoint({ interfaceId, streamInfo }: Port, role: PortRole): StreamEndpoint {
  const { ipMasterDefVal, ipBackUpDefVal, port, sfpIP } = STREAM_DEFAULTS;
  return {
    interfaceId,
    destIp: streamInfo?.destIp || (role === PortRole.main ? ipMasterDefVal : ipBackUpDefVal),
    port: streamInfo?.port || port,
    srcIp: streamInfo?.srcIp ?? sfpIP,
    role,
  };
}

/** The address that a port has to itself as long as nobody chooses another. */
export const resetEndpoint = ({ interfaceId, interfaceIdObj }: Port, role: PortRole): StreamEndpoint => ({
  interfaceId,
  destIp: `${MULTICAST_NETWORK}${MULTICAST_BASE + interfaceIdObj.connectorId}`,
  port: STREAM_DEFAULTS.port,
  srcIp: STREAM_DEFAULTS.sfpIP,
  role,
});

/** A stream can go to a machine or a multicast group, and not to a whole network. */
export function isDestination(address: string): boolean {
  const [first = 0, ...others] = toOctets(address) ?? [];
  return first >= 1 && first !== 127 && others.some((octet) => octet !== 255) && others.at(-1) !== 0;
}

export const isSender = (address: string): boolean => address === '' || toOctets(address) !== undefined;

export type AddressField = 'destIp' | 'srcIp';

/** The addresses of an endpoint that cannot be used. */
export const findFlaws = ({ destIp, srcIp }: StreamEndpoint): AddressField[] => [
  ...(isDestination(destIp) ? [] : (['destIp'] as const)),
  ...(isSender(srcIp) ? [] : (['srcIp'] as const)),
];
