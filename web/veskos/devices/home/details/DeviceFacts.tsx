/*
 * Draws three groups of labelled facts about one device: its identity, its network and its health.
 * Each group reads its sections of the device's data, builds a list of pairs and hands it to
 * Facts, which drops the pairs without a value. The builders may therefore write undefined, null
 * or false for what is not known. Identity and network need the base record, while health works
 * with whichever sections are there. useWords gives the groups their texts, numbers and coloured
 * marks.
 */
import type { ReactNode } from 'react';
import { StateMark, type Tone } from '../../../../kit/controls/smallControls';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { getDeviceModelDisplayName } from '../../../api/stores/deviceModelName';
import { getBackupPartnerSn, isBackupPairConsistent } from '../../../device/project/backupPairs';
import { DeviceOccupant, DeviceWorkMode } from '../../../foundation/enums/device';
import { SelfTestState } from '../../../foundation/enums/diagnostics';
import { LinkState } from '../../../foundation/enums/interface';
import { colon } from '../../../foundation/messages/colon';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import { useDeviceValue } from '../../../foundation/stores/useDeviceValue';
import type { DeviceRecord } from '../../../foundation/types/device';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { isFan } from '../../rearPanel/panelSockets';
import { listFailedChecks } from '../condition/cardStates';
import { describeGenlockStatus, useGenlockSummary } from '../condition/genlockSummary';

/**
 * A falsy value means that the device does not tell it, and the pair is dropped. The label is also
 * the React key of its row, so it has to be unique within a group.
 */
type Fact = [label: string, value: ReactNode];

/**
 * Partial, since not each mode needs a text. A mode without an entry gives undefined, and its row
 * is left out.
 */
const WORK_MODE_TEXTS: Readonly<Partial<Record<DeviceWorkMode, MessageId>>> = {
  [DeviceWorkMode.switch]: 'device-work-mode-switch',
  [DeviceWorkMode.splicer]: 'device-work-mode-splicer',
  [DeviceWorkMode.controller2in1]: 'device-work-mode--2in1-controller',
  [DeviceWorkMode.ByPass]: 'device-work-mode-2in1-bypass',
  [DeviceWorkMode.controller]: 'device-work-mode-controller',
  [DeviceWorkMode.photoelectricConversion]: 'device-work-mode-conversion',
};

export function IdentityFacts({ sn }: { sn: string }) {
  const { text } = useWords();
  const device = useDeviceSection(sn, DeviceStoreKey.baseInfo);
  // Stands after the hooks, which have to run in the same order at each drawing, whether the
  // record is there or not.
  if (!device) return null;
  const workMode = device.mode && WORK_MODE_TEXTS[device.mode.workMode];
  // The label names the partner and not this device: the master shows its backup device, and the
  // other one shows its primary device. A device without a pair also counts as not the master
  // here, but its row has no value and falls out.
  const isMaster = device.deviceBackup?.master.sn === sn;
  return (
    <Facts
      title={text('common-nav-device')}
      facts={[
        [text('device-colunms-mode'), getDeviceModelDisplayName(device)],
        [text('device-info-base-sn'), sn],
        [text('device-info-base-firmwareVersion'), device.version],
        [text('device-work-mode'), workMode && text(workMode)],
        [
          text(isMaster ? 'device-info-backup-backup-device' : 'device-info-backup-primary-device'),
          getBackupPartnerSn(device, sn) && <BackupPartner device={device} />,
        ],
      ]}
    />
  );
}

/** The other device of a backup pair, which takes over when this one fails, or for which this one takes over. */
function BackupPartner({ device }: { device: DeviceRecord }) {
  const formatMessage = useFormatMessage();
  const { sn, deviceBackup } = device;
  const partnerSn = getBackupPartnerSn(device, sn);
  // The partner's serial number is shown as long as its record or its name is not there.
  const name = useDeviceValue(partnerSn, DeviceStoreKey.baseInfo, (partner) => partner?.deviceName) ?? partnerSn;
  // Master and first slave are both taken from this device's own record, whichever of the two it
  // is, and are checked against the project's device list. Further slaves are not looked at.
  const isConsistent = useDeviceListStore(({ deviceList }) =>
    isBackupPairConsistent({
      projectDeviceList: deviceList,
      device,
      masterSn: deviceBackup?.master.sn ?? '',
      slaveSn: deviceBackup?.slave[0]?.sn ?? '',
    }),
  );
  if (isConsistent) return name;
  // The warning contains the name, so it takes the place of the plain name. It is repeated as a
  // tooltip because the cell cuts long text.
  const warning = formatMessage({ id: 'device-backup-disagrees' }, { name });
  return (
    <StateMark tone="attention" title={warning}>
      {warning}
    </StateMark>
  );
}

