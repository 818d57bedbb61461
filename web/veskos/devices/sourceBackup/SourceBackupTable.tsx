import { Radio } from 'antd';
import { KitIcon } from '../../../kit/controls/iconFont';
import type { BackupChange } from '../../device/settings/changeSourceBackup';
import { getRoleOnAir, SourceBackupRole as Role } from '../../device/sources/backupPairRules';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { SourceBackupSwitchMode } from '../../foundation/enums/interface';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceLiveBkgSourceList } from '../../foundation/stores/readDeviceSections';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { SourceBackupRecord as Pair } from '../../foundation/types/sourceBackup';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PopupMenu } from '../../foundation/ui/PopupMenu';
import { isSourceShownIn } from '../../inputs/sources/sourceUse';
import { type BackupSource, chooseOnAir, isComplete, preferMain, removePair, switchAutomatically } from './pairChanges';
import { pairCrops, putCropRows } from './pairCrops';
import type { BackupFeatures, BackupQuestion } from './SourceBackupPanel';
import { SourceLabel } from './SourceLabel';
import { SourcePicker } from './SourcePicker';
import { findSourceChoice, listCropChoices, listLostPairs, listSourceChoices, type PairBranch } from './sourceChoices';

export interface ChosenSource {
  pair: Pair;
  role: Role;
  source: BackupSource;
  hasCropRows: boolean;
}

interface TableProps {
  sn: string;
  features: BackupFeatures;
  /** The inputs that can be paired. */
  inputs: readonly InterfaceRecord[];
  /** All pairs of the device, also those that are not shown. */
  rows: readonly Pair[];
  branches: readonly PairBranch[];
  /** A new pair that still lacks a source. */
  draft: Pair | undefined;
  /** Why nothing can be changed now. */
  obstacle: string | undefined;
  onChange(change: BackupChange): void;
  ask(question: BackupQuestion): void;
  /** Makes a change that brings back the main source, after a question if the audience sees that. */
  returnToMain(question: BackupQuestion): void;
  onSource(chosen: ChosenSource): void;
  onDraft(draft: Pair | undefined): void;
}

export function SourceBackupTable(props: TableProps) {
  const { branches, draft } = props;
  const formatMessage = useFormatMessage();
  const shown = draft ? [...branches, { pair: draft, crops: [] }] : branches;
  return (
    <table aria-label={formatMessage({ id: 'input-backup-manage' })}>
      {shown.flatMap(({ pair, crops }) => [
        <Row key={keyOf(pair)} {...props} row={pair} crops={crops} />,
        ...crops.map((row) => <Row key={keyOf(row)} {...props} row={row} pair={pair} crops={[]} />),
      ])}
    </table>
  );
}

const keyOf = ({ id, primarySourceId, primarySourceType }: Pair) => id ?? `${primarySourceType}-${primarySourceId}`;

interface RowProps extends TableProps {
  row: Pair;
  /** The pair above a crop row. */
  pair?: Pair;
  crops: readonly Pair[];
}

/**
 * A row of the table. Its two sources stand one below the other, since the panel is too narrow for both names side by
 * side.
 */
function Row(props: RowProps) {
  const { row, pair } = props;
  return (
    <tbody data-pair={keyOf(row)} data-crop={pair !== undefined}>
      <tr>
        <SourceCell {...props} role={Role.main} />
        <td rowSpan={2}>
          <RowMenu {...props} />
        </td>
      </tr>
      <tr>
        <SourceCell {...props} role={Role.backup} />
      </tr>
    </tbody>
  );
}

