import { hasPart } from '../../../../common/isEqual';
import { pause } from '../../../../common/pause';
import { toast } from '../../../../kit/toast/toast';
import { confirmChange, readAnswer } from '../../../api/changes/confirmChange';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { getVideoStationSystemEthernet, putVideoStationSystemEthernet } from '../../../api/endpoints/videoStation';
import type { NetworkAddresses } from '../../../device/network/NetworkAddressForm';
import { keptNetwork } from '../../../device/reports/serviceData';
import { readConsoleSection } from '../../../device/utils/xml/XmlUtils';
import { ReplyCode } from '../../../foundation/enums/replyCodes';
import { formatMessage } from '../../../foundation/messages/lookup';
import type { EthernetSettings } from '../../../foundation/types/consoleSettings';
import { type AppliedPorts, pickApplied } from './networkDraft';

/** How long the ports take to come up with their new addresses. */
const SETTLE_MS = 2000;

/** The outcome of an application: the addresses are in use, or the reason why they are not. */
export type NetworkResult = 'applied' | 'in-use' | 'refused';

/** Sends the addresses of one port, or of both, and tells the operator how it went. */
export async function applyNetwork(
  settings: EthernetSettings,
  ports: AppliedPorts,
  onApplied: (ethernet: EthernetSettings) => void,
): Promise<NetworkResult> {
  toast.info(formatMessage({ id: 'panel-network-apply-tips' }));
  const sent = pickApplied(settings, ports);
  const request = putVideoStationSystemEthernet({ ethernet: sent });
  const failure = await confirmChange(
    request,
    getVideoStationSystemEthernet,
    (now) => hasPart(now?.ethernet, sent),
    keptNetwork.read,
  );
  if (!failure) {
    // What is typed for the other port has not been sent.
    onApplied((await readAnswer(request))?.ethernet ?? sent);
    await pause(SETTLE_MS);
    toast.success(formatMessage({ id: 'device-info-network-successMsg' }));
    return 'applied';
  }
  if (failure.code === ReplyCode.addressInUse) {
    toast.info(formatMessage({ id: 'panel-network-warning-tips' }, { ipAddress: failure.message }));
    return 'in-use';
  }
  toast.error(describeRefusal(failure));
  return 'refused';
}

/** Reads the addresses with which each port leaves the factory, as far as the description of the console has them. */
export async function readFactoryNetworks(): Promise<(NetworkAddresses | undefined)[]> {
  const networks = (await readConsoleSection('network'))?.list('Network') ?? [];
  return networks.map((network) => {
    const [ip, netmask] = [network.text('DefaultIp'), network.text('DefaultNetMask')];
    return ip && netmask ? { ip, netmask, gateway: network.text('DefaultGateway') ?? '' } : undefined;
  });
}
