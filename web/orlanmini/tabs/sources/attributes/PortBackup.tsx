import { useEffect, useRef, useState } from 'react';
import { isEqual } from '../../../../common/isEqual';
import { toast } from '../../../../kit/toast/toast';
import { isSuccess } from '../../../../veskos/api/client/serviceReply';
import { changeNamed } from '../../../../veskos/device/reports/listChanges';
import { NetportBackupVerify } from '../../../../veskos/foundation/enums/ports';
import type { DeviceRecord } from '../../../../veskos/foundation/types/device';
import type { DeviceScreenInfo } from '../../../../veskos/foundation/types/screen';
import {
  CabinetNetBackupPanel,
  type NetBackupForm,
  type NetBackupOption,
  type NetBackupValues,
} from '../../../attributes/backup/CabinetNetBackupPanel';
import { request } from '../../../client/request';
import { describeRefusal } from '../../../messages/describeRefusal';
import { type PageMessageId, useFormatMessage } from '../../../messages/lookup';
import { OnOffValue } from '../../../model/enums';
import { changeSection } from '../switcher/switcherStore';

const VERIFICATIONS = [
  { value: NetportBackupVerify.off, labelId: 'mini-backup-verify-off' },
  { value: NetportBackupVerify.main, labelId: 'mini-backup-verify-main' },
  { value: NetportBackupVerify.backup, labelId: 'mini-backup-verify-backup' },
] as const;

const NO_OPTIONS: readonly NetBackupOption[] = [];

const toFormValues = ({ netportBackup: { enableType, verify } }: DeviceScreenInfo): NetBackupValues => ({
  cabinetNetBackup: enableType,
  cabinetNetBackupValidate: verify,
});

/** Whether net ports of the device stand by for others, once that is known. It is read again whenever the backup of the screen has changed. */
function useHasPairs(device: DeviceRecord, { guid, netportBackup }: DeviceScreenInfo): boolean | undefined {
  const [hasPairs, setHasPairs] = useState<boolean>();
  useEffect(() => {
    let isCurrent = netportBackup !== undefined;
    void request('GET vexhub/screen/topology', { device, query: { guids: [guid] } }).then((reply) => {
      if (!isCurrent || !isSuccess(reply)) return;
      const ports = reply.data.filter(({ sn }) => sn === device.sn).flatMap(({ netPortList }) => netPortList);
      setHasPairs(ports.some(({ backupState }) => backupState === OnOffValue.on));
    });
    return () => {
      isCurrent = false;
    };
  }, [device, guid, netportBackup]);
  return hasPairs;
}

interface PortBackupProps {
  device: DeviceRecord;
  screen: DeviceScreenInfo;
  obstacle: PageMessageId | undefined;
}

/** Whether the net ports of an LED screen stand by for each other. */
export function PortBackup({ device, screen, obstacle }: PortBackupProps) {
  const formatMessage = useFormatMessage();
  const hasPairs = useHasPairs(device, screen);
  const panel = useRef<{ form: NetBackupForm }>(null);
  const [isSending, setSending] = useState(false);
  const stored = toFormValues(screen);

  async function send(values: NetBackupValues): Promise<void> {
    // The panel also tells of what it was given to show.
    if (isEqual(values, stored)) return;
    setSending(true);
    const { cabinetNetBackup: enableType, cabinetNetBackupValidate: verify } = values;
    const body = { sn: device.sn, screenId: screen.screenId, enableType, verify: Number(verify) };
    const reply = await request('PUT vexhub/screen/netport-backup', { device, body });
    setSending(false);
    if (isSuccess(reply)) {
      const netportBackup = { enableType, verify: body.verify };
      changeSection('screens', (old) =>
        changeNamed(old, 'screenId', [{ screenId: screen.screenId }], (one) => ({ ...one, netportBackup })),
      );
      return;
    }
    toast.error(describeRefusal(reply));
    panel.current?.form.setFieldsValue(stored);
  }

  return (
    <div id="led-cabinet-attr">
      <CabinetNetBackupPanel
        refInstance={panel}
        initialValues={stored}
        onFormValuesChange={(_, all) => void send(all)}
        disabledAllFields={obstacle !== undefined || isSending}
        networkBackupSwitchDisabled={hasPairs === false}
        obstacle={obstacle ?? 'mini-backup-no-pairs'}
        cabinetNetBackupValidateOptions={
          hasPairs
            ? VERIFICATIONS.map(({ value, labelId }) => ({ value, label: formatMessage({ id: labelId }) }))
            : NO_OPTIONS
        }
      />
    </div>
  );
}
