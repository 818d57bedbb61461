/*
 * Checks which presets the desk is sent, on which key, in which order and with what light. A test
 * starts a bench of its own, changes the page's model or sends a tag, and then awaits settle to
 * read the resulting snapshot. Where keys matter, a first settle comes before the change, so that
 * the presets already there have theirs.
 */
import { expect, test } from 'vitest';
import { A, B } from '../../../../tests/support/showBench';
import { keysOf, PROJECT, startSnapshotBench } from '../../../../tests/support/snapshotBench';
import { CommandCategory, RegionUsage } from '../../foundation/enums/keyArea';
import { DataChangeCommandTag as Tag } from '../../foundation/enums/messages';

type Bench = ReturnType<typeof startSnapshotBench>;

/** Sends the page's list of presets, with these changes to what the devices hold. */
const tellPresets = ({ model, readPresets }: Bench, change: (share: { sn: string; serial: number }) => object) =>
  model.setPreset(
    readPresets().map((preset) => ({
      ...preset,
      sceneInfoList: preset.sceneInfoList.map((share) => ({ ...share, ...change(share) })),
    })),
  );

const ENCORE = { guid: 'new', serial: 20, name: 'Encore' };

/** Sends the page's list of presets with a new one in place of a deleted one. */
function tellEncore({ model, readPresets }: Bench, deletedSerial?: number): void {
  // Without a deletedSerial nothing is filtered out, and Encore simply joins the end of the list.
  const others = readPresets().filter(({ serial }) => serial !== deletedSerial);
  model.setPreset([...others, { ...ENCORE, sceneInfoList: [{ ...ENCORE, sn: A, screens: [] }] }] as typeof others);
}

test('a preset is lit where all its devices show it', async () => {
  const bench = startSnapshotBench();
  const onA = { currentRegion: RegionUsage.pgm };
  const changes = ({ sn, serial }: { sn: string; serial: number }) => (serial === 3 && sn === A ? onA : {});
  tellPresets(bench, changes);
  // Device A alone shows preset 3 in pgm, and one device is not enough: load stays 0.
  expect((await bench.settle()).presets[2]).toEqual({
    id: 3,
    name: 'Panel talk',
    index: [3],
    load: 0,
    originId: PROJECT,
  });
  // A keeps pgm through changes(share) while B reports both. The two have just pgm in common, so
  // that becomes the load.
  tellPresets(bench, (share) =>
    share.serial === 3 && share.sn === B ? { currentRegion: RegionUsage.both } : changes(share),
  );
  expect((await bench.settle()).presets[2]?.load).toBe(RegionUsage.pgm);
});

test('a device on which the preset has lost its screens does not put out the key', async () => {
  const { model, device, settle } = startSnapshotBench();
  const shares = [A, B].map((sn) => ({ ...device(sn).presetList[0], sn, currentRegion: RegionUsage.pgm }));
  // The undefined region must come after the spread, or the pgm of the share would survive.
  const emptied = { ...shares[1], currentRegion: undefined };
  model.setPreset([{ ...shares[0], sceneInfoList: [shares[0], emptied] }] as never);
  expect((await settle()).presets[0]?.load).toBe(RegionUsage.pgm);
});

test('a deleted preset leaves its key, and the next new one gets that key', async () => {
  const bench = startSnapshotBench();
  const { tell, settle } = bench;
  await settle();
  tell(Tag.deletedPresetsTag, [2]);
  const desk = await settle();
  expect(desk.presets.map(({ id }) => id)).toEqual([1, 3, 4, 5, 6]);
  expect(desk.cleared).toMatchObject([{ areaType: 5, businessObjects: [{ id: '2', originId: PROJECT }] }]);

  // Encore stands last in the list and has serial 20, yet it takes key 2, the gap that the
  // deletion left.
  tellEncore(bench, 2);
  expect(keysOf((await settle()).presets)).toContain('Encore 2');
});

test('a preset that is saved onto a key lies there, in the order of the operator, also after a new load', async () => {
  const bench = startSnapshotBench();
  const { model, tell, readPanel, settle } = bench;
  await settle();
  // The order names serials, and 20 does not exist yet. It has to be kept until Encore arrives;
  // presets that it leaves out, such as Opening, follow the named ones.
  tell(Tag.sceneSortTag, { storList: [20, 2] });
  model.setPanelModel(readPanel());
  tellEncore(bench);
  // The businessId is Encore's serial as a string. Binding and preset both arrive before the next
  // settle, so the snapshot finds key 12 already chosen.
  tell(Tag.appendSceneBindDataTag, {
    businessId: '20',
    businessType: CommandCategory.preset,
    businessDetailType: 1,
    positions: [12],
    habitId: 2,
    originId: PROJECT,
    projectId: PROJECT,
    hide: 0,
  });
  const desk = await settle();
  expect(keysOf(desk.presets).slice(0, 3)).toEqual(['Encore 12', 'Keynote 2', 'Opening 1']);
  expect(desk.bound).toEqual([]);
});
