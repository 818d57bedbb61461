import { DhcpMode } from '../../foundation/enums/ports';
import type { PortNetwork } from './portNetwork';

/** Fills in a missing gateway of fixed addresses with the first address of the network. */
export const fillGateway = <Network extends PortNetwork>(network: Network): Network =>
  network.gateway.trim() === '' && network.dhcp === DhcpMode.static && network.ip.trim()
    ? { ...network, gateway: network.ip.trim().replace(/\d+$/, '1') }
    : network;
