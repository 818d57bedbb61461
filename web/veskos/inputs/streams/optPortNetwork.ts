// The addresses of the two optical ports that a stream travels through.
import { hasPart } from '../../../common/isEqual';
import { withoutChange } from '../../../kit/form/withoutChange';
import { toast } from '../../../kit/toast/toast';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { setInterfaceIp } from '../../api/endpoints/interfaceStreams';
import { confirmInterface } from '../../device/connectors/confirmInterface';
import { isInputConnector } from '../../device/connectors/connectorDirection';
import { isAddressOccupied, type PortNetwork, toPortNetwork } from '../../device/network/portNetwork';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { findInterface } from '../../device/timing/connectorLabel';
import { DhcpMode } from '../../foundation/enums/ports';
import { formatMessage } from '../../foundation/messages/lookup';
import { mayReplacePicture } from '../sources/inputsOnAir';

interface OptPorts {
  port: DeviceInterface;
  /** The port that carries the same stream. */
  other: DeviceInterface | undefined;
}

/**
 * Sends the addresses of one port, and tells how that went. An address that another machine has is given up, so the
 * form is reset; with any other refusal it keeps what was typed. While the audience sees the input, the operator is asked
 * first. What another console changes meanwhile stays, unless it was typed: `opened` are the addresses as they were
 * before that. A reset has none, and sends all.
 */
export async function applyOptPortNetwork(
  { port, other }: OptPorts,
  wanted: PortNetwork,
  resetNetworkInfo: () => void,
  opened?: PortNetwork,
): Promise<boolean> {
  const { sn, interfaceId } = port;
  const tellConflict = () => toast.error(formatMessage({ id: 'device-info-network-errorMsg1' }));
  const ip = wanted.ip.trim();
  if (wanted.dhcp !== DhcpMode.dynamic && ip && ip === other?.netInfo?.ip.trim()) {
    tellConflict();
    return false;
  }
  // With its old address the port loses the stream.
  if (isInputConnector(port) && !(await mayReplacePicture('st2110.panel.optical', [port]))) return false;
  const typed = { ...wanted, ip };
  const newest = toPortNetwork(findInterface(sn, interfaceId) ?? port);
  // Fixed addresses do not mix with those that the network gives.
  const network = opened && newest?.dhcp === opened.dhcp ? withoutChange(newest, typed, opened) : typed;
  const request = setInterfaceIp({ interfaceId, ...network }, { sn });
  const isSet = ({ netInfo }: Pick<DeviceInterface, 'netInfo'>) => hasPart(netInfo, network);
  const failure = await confirmInterface({ sn, id: interfaceId }, request, isSet);
  if (!failure) {
    toast.success(formatMessage({ id: 'device-info-network-successMsg' }));
    return true;
  }
  if (isAddressOccupied(failure)) {
    tellConflict();
    resetNetworkInfo();
  } else tellRefusal(sn, failure);
  return false;
}
