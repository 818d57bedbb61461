import { Alert } from 'antd';
import { useEffect, useEffectEvent, useState } from 'react';
import { hasPart, isEqual } from '../../../../common/isEqual';
import { KitModal } from '../../../../kit/controls/modals';
import { colon } from '../../../../kit/locale/colon';
import { toast } from '../../../../kit/toast/toast';
import {
  isAddressOccupied,
  OPT_NETWORK_DEFAULTS,
  type PortNetwork,
} from '../../../../veskos/device/network/portNetwork';
import { changeNamed } from '../../../../veskos/device/reports/listChanges';
import { ConnectorBackupRole } from '../../../../veskos/foundation/enums/deviceData';
import { DhcpMode, PortRole } from '../../../../veskos/foundation/enums/ports';
import { request } from '../../../client/request';
import { describeRefusal } from '../../../messages/describeRefusal';
import { useFormatMessage } from '../../../messages/lookup';
import { useNetworkSettingsController } from '../../../network/NetworkSettingsController';
import { NetworkSettingsForm } from '../../../network/NetworkSettingsForm';
import { NETWORK_FORM_DEFAULTS } from '../../../network/networkRules';
import { useRefusal } from '../../../page/useRefusal';
import { confirmOnSwitcher } from '../switcher/readSections';
import { changeSection, useSwitcherStore } from '../switcher/switcherStore';

interface StreamPortDialogProps {
  interfaceId: number;
  /** Why the switcher takes no settings now. */
  obstacle: string | undefined;
  onClose(): void;
}

/** Sets the addresses of an input that gets its picture as a stream over IP. */
export function StreamPortDialog({ interfaceId, obstacle, onClose }: StreamPortDialogProps) {
  const formatMessage = useFormatMessage();
  const controller = useNetworkSettingsController();
  const [isSending, setSending] = useState(false);
  const input = useSwitcherStore(({ interfaces }) => interfaces.find((port) => port.interfaceId === interfaceId));
  const [refusal, setRefusal] = useRefusal(input?.general.name || input?.auxiliaryInfo.alias || '');
  const isGone = input?.netInfo === undefined;
  const close = useEffectEvent(onClose);
  // With its card the input may come back much later. A dialog that was only hidden would then open by itself.
  useEffect(() => {
    if (isGone) close();
  }, [isGone]);
  if (isGone) return null;
  const { general, auxiliaryInfo, netInfo } = input;

  /** Sends the addresses, and says whether the switcher has taken them. */
  async function send({ dhcp, ip, netmask, gateway }: PortNetwork): Promise<boolean> {
    setSending(true);
    const { device } = useSwitcherStore.getState();
    const body = { interfaceId, dhcp, ip, netmask, gateway };
    // A port that gets its addresses from the network keeps none that were typed.
    const wanted = dhcp === DhcpMode.static ? { dhcp, ip, netmask, gateway } : { dhcp };
    const failure = await confirmOnSwitcher('interfaces', request('PUT interface/ip', { device, body }), (ports) =>
      ports.some((port) => port.interfaceId === interfaceId && hasPart(port.netInfo, wanted)),
    );
    setSending(false);
    const isTaken = failure && isAddressOccupied(failure);
    setRefusal(isTaken ? formatMessage({ id: 'device-info-network-errorMsg1' }) : failure && describeRefusal(failure));
    if (failure) return false;
    if (useSwitcherStore.getState().device?.sn === device?.sn) storeAddresses(wanted);
    controller.setIsEdit(false);
    toast.success(formatMessage({ id: 'device-info-network-successMsg' }));
    return true;
  }

  /**
   * Takes over what the switcher has accepted, because it may report that only once the port is up again. Until then
   * the former addresses could not be applied again, and what is typed meanwhile would get lost with the report.
   */
  function storeAddresses(wanted: Partial<PortNetwork>): void {
    changeSection('interfaces', (old) =>
      changeNamed(old, 'interfaceId', [{ interfaceId }], (port) =>
        // A report that was faster than the answer may already tell what somebody else has set since.
        port.netInfo && isEqual(port.netInfo, netInfo) ? { ...port, netInfo: { ...port.netInfo, ...wanted } } : port,
      ),
    );
  }

  return (
    <KitModal
      open
      centered
      footer={null}
      title={`${formatMessage({ id: 'mini-sources-network' })}${colon()}${general.name}`}
      onCancel={onClose}
    >
      <NetworkSettingsForm
        applyRulesMode="legacy"
        supportDns={false}
        disabled={Boolean(obstacle) || isSending}
        netWorkData={{ ...NETWORK_FORM_DEFAULTS, ...netInfo, interfaceId }}
        controller={controller}
        handleSave={(settings) => send(settings)}
        handleReset={async (_interfaceId, setFromData) => {
          const isBackup = auxiliaryInfo.connectorInfo.workMode === ConnectorBackupRole.backup;
          const defaults = OPT_NETWORK_DEFAULTS[isBackup ? PortRole.backup : PortRole.main];
          if (!(await send(defaults))) throw new Error('the switcher has refused the factory settings');
          setFromData(defaults);
        }}
      />
      {refusal && <Alert type="error" showIcon title={refusal} />}
    </KitModal>
  );
}
