import { tellRefusal } from '../api/changes/tellRefusal';
import { deviceManager } from '../device/core/DeviceManager';
import { type BackupChange, saveSourceBackup } from '../device/settings/changeSourceBackup';
import {
  changeFamily,
  getRoleOnAir,
  isSamePair,
  putOnAir,
  SourceBackupRole as Role,
} from '../device/sources/backupPairRules';
import { describeBackupRefusal } from '../device/sources/describeBackupRefusal';
import { getSourceName } from '../device/sources/sourceName';
import { ReplyCode } from '../foundation/enums/replyCodes';
import { OnOff } from '../foundation/enums/screen';
import { LINKED_SOURCE_TYPE } from '../foundation/enums/source';
import { logger } from '../foundation/logging/logger';
import { DeviceStoreKey } from '../foundation/stores/deviceStoreKey';
import { getSourceBackup, readDeviceInterfaceList } from '../foundation/stores/readDeviceSections';
import type { SourceBackupRecord, SourceBackupSetting } from '../foundation/types/sourceBackup';
import type { ConsoleWorkerBridge } from '../worker/ConsoleWorkerBridge';
import { type NamedSource, WorkerMessageType } from '../worker/protocol';
import { describeKeyFailure } from './handleWorkerMessages';
import { readKeySourceType } from './keySourceType';

/** Serves the keys that switch a backup pair to its other source. Gives the function that ends it. */
export const serveBackupKeys = (bridge: ConsoleWorkerBridge): (() => void) =>
  bridge.listen((message) => {
    if (message.type === WorkerMessageType.BackupKey) void switchPairOf(message.payload);
  });

/** Switches the pair of a source. Quick presses of one key each build on the result of the one before. */
async function switchPairOf(source: NamedSource): Promise<void> {
  const { deviceSN: sn } = source;
  const findIn = (told?: SourceBackupSetting) => findPair(told?.backup ?? [], source);
  const setting = getSourceBackup(sn);
  const pair = setting?.enable === OnOff.on && findIn(setting);
  if (!pair) return;
  const { primarySourceId: id, primarySourceType: type } = pair;
  const role = deviceManager.readTurned(sn, DeviceStoreKey.sourceBackup, `${type} ${id}`, (told) =>
    getRoleOnAir(findIn(told?.sourceBackup) ?? pair),
  );
  const change = switchTo(pair, role === Role.backup ? Role.main : Role.backup, sn);
  const failure = await saveSourceBackup(sn, change);
  const wanted = `输入源热备换源下发参数：${JSON.stringify(change(setting).backup)}`;
  logger.info(`${wanted},输入源热备换源响应结果：${JSON.stringify(failure ?? { code: ReplyCode.success })}`);
  if (!failure) return;
  const name = getSourceName(readDeviceInterfaceList(sn), id, type) || undefined;
  const reason = describeKeyFailure(describeBackupRefusal(failure), { actionId: 'func-name-source-backup', name });
  tellRefusal('', failure, reason);
}

/**
 * Finds the pair of a source. A linked source has a type that only the desk uses. Where an input and a crop have its
 * id, the input from which it is cut tells them apart.
 */
function findPair(pairs: readonly SourceBackupRecord[], source: NamedSource): SourceBackupRecord | undefined {
  const ofId = pairs.filter(({ primarySourceId }) => primarySourceId === source.id);
  const findOfType = (type: number) => ofId.find(({ primarySourceType }) => primarySourceType === type);
  return source.type === LINKED_SOURCE_TYPE
    ? (findOfType(readKeySourceType(source)) ?? ofId[0])
    : findOfType(source.type);
}

/** Switches a pair to one of its sources. It stays on air, because the main source is no longer preferred. */
const switchTo =
  (pair: SourceBackupRecord, role: Role, deviceSN: string): BackupChange =>
  (setting) => ({
    ...setting,
    backup: changeFamily(setting.backup, pair, (row) => ({
      ...putOnAir(row, role),
      primaryFirst: OnOff.off,
      // Only the pair whose key was pressed also names its device.
      ...(isSamePair(row, pair) && { deviceSN }),
    })),
  });
