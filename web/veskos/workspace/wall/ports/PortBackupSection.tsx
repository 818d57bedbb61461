import { Select } from 'antd';
import { FoldingSection } from '../../../../kit/form/SettingSection';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { NetportBackupMode } from '../../../foundation/enums/ports';
import { OnOff } from '../../../foundation/enums/screen';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import type { OpenWall } from '../page/useOpenWall';
import {
  buildNetportBackupPairs,
  dualCardsAtom,
  findDualCardBackupCandidates,
  readPortBackup,
  setPortBackup,
} from './netportBackup';

const NONE = -1;
/** The value of a select that shows nothing as chosen. Without any, it would go on showing a choice that was refused. */
const UNKNOWN = null;

/** The section that says which ports stand by for others, and which device for this one. */
export function PortBackupSection({ wall }: { wall: OpenWall }) {
  const { sn, shares, obstacle } = wall;
  const formatMessage = useFormatMessage();
  const devices = useDeviceListStore(({ deviceList }) => deviceList);
  const dualCard = useAtomValue(dualCardsAtom).get(sn);
  const ports = shares[0]?.netPortList ?? [];
  const { mode, pairs } = readPortBackup(sn, ports);
  const candidates = findDualCardBackupCandidates(devices, sn);
  // The partner is listed while it is away too, so that it can be given up.
  const partners = devices.filter((device) => candidates.includes(device) || device.sn === dualCard?.sn);
  // Dual-card backup takes a second device of the same kind. Without one there is nothing to choose.
  const supportDualRvcardsBackup = partners.length > 0 || Boolean(dualCard?.sn);
  const standby = ports.filter(({ backupState }) => backupState === OnOff.on);
  const isFree = standby.length > 0 && mode === undefined;
  const numberOf = (id: number) => (ports.find(({ netportID }) => netportID === id)?.netportIndex ?? 0) + 1;
  // If another console has made the pairs, only the ports that stand by are known.
  const freePairs =
    pairs.map((one) => `${numberOf(one.masterNetportId)}-${numberOf(one.backupNetportId)}`).join(', ') ||
    `${formatMessage({ id: 'wall-port-standby' })} ${standby.map(({ netportIndex }) => netportIndex + 1).join(', ')}`;

  return (
    <FoldingSection titleId="wall-port-backup">
      <Select
        className="port-backup"
        aria-label={formatMessage({ id: 'wall-port-backup' })}
        disabled={Boolean(obstacle)}
        title={obstacle}
        style={{ width: '100%' }}
        value={isFree ? UNKNOWN : (mode ?? NONE)}
        placeholder={isFree ? freePairs : undefined}
        options={[
          { value: NONE, label: formatMessage({ id: 'wall-backup-free' }) },
          { value: NetportBackupMode.port, label: formatMessage({ id: 'wall-backup-halves' }) },
          { value: NetportBackupMode.adjacent, label: formatMessage({ id: 'wall-backup-neighbours' }) },
        ]}
        onChange={(chosen) => void setPortBackup(sn, { pairs: buildNetportBackupPairs(ports, chosen ?? undefined) })}
      />
      <p className="quiet">{formatMessage({ id: 'wall-backup-drag' })}</p>
      {supportDualRvcardsBackup && (
        <div className="fenn-field-row dual-card">
          <span className="fenn-field-label">{formatMessage({ id: 'wall-dual-card' })}</span>
          <Select
            aria-label={formatMessage({ id: 'wall-dual-card-partner' })}
            disabled={Boolean(obstacle)}
            style={{ width: '100%' }}
            // A partner that was chosen elsewhere is not known here. So none is shown as chosen, and it can be given up.
            value={dualCard?.sn ?? UNKNOWN}
            placeholder={formatMessage({ id: 'wall-backup-free' })}
            options={[
              { value: '', label: formatMessage({ id: 'wall-backup-free' }) },
              ...partners.map((device) => ({ value: device.sn, label: device.deviceName })),
            ]}
            onChange={(partner) =>
              void setPortBackup(sn, { dualCard: { enable: partner ? OnOff.on : OnOff.off, sn: partner ?? '' } })
            }
          />
        </div>
      )}
    </FoldingSection>
  );
}