function SourceCell({ role, ...props }: RowProps & { role: Role }) {
  const { sn, row, pair, crops, features, inputs, rows, branches, draft, obstacle, onChange, onSource } = props;
  const formatMessage = useFormatMessage();
  const interfaces = useDeviceSection(sn, DeviceStoreKey.interfaceList) ?? [];
  const isMain = role === Role.main;
  const [sourceId, sourceType] = isMain
    ? [row.primarySourceId, row.primarySourceType]
    : [row.backupSourceId, row.backupSourceType];
  const isShown = useDeviceValue(sn, DeviceStoreKey.layerList, (layers) =>
    isSourceShownIn(RegionFlag.PGM, { sourceId, sourceType }, layers, readDeviceLiveBkgSourceList(sn)),
  );
  const isInUse = isComplete(row) && getRoleOnAir(row) === role;
  const current = findSourceChoice(sourceId, sourceType, inputs) ?? findSourceChoice(sourceId, sourceType, interfaces);
  const label = formatMessage({ id: isMain ? 'main-source' : 'backup-source' });
  const allRows = draft ? [...rows, draft] : rows;
  const { mayMixCapacities } = features;
  return (
    <>
      <th scope="row">
        {label}
        {isShown && <mark className="tag programme">PGM</mark>}
      </th>
      <td data-in-use={isInUse}>
        {!pair && features.canSwitchByHand && (
          <Radio
            name={`on-air-${keyOf(row)}`}
            aria-label={formatMessage({ id: 'input-backup-put-on-air' }, { name: current?.source.name ?? label })}
            title={obstacle}
            checked={isInUse}
            disabled={obstacle !== undefined || !isComplete(row)}
            onChange={() => onChange(chooseOnAir(row, role))}
          />
        )}
        {pair && isMain ? (
          current && <SourceLabel name={current.source.name} state={current.state} isLinked={current.isLinked} />
        ) : (
          <SourcePicker
            label={label}
            current={current}
            obstacle={obstacle}
            hasCapacityTip={!pair && !mayMixCapacities}
            listChoices={() =>
              pair
                ? listCropChoices(pair, interfaces)
                : listSourceChoices({
                    pair: row,
                    role,
                    rows: allRows,
                    lost: listLostPairs(rows, branches),
                    inputs,
                    mayMixCapacities,
                  })
            }
            onChoose={({ source }) => onSource({ pair: row, role, source, hasCropRows: crops.length > 0 })}
          />
        )}
      </td>
    </>
  );
}

/** The menu with what else can be done with a pair or a crop row. */
function RowMenu(props: RowProps) {
  const { sn, row, pair, features, rows, draft, obstacle, onChange, ask, returnToMain, onDraft } = props;
  const formatMessage = useFormatMessage();
  const interfaces = useDeviceSection(sn, DeviceStoreKey.interfaceList) ?? [];
  const isDraft = row === draft;
  const isAutomatic = row.switchMode === SourceBackupSwitchMode.auto;
  const cropPairs = pairCrops(row, rows, interfaces, features.mayShareCrops);

  /** Saves a change of the mode. That of a new pair is sent only once the pair is complete. */
  const change = (made: BackupChange) => {
    if (!isDraft) return onChange(made);
    const [changed = row] = made({ enable: OnOff.on, backup: [row] }).backup;
    onDraft({ ...changed, switchMode: row.switchMode });
  };
  const choice = (key: string, isOn: boolean) => ({
    key,
    role: 'menuitemcheckbox',
    'aria-checked': isOn,
    extra: isOn && <KitIcon type="icon-check-line" />,
  });
  const items = [
    features.canPreferMain && {
      ...choice('main-first', row.primaryFirst === OnOff.on),
      label: formatMessage({ id: 'main-source-first' }),
      disabled: !isAutomatic,
      onClick: () => change(preferMain(row, row.primaryFirst !== OnOff.on)),
    },
    features.canSwitchByHand && {
      ...choice('auto', isAutomatic),
      label: formatMessage({ id: 'auto-backup-mode' }),
      onClick: () => {
        const made = switchAutomatically(row, !isAutomatic);
        if (isDraft || !isAutomatic) change(made);
        else returnToMain({ textId: 'input-backup-manual', change: made, affected: [row] });
      },
    },
    !pair && {
      key: 'crops',
      label: formatMessage({ id: 'input-auto-backup' }),
      title: cropPairs.rows.length > 0 ? undefined : formatMessage({ id: 'input-auto-backup-none' }),
      disabled: cropPairs.rows.length === 0,
      onClick: () => {
        const made = putCropRows(cropPairs.rows);
        const { replaced } = cropPairs;
        if (replaced.length === 0) onChange(made);
        else ask({ textId: 'input-auto-backup-confirm', change: made, affected: replaced });
      },
    },
    {
      key: 'delete',
      label: formatMessage({ id: 'delete' }),
      danger: true,
      onClick: () => {
        if (isDraft) onDraft(undefined);
        else ask({ textId: 'device-input-back-del-tips', change: removePair(row), affected: [row] });
      },
    },
  ].filter((item) => item !== false);
  const name = findSourceChoice(row.primarySourceId, row.primarySourceType, interfaces)?.source.name ?? '';
  return (
    <PopupMenu items={items} placement="bottomRight">
      <IconButton
        size="small"
        icon="icon-more"
        label={formatMessage({ id: 'source-library-more' }, { name })}
        title={obstacle}
        disabled={obstacle !== undefined}
      />
    </PopupMenu>
  );
}
