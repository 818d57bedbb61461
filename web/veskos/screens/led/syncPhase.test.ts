import { expect, test } from 'vitest';
import { GenlockSourceKind } from '../../foundation/enums/synchronisation';
import { changeSyncPhase, PhaseOffsetType, type SyncPhase, toSyncPhase } from './syncPhase';

const LIMITS = { pixel: { min: 0, max: 2199, limit: 2199 }, lineCount: { max: 1124 } };
const { genlock, internalFrame } = GenlockSourceKind;
const { absolute, relative } = PhaseOffsetType;
const BEFORE = toSyncPhase({ syncLockType: internalFrame, pixel: 5, lineCount: 7 }, genlock);

test.each<[string, Partial<SyncPhase>, Partial<SyncPhase>, Partial<SyncPhase>]>([
  ['a pixel past the end begins the line anew', {}, { pixel: 2200 }, { pixel: 0, lineCount: 7 }],
  ['a pixel before the start is the last one', {}, { pixel: -1 }, { pixel: 2199 }],
  ['in the last line the pixels stop', { lineCount: 1124 }, { pixel: 2200 }, { pixel: 2199, lineCount: 1124 }],
  ['another beat has no absolute offset yet', {}, { syncLockType: internalFrame }, { pixel: 0, lineCount: 0 }],
  [
    'a relative offset stays with another beat',
    { phaseOffsetType: relative },
    { syncLockType: internalFrame },
    { pixel: 5 },
  ],
  ['the offset stays when only its kind changes', {}, { phaseOffsetType: absolute }, { pixel: 5, lineCount: 7 }],
])('%s', (_what, start, change, expected) => {
  expect(changeSyncPhase({ ...BEFORE, ...start }, change, LIMITS)).toMatchObject(expected);
});
