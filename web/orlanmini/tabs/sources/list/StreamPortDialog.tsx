import { Alert } from 'antd';
import { useState } from 'react';
import { KitModal } from '../../../../kit/controls/modals';
import { toast } from '../../../../kit/toast/toast';
import { toFailure } from '../../../../veskos/api/client/serviceReply';
import {
  isAddressOccupied,
  OPT_NETWORK_DEFAULTS,
  type PortNetwork,
} from '../../../../veskos/device/network/portNetwork';
import { ConnectorBackupRole } from '../../../../veskos/foundation/enums/deviceData';
import { PortRole } from '../../../../veskos/foundation/enums/ports';
import type { InterfaceRecord } from '../../../../veskos/foundation/types/interface';
import { request } from '../../../client/request';
import { describeRefusal } from '../../../messages/describeRefusal';
import { useFormatMessage } from '../../../messages/lookup';
import { useNetworkSettingsController } from '../../../network/NetworkSettingsController';
import { NetworkSettingsForm } from '../../../network/NetworkSettingsForm';
import { NETWORK_FORM_DEFAULTS } from '../../../network/networkRules';
import { useRefusal } from '../../../page/useRefusal';
import { useSwitcherStore } from '../switcher/switcherStore';

interface StreamPortDialogProps {
  input: InterfaceRecord;
  /** Why the switcher takes no settings now. */
  obstacle: string | undefined;
  onClose(): void;
}

/** Sets the addresses of an input that gets its picture as a stream over IP. */
export function StreamPortDialog({ input, obstacle, onClose }: StreamPortDialogProps) {
  const formatMessage = useFormatMessage();
  const controller = useNetworkSettingsController();
  const [isSending, setSending] = useState(false);
  const { interfaceId, netInfo, general, auxiliaryInfo } = input;
  const [refusal, setRefusal] = useRefusal(general.name || auxiliaryInfo.alias);
  if (!netInfo) return null;

  /** Sends the addresses, and says whether the switcher has taken them. */
  async function send({ dhcp, ip, netmask, gateway }: PortNetwork): Promise<boolean> {
    setSending(true);
    const { device } = useSwitcherStore.getState();
    const body = { interfaceId, dhcp, ip, netmask, gateway };
    const failure = toFailure(await request('PUT interface/ip', { device, body }));
    setSending(false);
    const isTaken = failure && isAddressOccupied(failure);
    setRefusal(isTaken ? formatMessage({ id: 'device-info-network-errorMsg1' }) : failure && describeRefusal(failure));
    if (failure) return false;
    controller.setIsEdit(false);
    toast.success(formatMessage({ id: 'device-info-network-successMsg' }));
    return true;
  }

  return (
    <KitModal
      open
      centered
      footer={null}
      title={`${formatMessage({ id: 'mini-sources-network' })}: ${general.name}`}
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
