/*
 * Checks which inputs and crops receive a backup pair, and that the records passed in stay
 * unchanged.
 */
import { expect, it } from 'vitest';
import { SourceBackupSwitchMode } from '../../foundation/enums/interface';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { BackupSourceType, SourceBackupRecord } from '../../foundation/types/sourceBackup';
import { attachSourceBackupData } from './sourceBackupData';

/**
 * Source 1 is the main one and source 2 its backup, both of the given type.
 */
const pair = (id: number, type: BackupSourceType): SourceBackupRecord => ({
  id,
  primarySourceId: 1,
  primarySourceType: type,
  backupSourceId: 2,
  backupSourceType: type,
  usingSourceId: 1,
  usingSourceType: type,
  switchMode: SourceBackupSwitchMode.auto,
  primaryFirst: OnOff.off,
});

/**
 * The crop has the same id as its input, so only the source type can tell them apart.
 */
const input = (id: number) => ({ interfaceId: id, crops: [{ cropId: id }] }) as InterfaceRecord;

it('marks a main input and both crops of a pair', () => {
  const interfaces = [input(1), input(2), input(3)];
  // The copy must be taken before the call, or a change to the records would go unnoticed.
  const before = structuredClone(interfaces);
  // Input 2 is only the backup in pair 7 and gets nothing, while crop 2 gets pair 8 as its backup.
  const marked = attachSourceBackupData(interfaces, [pair(7, LayerSourceType.input), pair(8, LayerSourceType.crop)]);
  expect(marked.map(({ backupData, crops }) => [backupData?.id, crops[0]?.backupData?.id])).toEqual([
    [7, 8],
    [undefined, 8],
    [undefined, undefined],
  ]);
  expect(interfaces).toEqual(before);
});
