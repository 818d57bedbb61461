import { Alert, Spin } from 'antd';
import { useCallback, useEffect, useState } from 'react';
import { hasPart } from '../../../common/isEqual';
import { newestOnly } from '../../../common/newestOnly';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { toast } from '../../../kit/toast/toast';
import { confirmChange } from '../../../veskos/api/changes/confirmChange';
import { isSuccess } from '../../../veskos/api/client/serviceReply';
import { DhcpMode } from '../../../veskos/foundation/enums/ports';
import { ReplyCode } from '../../../veskos/foundation/enums/replyCodes';
import type { DevicePort } from '../../../veskos/foundation/types/deviceSettings';
import { request } from '../../client/request';
import { describeRefusal } from '../../messages/describeRefusal';
import { useFormatMessage } from '../../messages/lookup';
import { useNetworkSettingsController } from '../../network/NetworkSettingsController';
import { NetworkSettingsForm } from '../../network/NetworkSettingsForm';
import { NETWORK_FORM_DEFAULTS, type NetworkSettings } from '../../network/networkRules';
import { useRefusal } from '../../page/useRefusal';
import { findNewest } from '../../stores/miniPageStore';
import type { DeskTabProps } from '../deskTab';

/** Sets the network of the small desk. What the desk refuses stays in the form, with the reason below. */
export function DeskNetwork({ desk, obstacle }: DeskTabProps) {
  const formatMessage = useFormatMessage();
  const controller = useNetworkSettingsController();
  const [port, setPort] = useState<DevicePort>();
  const [isUnreadable, setUnreadable] = useState(false);
  const [isSending, setSending] = useState(false);
  const [refusal, setRefusal] = useRefusal(desk.deviceName || desk.sn);
  const { nodeId, sn, ip: address, port: addressPort, protocol } = desk;

  const [readings] = useState(newestOnly);
  const read = useCallback(async () => {
    const isNewest = readings.begin();
    const device = { sn, ip: address, port: addressPort, protocol };
    const reply = await request('GET node/ethernet', { device, query: { nodeId } });
    // An older answer may tell what the settings were before the last change.
    if (!isNewest()) return;
    const found = isSuccess(reply) ? reply.data.ethernet.infos[0] : undefined;
    if (found) setPort(found);
    setUnreadable(!found);
  }, [readings, nodeId, sn, address, addressPort, protocol]);
  const isReachable = obstacle === undefined;
  // The settings are read again when an obstacle has gone, since it may have changed them.
  useEffect(() => {
    if (isReachable) void read();
  }, [isReachable, read]);

  /** Sends the settings, and tells whether the desk has taken them. */
  async function send(settings: NetworkSettings): Promise<boolean> {
    const { interfaceId: _, ...wanted } = settings;
    setSending(true);
    const infos = [{ ...wanted, mac: port?.mac }];
    const failure = await confirmChange(
      request('PUT node/ethernet', { device: desk, body: { nodeId, ethernet: { infos } } }),
      // The desk may have left its address before it could answer. The list of desks then has the new one.
      () => request('GET node/ethernet', { device: findNewest(desk), query: { nodeId } }),
      ({ ethernet }) => hasPart(ethernet.infos[0], wanted.dhcp === DhcpMode.static ? wanted : { dhcp: wanted.dhcp }),
    );
    setSending(false);
    if (failure) {
      const isTaken = failure.code === ReplyCode.addressInUse;
      setRefusal(isTaken ? formatMessage({ id: 'device-info-network-errorMsg1' }) : describeRefusal(failure));
      return false;
    }
    setRefusal(undefined);
    // The form goes on from these settings at once. What is typed next would get lost if they came with the answer
    // below, and the former address could not be applied again if that never came.
    if (port) setPort({ ...port, ...wanted });
    controller.setIsEdit(false);
    toast.success(formatMessage({ id: 'device-info-network-successMsg' }));
    // This is not awaited, because it takes long when the desk has just left this address.
    void read();
    return true;
  }

  if (!port) {
    if (obstacle) return null;
    if (!isUnreadable) return <Spin />;
    return (
      <p>
        {formatMessage({ id: 'mini-network-unreadable' })}{' '}
        <KitButton onClick={() => void read()}>{formatMessage({ id: 'mini-page-try-again' })}</KitButton>
      </p>
    );
  }
  return (
    <>
      <NetworkSettingsForm
        applyRulesMode="deviceInfo"
        callbackMode="extended"
        isStream={false}
        showRequiredIcon
        disabled={!isReachable || isSending}
        netWorkData={{ ...port, interfaceId: port.mac }}
        controller={controller}
        handleSave={async (settings, options) => {
          if (await send(settings)) options?.proceed();
        }}
        handleReset={(_interfaceId, setFromData, options) =>
          options?.withDefaultConfirm(async () => {
            if (!(await send(NETWORK_FORM_DEFAULTS))) return;
            setFromData(NETWORK_FORM_DEFAULTS);
            options.executeReset();
          })
        }
      />
      {refusal && <Alert type="error" showIcon title={refusal} />}
    </>
  );
}
