import { type Failure, failedReply, isSuccess } from '../../api/client/serviceReply';
import {
  changeFamily,
  getRoleOnAir,
  isSamePair,
  putOnAir,
  SourceBackupRole as Role,
} from '../../device/sources/backupPairRules';
import { type DroppedSource, sourceTypeOf } from '../../device/sources/layerSource';
import { type BackupChange, REPORT_WAIT_MS, SourceBackupQueue } from '../../device/sources/SourceBackupQueue';
import { getSourceName } from '../../device/sources/sourceName';
import { InputCommandCode } from '../../foundation/enums/commands';
import { OnOff } from '../../foundation/enums/screen';
import { LINKED_SOURCE_TYPE } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { SourceBackupRecord, SourceBackupSetting } from '../../foundation/types/sourceBackup';
import type { BizDataModel } from '../businessModel';
import { CommandBase } from '../commandBase';
import type { WebWorkerFetch } from '../httpClient';
import { type KeyCommand, WorkerMessageType } from '../protocol';
import { findParentInput } from './keySources';

/** Runs the keys with which an operator switches a backup pair to its other source. */
export class InputCommand extends CommandBase {
  /** The queues by serial number. The pairs of one device must never be sent to another one. */
  private readonly queues = new Map<string, SourceBackupQueue>();

  constructor(model: BizDataModel, webFetch: WebWorkerFetch) {
    super('输入源', model, webFetch);
    this.commandEvents = { [InputCommandCode.backupSwitch]: (key) => this.backupSwitch(key) };
  }

  private async backupSwitch({ payload }: KeyCommand): Promise<void> {
    const { id, type, deviceSN: sn, parentId } = payload ?? {};
    if (!sn || this.getSourceBackupData(sn)?.enable !== OnOff.on) return;
    const queue = this.getQueue(sn);
    // Quick presses of one key are handled in turn, so each builds on the result of the one before.
    const source = { id: Number(id), type: Number(type), deviceSN: sn, parentId: parentId as number | undefined };
    const pair = findPair(queue.readAhead()?.backup ?? [], {
      ...source,
      parentId: findParentInput(this.model, source),
    });
    if (!pair) return;
    const role = getRoleOnAir(pair) === Role.backup ? Role.main : Role.backup;
    const failure = await queue.save(switchPair(pair, role, sn));
    if (!failure) return;
    const subject = { actionId: 'func-name-source-backup', name: this.getSourceName(sn, pair) } as const;
    this.model.postToPage({ type: WorkerMessageType.KeyFailed, payload: failure, subject });
  }

  private getSourceBackupData(sn: string): SourceBackupSetting | undefined {
    return this.model.deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.sourceBackup)?.sourceBackup;
  }

  private getQueue(sn: string): SourceBackupQueue {
    const known = this.queues.get(sn);
    if (known) return known;
    let report: ReturnType<InputCommand['listenForReport']> | undefined;
    const queue = new SourceBackupQueue({
      read: () => this.getSourceBackupData(sn),
      send: async (setting) => {
        report = this.listenForReport(sn, setting);
        const failure = await this.sendBackupSwitchReq(sn, setting).catch(
          // Without an answer, the device may have switched all the same.
          (): Failure => ({ ...failedReply(), isInDoubt: true }),
        );
        if (failure && !failure.isInDoubt) report.stop();
        return failure;
      },
      untilTold: async () => {
        if (!(await report?.isHeard()))
          this.model.postToPage({ type: WorkerMessageType.BackupUnheard, payload: { sn } });
      },
    });
    this.queues.set(sn, queue);
    return queue;
  }

  private async sendBackupSwitchReq(sn: string, sourceBackup: SourceBackupSetting): Promise<Failure | undefined> {
    const { data } = await this.webFetch.fetch('PUT system/ctrl/source-backup', { sn, body: { sourceBackup } });
    const sent = `输入源热备换源下发参数：${JSON.stringify(sourceBackup.backup)}`;
    this.appLogger('info', `${sent},输入源热备换源响应结果：${JSON.stringify(data)}`);
    if (isSuccess(data)) return undefined;
    return data.code ? data : failedReply();
  }

  /**
   * Listens for the report of a new setting, which mostly comes before the reply. A report about an earlier key does not
   * count.
   */
  private listenForReport(sn: string, { backup }: SourceBackupSetting) {
    const isTold = () => {
      const told = this.getSourceBackupData(sn)?.backup ?? [];
      const isAs = (row: SourceBackupRecord, asked: SourceBackupRecord) =>
        row.usingSourceId === asked.usingSourceId && row.usingSourceType === asked.usingSourceType;
      // Without an id, the device was left to choose.
      return backup.every((asked, place) => !asked.usingSourceId || (told[place] && isAs(told[place], asked)));
    };
    let stop = () => {};
    const heard = new Promise<boolean>((resolve) => {
      stop = this.model.deviceManager.watchSection(DeviceStoreKey.sourceBackup, (reporter) => {
        if (reporter === sn && isTold()) resolve(true);
      });
    });
    const giveUpLater = () => new Promise<boolean>((resolve) => setTimeout(resolve, REPORT_WAIT_MS, false));
    return { stop, isHeard: () => Promise.race([heard, giveUpLater()]).finally(stop) };
  }

  private getSourceName(sn: string, { primarySourceId, primarySourceType }: SourceBackupRecord): string | undefined {
    const interfaces = this.model.deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.interfaceList) ?? [];
    return getSourceName(interfaces, primarySourceId, primarySourceType) || undefined;
  }
}

/**
 * Finds the pair of a source. A linked source has a type that only the desk uses. Where an input and a crop have its
 * id, the input from which it is cut tells them apart.
 */
function findPair(pairs: readonly SourceBackupRecord[], source: DroppedSource): SourceBackupRecord | undefined {
  const ofId = pairs.filter(({ primarySourceId }) => primarySourceId === source.id);
  const findOfType = (type: number) => ofId.find(({ primarySourceType }) => primarySourceType === type);
  return source.type === LINKED_SOURCE_TYPE ? (findOfType(sourceTypeOf(source)) ?? ofId[0]) : findOfType(source.type);
}

/** Switches a pair to one of its sources. It stays on air, because the main source is no longer preferred. */
const switchPair =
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
