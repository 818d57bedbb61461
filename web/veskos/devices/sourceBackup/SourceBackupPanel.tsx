import { Alert, Checkbox } from 'antd';
import { useMemo, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { CustomSwitch } from '../../../kit/controls/smallControls';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { useSourceBackupData } from '../../device/hooks/useSourceBackupData';
import { type BackupChange, changeSourceBackup, saveSourceBackup } from '../../device/settings/changeSourceBackup';
import { useDeviceObstacle } from '../../device/settings/useDeviceObstacle';
import { getRoleOnAir, isCropRowOf, isSamePair, SourceBackupRole as Role } from '../../device/sources/backupPairRules';
import { describeBackupRefusal } from '../../device/sources/describeBackupRefusal';
import { getSourceName } from '../../device/sources/sourceName';
import type { Description } from '../../device/utils/xml/readers';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import {
  readDeviceBaseInfo,
  readDeviceInterfaceList,
  readDeviceLayerList,
  readDeviceLiveBkgSourceList,
} from '../../foundation/stores/readDeviceSections';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { SourceBackupRecord as Pair } from '../../foundation/types/sourceBackup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { isSourceShownIn } from '../../inputs/sources/sourceUse';
import { AttributePanel } from '../attributes/AttributePanel';
import {
  addPair,
  createPair,
  displacePairs,
  isComplete,
  letDeviceChoose,
  preferMainEverywhere,
  removeAllPairs,
  replaceSource,
  setEnabled,
  withSource,
} from './pairChanges';
import { type ChosenSource, SourceBackupTable } from './SourceBackupTable';
import { canHavePair, listLostPairs, listPairableInputs, toPairTree } from './sourceChoices';
import './sourceBackup.css';

/** The abilities of a device in the matter of backup pairs. */
export interface BackupFeatures {
  /** Whether the operator can put either source on air. */
  canSwitchByHand: boolean;
  canPreferMain: boolean;
  /** Whether a source and its backup may differ in capacity. */
  mayMixCapacities: boolean;
  /** Whether one crop may be the backup of several. */
  mayShareCrops: boolean;
}

function readBackupFeatures(description: Description): BackupFeatures {
  const feature = description?.feature()?.child('SourceBackup');
  return {
    canSwitchByHand: feature?.number('ManualSwitch') !== 0,
    canPreferMain: (feature?.number('PrimaryFirst') ?? 1) === 1,
    mayMixCapacities: feature?.number('CapacityRule') === 1,
    mayShareCrops: feature?.number('CropSharing') === 1,
  };
}

/** A change that the operator has to confirm. */
export interface BackupQuestion {
  textId: MessageId;
  change: BackupChange;
  /** The rows whose source on air may change by this. Their crop rows follow. */
  affected: readonly Pair[];
}

/** Names the backups that the programme shows at present. */
const nameBackupsOnAir = (sn: string, rows: readonly Pair[]): string =>
  rows
    .filter((row) => getRoleOnAir(row) === Role.backup)
    .map(({ backupSourceId: sourceId, backupSourceType: sourceType }) => ({ sourceId, sourceType }))
    .filter((source) =>
      isSourceShownIn(RegionFlag.PGM, source, readDeviceLayerList(sn), readDeviceLiveBkgSourceList(sn)),
    )
    .map(({ sourceId, sourceType }) => getSourceName(readDeviceInterfaceList(sn), sourceId, sourceType))
    .join(', ');

/** The panel with the backup pairs of a device, which say which source takes over when another one fails. */
export function SourceBackupPanel({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const { sourceBackupData: setting } = useSourceBackupData(sn);
  const device = useDeviceSection(sn, DeviceStoreKey.baseInfo);
  const deviceObstacle = useDeviceObstacle(sn);
  const interfaces = useDeviceSection(sn, DeviceStoreKey.interfaceList);
  const cards = useDeviceSection(sn, DeviceStoreKey.subcardList);
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const features = useMemo(() => readBackupFeatures(description), [description]);
  /** A new pair, until both of its sources are chosen. */
  const [draft, setDraft] = useState<Pair>();
  // A device may have taken the pair, though its answer was lost and the form was filled again.
  if (draft && setting?.backup.some((row) => isSamePair(row, draft))) setDraft(undefined);
  const [question, ask] = useState<BackupQuestion>();

  // The list is built from the interfaces and cards of the device, so it is renewed with them.
  const inputs = useMemo(() => listPairableInputs(device), [device, interfaces, cards]);
  const branches = useMemo(
    () => toPairTree(setting?.backup ?? [], interfaces ?? [], cards ?? []),
    [setting, interfaces, cards],
  );

  const title = formatMessage({ id: 'input-backup-manage' });
  if (!setting) {
    return (
      <AttributePanel title={title}>
        <p className="no-rows">{formatMessage({ id: 'device-home-loading' })}</p>
      </AttributePanel>
    );
  }

  const isOn = setting.enable === OnOff.on;
  const lacksInputs = !isOn && !canHavePair(inputs, features.mayMixCapacities);
  const switchObstacle = deviceObstacle ?? (lacksInputs ? 'disable-open-source-backup' : undefined);
  const rowObstacle = deviceObstacle ?? (isOn ? undefined : 'input-backup-off');
  const [switchReason, obstacle] = [switchObstacle, rowObstacle].map((id) => id && formatMessage({ id }));
  const change = (made: BackupChange) => changeSourceBackup(sn, made);

  // Settles a change. It may be made long after this view was drawn, and a signal may have gone by then.
  const settle = (changed: Pair) => letDeviceChoose(changed, listPairableInputs(readDeviceBaseInfo(sn)));

  const lost = listLostPairs(setting.backup, branches);

  async function putSource({ pair, role, source, hasCropRows }: ChosenSource): Promise<void> {
    if (draft && isSamePair(pair, draft)) {
      const next = settle(withSource(draft, role, source));
      setDraft(isComplete(next) ? undefined : next);
      if (!isComplete(next)) return;
      const main = { id: next.primarySourceId, type: next.primarySourceType };
      // A refused pair stays in the form, where it can be completed with another source.
      if (!(await change(displacePairs(lost, main, addPair(next))))) setDraft((newer) => newer ?? draft);
      return;
    }
    const replaced = replaceSource(pair, role, source, settle);
    const made = role === Role.main ? displacePairs(lost, source, replaced) : replaced;
    if (hasCropRows) ask({ textId: 'input-backup-change-source-confirm', change: made, affected: [pair] });
    else returnToMain({ textId: 'input-backup-change-source', change: made, affected: [pair] });
  }

  function preferMain(isPreferred: boolean): void {
    setDraft((unfinished) => unfinished && { ...unfinished, primaryFirst: isPreferred ? OnOff.on : OnOff.off });
    void change(preferMainEverywhere(isPreferred));
  }

  const removeEverything: BackupQuestion = {
    textId: 'delete-all-backup-confirm',
    change: removeAllPairs,
    affected: setting.backup,
  };
  const listFamily = (rows: readonly Pair[]) =>
    setting.backup.filter((row) => rows.some((asked) => isSamePair(row, asked) || isCropRowOf(row, asked)));

  /** Makes a change that takes backups off air, also for a source without a signal. Asks first if the audience sees that. */
  function returnToMain(wanted: BackupQuestion): void {
    if (nameBackupsOnAir(sn, listFamily(wanted.affected))) ask(wanted);
    else void change(wanted.change);
  }

  function enable(isNowOn: boolean): void {
    if (isNowOn) void change(setEnabled(true));
    else returnToMain({ textId: 'input-backup-end', change: setEnabled(false), affected: setting?.backup ?? [] });
  }

  // The pairs may have switched over since the question was asked.
  const onAir = nameBackupsOnAir(sn, listFamily(question?.affected ?? []));
  const switchLabel = formatMessage({ id: 'input-source-backup' });
  return (
    <AttributePanel title={title}>
      <div className="attribute-sections source-backup">
        <div className="fenn-field-row" title={switchReason}>
          <span className="fenn-field-label">{switchLabel}</span>
          <CustomSwitch
            size="small"
            aria-label={switchLabel}
            checked={isOn}
            disabled={switchObstacle !== undefined}
            onChange={enable}
          />
        </div>
        {features.canPreferMain && (
          <Checkbox
            title={obstacle ?? formatMessage({ id: 'main-source-first-tips' })}
            checked={setting.primaryFirst === OnOff.on}
            disabled={obstacle !== undefined}
            onChange={({ target }) => preferMain(target.checked)}
          >
            {formatMessage({ id: 'main-source-first' })}
          </Checkbox>
        )}
        {branches.length > 0 || draft ? (
          <SourceBackupTable
            sn={sn}
            features={features}
            inputs={inputs}
            draft={draft}
            obstacle={obstacle}
            ask={ask}
            returnToMain={returnToMain}
            rows={setting.backup}
            branches={branches}
            onChange={(made) => void change(made)}
            onSource={(chosen) => void putSource(chosen)}
            onDraft={setDraft}
          />
        ) : (
          <p className="no-rows">{formatMessage({ id: 'input-backup-table-empty' })}</p>
        )}
        <div className="source-backup-actions">
          <KitButton
            title={obstacle}
            disabled={obstacle !== undefined || draft !== undefined}
            onClick={() => setDraft(createPair(setting.primaryFirst))}
          >
            {formatMessage({ id: 'input-backup-add' })}
          </KitButton>
          <KitButton
            title={obstacle}
            disabled={obstacle !== undefined || setting.backup.length === 0}
            onClick={() => ask(removeEverything)}
          >
            {formatMessage({ id: 'delete-all' })}
          </KitButton>
        </div>
        <p className="source-backup-hint">{formatMessage({ id: 'device-attributes-none' })}</p>
      </div>
      {question && (
        <ActionDialog
          tip="infoTips"
          titleId="common-header-tips"
          okId="common-action-ok"
          isDangerous={onAir !== ''}
          explain={describeBackupRefusal}
          act={() => {
            if (question.change === removeAllPairs) setDraft(undefined);
            return saveSourceBackup(sn, question.change);
          }}
          onClose={() => ask(undefined)}
        >
          <p>{formatMessage({ id: question.textId })}</p>
          {onAir && (
            <Alert type="error" showIcon title={formatMessage({ id: 'input-backup-on-air' }, { names: onAir })} />
          )}
        </ActionDialog>
      )}
    </AttributePanel>
  );
}
