import { useEffect, useRef, useState } from 'react';
import { isEqual } from '../../../../common/isEqual';
import { newestOnly } from '../../../../common/newestOnly';
import { toast } from '../../../../kit/toast/toast';
import { repeatChange } from '../../../../veskos/api/changes/repeatChange';
import { isSuccess } from '../../../../veskos/api/client/serviceReply';
import { Retry } from '../../../../veskos/device/core/Retry';
import { changeNamed } from '../../../../veskos/device/reports/listChanges';
import { NetportBackupVerify } from '../../../../veskos/foundation/enums/ports';
import { DeviceReportTag } from '../../../../veskos/foundation/enums/reportTags';
import type { DeviceRecord } from '../../../../veskos/foundation/types/device';
import type { DeviceScreenInfo } from '../../../../veskos/foundation/types/screen';
import {
  CabinetNetBackupPanel,
  type NetBackupForm,
  type NetBackupOption,
  type NetBackupValues,
} from '../../../attributes/backup/CabinetNetBackupPanel';
import { request } from '../../../client/request';
import { onEveryReport } from '../../../link/serviceLink';
import { describeRefusal } from '../../../messages/describeRefusal';
import { type PageMessageId, useFormatMessage } from '../../../messages/lookup';
import { OnOffValue } from '../../../model/enums';
import { changeSection, doubt, useSwitcherStore } from '../switcher/switcherStore';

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

/** Gives whether net ports of the device back each other up, once that is known. */
function useHasPairs({ sn }: DeviceRecord, guid: string): boolean | undefined {
  const [hasPairs, setHasPairs] = useState<boolean>();
  // Reports may have been missed whenever everything is read anew.
  const readingCount = useSwitcherStore((state) => state.readingCount);
  useEffect(() => {
    const retry = new Retry();
    const readings = newestOnly();
    async function read(): Promise<void> {
      const isNewest = readings.begin();
      const { device } = useSwitcherStore.getState();
      const reply = await request('GET vexhub/screen/topology', { device, query: { guids: [guid] } });
      if (!isNewest()) return;
      if (!isSuccess(reply)) {
        retry.later(read);
        return;
      }
      retry.reset();
      const ports = reply.data.filter((part) => part.sn === sn).flatMap(({ netPortList }) => netPortList);
      setHasPairs(ports.some(({ backupState }) => backupState === OnOffValue.on));
    }
    void read();
    // The pairs are reported together with the backup of the screens.
    const stop = onEveryReport(({ tag, protocolHeader }) => {
      if (tag === DeviceReportTag.netportBackupTag && protocolHeader?.sn === sn) void read();
    });
    return () => {
      // What still comes is dropped.
      readings.begin();
      retry.reset();
      stop();
    };
  }, [sn, guid, readingCount]);
  return hasPairs;
}

interface PortBackupProps {
  device: DeviceRecord;
  screen: DeviceScreenInfo;
  obstacle: PageMessageId | undefined;
}

/** Sets whether the net ports of an LED screen back each other up. */
export function PortBackup({ device, screen, obstacle }: PortBackupProps) {
  const formatMessage = useFormatMessage();
  const hasPairs = useHasPairs(device, screen.guid);
  const panel = useRef<{ form: NetBackupForm }>(null);
  const [isSending, setSending] = useState(false);

  /** Gives what the device has stored, or nothing once another device has come in its place. */
  function readStored(): NetBackupValues | undefined {
    const state = useSwitcherStore.getState();
    const newest = state.device?.sn === device.sn && state.screens.find(({ guid }) => guid === screen.guid);
    return newest ? toFormValues(newest) : undefined;
  }

  async function send(values: NetBackupValues): Promise<void> {
    // Values that were only shown are not sent. The panel tells of these too.
    const before = readStored();
    if (!before || isEqual(values, before)) return;
    setSending(true);
    const { cabinetNetBackup: enableType, cabinetNetBackupValidate: verify } = values;
    const { screenId } = screen;
    const netportBackup = { enableType, verify: Number(verify) };
    const body = { sn: device.sn, screenId, ...netportBackup };
    // The request has both fields, so a repetition would take back what another console has changed since.
    const refusal = await repeatChange(() => request('PUT vexhub/screen/netport-backup', { device, body }), {
      isStillMeant: () => isEqual(readStored(), before),
    });
    setSending(false);
    const stored = readStored();
    // A report may have told what the answer did not.
    const failure = isEqual(stored, values) ? undefined : refusal;
    if (failure) toast.error(describeRefusal(failure));
    if (!stored) return;
    if (failure) {
      panel.current?.form.setFieldsValue(stored);
      doubt('screens');
    }
    // What was reported meanwhile is newer than the answer.
    else if (isEqual(stored, before)) {
      changeSection('screens', (old) =>
        changeNamed(old, 'screenId', [{ screenId }], (one) => ({ ...one, netportBackup })),
      );
    }
  }

  return (
    <div id="led-cabinet-attr">
      <CabinetNetBackupPanel
        refInstance={panel}
        initialValues={toFormValues(screen)}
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
      {screen.snList.length > 1 && <p className="quiet">{formatMessage({ id: 'mini-backup-own-ports' })}</p>}
    </div>
  );
}