export function NetworkFacts({ sn }: { sn: string }) {
  const { text, mark, number } = useWords();
  const device = useDeviceSection(sn, DeviceStoreKey.baseInfo);
  if (!device) return null;
  // Two ports are numbered 1 and 2, and a single port has the bare label. Any state other than
  // normalLink reads as no link, in the quiet tone. A record without ports adds no rows.
  const ports = (device.network ?? []).map(
    ({ linkState }, place, all): Fact => [
      number('monitor-log-network-port', place, all),
      linkState === LinkState.normalLink ? mark('good', 'monitor-linked') : mark('quiet', 'monitor-no-link'),
    ],
  );
  return (
    <Facts
      title={text('device-home-network')}
      facts={[[text('device-colunms-ip'), device.ip], [text('device-info-base-mac'), device.mac], ...ports]}
    />
  );
}

export function HealthFacts({ sn }: { sn: string }) {
  const { text, mark, number } = useWords();
  const lock = useDeviceSection(sn, DeviceStoreKey.deviceOccupyStatus);
  const check = useDeviceSection(sn, DeviceStoreKey.selfCheckInfo);
  // If any level of the monitoring data is missing, the list is empty and the power rows vanish,
  // rather than reporting a fault.
  const powers = useDeviceSection(sn, DeviceStoreKey.deviceMonitorInfo)?.monitorStatus?.powers ?? [];
  const sync = useGenlockSummary(sn);
  // Without a summary there is no state, and the row of the genlock is left out.
  const syncState = sync && describeGenlockStatus(sync.genlock.type, sync.genlockStatus);
  // Empty both when no check failed and when there is no result yet. The row below therefore asks
  // for check first, so that a missing result is not shown as a good one.
  const failed = listFailedChecks(check)
    .map(({ name }) => name)
    .join(', ');

  // Numbers the parts by their place in the list it is given, not by their own index. The list has
  // to be split by kind beforehand.
  const toFacts = (labelId: MessageId, parts: typeof powers) =>
    parts.map(({ iSignal, voltage }, place, all): Fact => {
      // Only the normal value is good; any other, a missing one included, is shown as abnormal.
      const state = voltage === SelfTestState.normal ? mark('good', 'normal-load') : mark('error', 'abnormal-load');
      // The signal goes before the voltage: a part without a signal reads as not linked, whatever
      // its voltage says.
      return [number(labelId, place, all), iSignal ? state : mark('attention', 'monitor-no-link')];
    });
  // Splitting first lets each kind count from 1. Two supplies and one fan give two numbered rows
  // and one without a number.
  const supplies = powers.filter((part) => !isFan(part));
  const isHeld = lock?.status === DeviceOccupant.XServer;
  return (
    <Facts
      title={text('device-inspection-status')}
      facts={[
        [
          text('device-home-other-controller'),
          lock && (isHeld ? mark('attention', 'device-home-held') : mark('good', 'device-home-not-held')),
        ],
        [
          text('device-inspection'),
          check && (failed ? mark('error', 'abnormal-load', failed) : mark('good', 'normal-load')),
        ],
        [text('device-info-genlock-title'), syncState && mark(syncState.tone, syncState.textId)],
        ...toFacts('device-power', supplies),
        ...toFacts('device-power-fan', powers.filter(isFan)),
      ]}
    />
  );
}

/** A group of facts. What the device does not tell is left out. */
function Facts({ title, facts }: { title: string; facts: Fact[] }) {
  // Tests for truth, so 0 and an empty text are dropped along with undefined, null and false. If
  // nothing remains, the title goes too.
  const known = facts.filter(([, value]) => value);
  if (known.length === 0) return null;
  return (
    <section className="tile">
      <h2 className="group-title">{title}</h2>
      <dl>
        {known.map(([label, value]) => (
          <div key={label}>
            <dt>{label}</dt>
            <dd className="ellipsis">{value}</dd>
          </div>
        ))}
      </dl>
    </section>
  );
}

/**
 * Calls a hook itself, so components have to call it before any early return.
 */
function useWords() {
  const formatMessage = useFormatMessage();
  const text = (id: MessageId) => formatMessage({ id });
  return {
    text,
    /** Names a part with its number. If there is only one of a kind, it needs none. */
    number: (id: MessageId, place: number, all: readonly unknown[]) =>
      all.length > 1 ? `${text(id)} ${place + 1}` : text(id),
    // The detail is added after a colon and is also the tooltip, as a long list of failed checks
    // is cut off in its cell. Without a detail there is no tooltip.
    mark: (tone: Tone, id: MessageId, detail?: string) => (
      <StateMark tone={tone} title={detail}>
        {detail ? `${text(id)}${colon()}${detail}` : text(id)}
      </StateMark>
    ),
  };
}
