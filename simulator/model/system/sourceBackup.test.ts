/*
 * Drives the source backup through requests and device events, and checks what is on air, what is
 * reported and what is refused. Each test begins with its own show from `start`, saves pairs on
 * device A and then changes signals, cards, keying or resources. The helpers read the state anew
 * at each call, so the order of calls within a test is the story it tells.
 */
import { expect, test } from 'vitest';
import { A, bodyOf, MAIN, startShow, storyOf } from '../../../tests/support/showBench';
import { SubcardOnlineState } from '../../../web/veskos/foundation/enums/cards';
import { RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { SignalState } from '../../../web/veskos/foundation/enums/interface';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import type { SourceBackupRecord } from '../../../web/veskos/foundation/types/sourceBackup';
import type { Signal } from '../interfaces/signal';

const { input, crop } = LayerSourceType;

/** A pair of "Camera 1" and its backup "Camera 2". */
const pair = (change: Partial<SourceBackupRecord> = {}): SourceBackupRecord => ({
  id: 1,
  primarySourceId: 1,
  primarySourceType: input,
  backupSourceId: 2,
  backupSourceType: input,
  switchMode: 0,
  usingSourceId: 0,
  usingSourceType: 0,
  primaryFirst: 0,
  ...change,
});
/**
 * Spread into a pair, this says that its backup is already on air.
 */
const ON_BACKUP = { usingSourceId: 2, usingSourceType: input } as const;
/**
 * Its `parentId` is the default id of `pair`, so it needs such a pair beside it to be accepted.
 */
const CROP_ROW = pair({
  id: 2,
  parentId: 1,
  primarySourceId: 1001,
  primarySourceType: crop,
  backupSourceId: 1002,
  backupSourceType: crop,
});

/**
 * Extends the show with short forms of the requests. Layers are looked up by name in the PGM
 * region, and a wrong name throws at once instead of comparing undefined.
 */
function start() {
  const show = startShow();
  const layer = (name: string) => {
    const found = show.layers(RegionFlag.PGM).find(({ general }) => general.name === name);
    if (!found) throw new Error(`There is no layer ${name}.`);
    return found;
  };
  return {
    ...show,
    layer,
    // Reads the source on air, which may be the backup, and not the main source that the layer
    // remembers.
    shown: (name = 'Speaker') => layer(name).source.general.sourceId,
    rows: () => show.send('GET system/ctrl/source-backup', { sn: A }).data.sourceBackup.backup,
    // Backup is enabled unless a test says otherwise.
    save: (backup: SourceBackupRecord[], enable: OnOff = 1) =>
      show.send('PUT system/ctrl/source-backup', { sn: A, body: { sourceBackup: { enable, backup } } }),
    signal: (interfaceId: number, signal: Signal) => show.cause(A, 'signal', { interfaceId, signal }),
    setSource: (name: string, sourceId: number, sourceType = input) =>
      show.send('PUT layers/source', {
        sn: A,
        body: [{ layerId: layer(name).layerId, source: { general: { sourceId, sourceType } } }],
      }),
    key: (interfaceId: number, enable: OnOff) =>
      show.send('PUT interface/cutout', { sn: A, body: [{ interfaceId, cutout: { enable } }] }),
    cutAndFill: (name: string, enable: OnOff) =>
      show.send('PUT layers/cut-fill-switch', { sn: A, body: [{ layerId: layer(name).layerId, cutFill: { enable } }] }),
  };
}

// The four numbers are the source on air after each of the four events. In the automatic row the
// signal of 1 goes, so 2 takes over; 1 returns, but 2 is still good and stays; 2 turns unstable,
// which is no usable signal, so 1 comes back. With the main source first, the third event already
// returns to 1.
test.for([
  ['automatic', pair(), 1, [1, 2, 2, 1]],
  ['main source first', pair({ primaryFirst: 1 }), 1, [1, 2, 1, 1]],
  ['manual', pair({ switchMode: 1 }), 1, [1, 1, 1, 1]],
  ['manual, on the backup', pair({ switchMode: 1, ...ON_BACKUP }), 1, [2, 2, 2, 2]],
  ['switched off', pair(ON_BACKUP), 0, [1, 1, 1, 1]],
] as const)(
  'what is on air as the main signal goes and returns, and then the backup fails: %s',
  ([, row, enable, expected]) => {
    const { save, signal, shown, rows } = start();
    const events = [
      () => save([row], enable),
      () => signal(1, 'none'),
      () => signal(1, 'good'),
      () => signal(2, 'unstable'),
    ];
    for (const [index, happen] of events.entries()) {
      happen();
      // The layer and the backup row must name the same source, or one of them has missed the
      // switch.
      expect([shown(), rows()[0]?.usingSourceId]).toEqual([expected[index], expected[index]]);
    }
  },
);

test('a switch-over is reported, and the layer remembers its main source through a cut', () => {
  const { save, signal, layer, send } = start();
  save([pair({ primaryFirst: 1 })]);
  // Source 3 is in no pair, so nothing in the setting changes and only the interface is reported.
  expect(storyOf(signal(3, 'none'))).toEqual(['interfaceTag']);

  const reports = signal(1, 'none');
  // No switch has failed, so there is no report of failures between the first two.
  expect(storyOf(reports)).toEqual(['interfaceTag', 'sourceBackupTag', 'layerSourceTag']);
  expect(bodyOf(reports, DeviceReportTag.sourceBackupTag)).toMatchObject({
    sourceBackup: {
      backup: [{ ...ON_BACKUP, primarySourceState: SignalState.noSignal, backupSourceState: SignalState.haveSignal }],
    },
  });
  send('POST vexhub/screen/cut', { body: [{ screenGuid: MAIN, direction: 0 }] });
  // Looked up again after the cut. The source on air is the backup, while `primary` still names
  // source 1.
  expect(layer('Presenter').source).toMatchObject({
    general: { sourceId: 2, sourceName: 'Camera 2' },
    primary: { sourceId: 1 },
  });
  // The pair puts its main source first, so the return of the signal is enough to switch back.
  signal(1, 'good');
  expect(layer('Presenter').source.general.sourceName).toBe('Camera 1');
});

test('a pulled card switches over, and a live background follows', () => {
  const { save, cause, device } = start();
  save([pair({ primarySourceId: 7, backupSourceId: 1 })]);
  // The event names a slot, so the slot of source 7 is looked up first.
  const slotId = device(A).interfaceList.find(({ interfaceId }) => interfaceId === 7)?.slotId ?? -1;
  expect(
    bodyOf(cause(A, 'card', { slotId, online: SubcardOnlineState.pullOut }), DeviceReportTag.liveBkgEditTag),
  ).toMatchObject([{ sourceList: [{ id: 1, primary: { sourceId: 7 } }] }]);
});

test('a crop row follows its pair, and goes with its crop', () => {
  const { save, signal, setSource, shown, send, rows } = start();
  save([pair({ backupSourceId: 5 }), CROP_ROW]);
  // Pair 1 goes to source 5 and takes its crop row to 1002, though no signal of a crop has
  // changed.
  signal(1, 'none');
  // The layer is given the main crop after the switch and must show the backup crop at once.
  setSource('Audience', 1001, crop);
  expect(shown('Audience')).toBe(1002);

  // Without crop 1002 the crop row has lost its backup and is dropped, so "Audience" returns to
  // 1001. The parent pair is whole and keeps "Speaker" on 5.
  const { reports } = send('DELETE interface/crop-source', { sn: A, body: { cropId: 1002 } });
  expect(storyOf(reports)).toEqual(['interfaceCropDeleteTag', 'sourceBackupTag', 'layerSourceTag']);
  expect([rows().map(({ id }) => id), shown('Audience'), shown()]).toEqual([[1], 1001, 5]);
});

// Each row breaks one rule and names a part of the message. In the case of the equal ids both
// pairs share backup 2, which is allowed, so the check of the ids is reached.
test.for([
  ['no source 77', [pair({ backupSourceId: 77 })]],
  ['its own backup', [pair({ backupSourceId: 1 })]],
  ['two backups', [pair(), pair({ id: 2, backupSourceId: 3 })]],
  ['the id 1', [pair(), pair({ primarySourceId: 3 })]],
  ['no pair 1', [CROP_ROW]],
] as const)('an unsound setting is refused: %s', ([words, backup]) => {
  const { save, rows } = start();
  // The empty list shows that nothing of the refused setting was kept.
  expect([save([...backup]).message, rows()]).toEqual([expect.stringContaining(words), []]);
});

test('a keyed backup and cut and fill refuse each other, whichever comes last', () => {
  const { save, key, cutAndFill, setSource } = start();
  key(2, 1);
  cutAndFill('Speaker', 1);
  // The same pair passes while backup is off and is refused once it is on.
  expect([save([pair()], 0).code, save([pair()]).code]).toEqual([0, 8297]);
  // With 3 as the main source the pair is accepted while "Speaker" shows 1. Giving "Speaker"
  // source 3 would then make the conflict, so that request is refused instead.
  expect([save([pair({ primarySourceId: 3 })]).code, setSource('Speaker', 3).code]).toEqual([0, 8310]);
});

test('keying that came on later holds a switch-over back, with a warning, until it is off', () => {
  const { save, key, cutAndFill, signal, shown } = start();
  save([pair()]);
  cutAndFill('Speaker', 1);
  key(2, 1);
  // The running pair does not block the addition of another one. Saving it with the backup in use
  // asks for the forbidden switch itself and is refused.
  expect([save([pair(), pair({ id: 2, primarySourceId: 3 })]).code, save([pair(ON_BACKUP)]).code]).toEqual([0, 8297]);

  // Source 1 has lost its signal, but keyed source 2 may not enter the layer, so the layer stays
  // on 1.
  const warning = bodyOf(signal(1, 'none'), DeviceReportTag.hotBackupMutexTag);
  expect(warning).toHaveProperty('switchInfo.0.layerInfo.name', 'Speaker');
  expect(warning).toHaveProperty('switchInfo.0.targetSource.0.source.name', 'Camera 2');
  expect(shown()).toBe(1);

  // The signal of 1 is still gone, so the end of the keying alone lets the switch happen. The
  // empty list takes the warning back.
  expect(bodyOf(key(2, 0).reports, DeviceReportTag.hotBackupMutexTag)).toEqual({ nodeInfo: { sn: A }, switchInfo: [] });
  expect(shown()).toBe(2);
});

test('while resources are lacking no backup takes over, with a warning for each layer', () => {
  const { save, signal, shown, cause } = start();
  save([pair()]);
  cause(A, 'backupResources', { areLacking: true });
  const warning = bodyOf(signal(1, 'none'), DeviceReportTag.hotBackupMutexTag);
  expect(warning).toHaveProperty('switchInfo.0.targetSource.0.reason', 2);
  expect(shown()).toBe(1);
  // No signal changes here. The return of the resources has to start the switch that was held
  // back.
  cause(A, 'backupResources', { areLacking: false });
  expect(shown()).toBe(2);
});
