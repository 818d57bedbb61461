import { expect, test } from 'vitest';
import { A, B } from '../../../../tests/support/showBench';
import { keysOf, PROJECT, startSnapshotBench } from '../../../../tests/support/snapshotBench';
import { CommandCategory, RegionUsage } from '../../foundation/enums/keyArea';
import { DataChangeCommandTag as Tag } from '../../foundation/enums/messages';
import { DeviceReportTag as Report } from '../../foundation/enums/reportTags';

test('a preset is lit where all its devices show it, and has the name of the first', async () => {
  const { report, settle } = startSnapshotBench();
  const show = (sn: string, currentRegion: RegionUsage) =>
    report(Report.sceneOnScreenDisplayTag, { list: [{ serial: 3, currentRegion }] }, { sn });
  show(A, RegionUsage.pgm);
  report(Report.sceneRenameTag, [{ guid: `${A}-p3`, name: 'Debate' }]);
  expect((await settle()).presets[2]).toEqual({ id: 3, name: 'Debate', index: [3], load: 0, originId: PROJECT });
  show(B, RegionUsage.both);
  expect((await settle()).presets[2]?.load).toBe(RegionUsage.pgm);
});

test('a device on which the preset has lost its screens does not put out the key', async () => {
  const { model, report, device, settle } = startSnapshotBench();
  const shares = [A, B].map((sn) => ({ ...device(sn).presetList[0], sn, currentRegion: RegionUsage.pgm }));
  const emptied = { ...shares[1], currentRegion: undefined };
  model.setPreset([{ ...shares[0], sceneInfoList: [shares[0], emptied] }] as never);
  report(Report.sceneOnScreenDisplayTag, { list: [{ serial: 1, currentRegion: RegionUsage.none }] }, { sn: B });
  expect((await settle()).presets[0]?.load).toBe(RegionUsage.pgm);
});

test('a preset that one device deletes leaves its key once, and the next new one gets that key', async () => {
  const { report, settle } = startSnapshotBench();
  await settle();
  for (const sn of [A, B]) report(Report.sceneDeleteTag, [`${sn}-p2`], { sn });
  const desk = await settle();
  expect(desk.presets.map(({ id }) => id)).toEqual([1, 3, 4, 5, 6]);
  expect(desk.cleared).toMatchObject([{ areaType: 5, businessObjects: [{ id: '2', originId: PROJECT }] }]);

  report(Report.sceneCreateTag, { guid: 'new', serial: 20, name: 'Encore' });
  expect(keysOf((await settle()).presets)).toContain('Encore 2');
});

test('a preset that is saved onto a key lies there, in the order of the operator, also after a new load', async () => {
  const { report, tell, readShow, settle } = startSnapshotBench();
  await settle();
  tell(Tag.sceneSortTag, { storList: [20, 2] });
  tell(Tag.initDataChangeTag, readShow());
  report(Report.sceneCreateTag, { guid: 'new', serial: 20, name: 'Encore' });
  tell(Tag.appendSceneBindDataTag, {
    ...{ businessId: '20', businessType: CommandCategory.preset, businessDetailType: 1, positions: [12] },
    ...{ habitId: 2, originId: PROJECT, projectId: PROJECT, hide: 0 },
  });
  const desk = await settle();
  expect(keysOf(desk.presets).slice(0, 3)).toEqual(['Encore 12', 'Keynote 2', 'Opening 1']);
  expect(desk.bound).toEqual([]);
});

test("the page's list of presets replaces those of all devices", async () => {
  const { model, report, device, settle } = startSnapshotBench();
  const shares = [A, B].map((sn) => ({ ...device(sn).presetList[0], sn }));
  model.setPreset([{ ...shares[0], sceneInfoList: shares }] as never);
  report(Report.sceneOnScreenDisplayTag, { list: [{ serial: 1, currentRegion: 0 }] }, { sn: B });
  expect((await settle()).presets).toMatchObject([{ name: 'Opening', load: RegionUsage.none }]);
});
