import { expect, test } from 'vitest';
import type { Fault } from '../../../../simulator/faults';
import { Seeded, startLivePresets } from '../../../../tests/support/livePresets';
import { A, B, LEFT_WING, MAIN } from '../../../../tests/support/showBench';
import type { AggregatedPreset } from '../../device/presets/presetList';
import { closeProject, openProject } from '../../device/project/projectActions';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { getCurrentProjectId, readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { loadPresetFromList } from '../load/loadPresetFromList';
import { createPresetForm } from '../save/presetForm';
import { savePreset } from '../save/savePreset';
import { findScreens } from '../switching/switchTargets';
import { deleteScenes, readPresetList, renameScene } from './changePresets';
import { listPresetLooks } from './presetLook';
import { findPreset } from './presets';

const RIGHT_WING = 'SIM30006B-2';
/** The serial of the first preset that is saved. */
const WINGS = 7;
const LISTING = { endpoint: 'GET preset', sn: B };

test('a deleted preset that a backup brings back under its old guids is whole again', async () => {
  const { service, expectTruePage } = await startLivePresets();
  const saved = [A, B].map((sn) => structuredClone(service.state.devices[sn]?.presetList ?? []));
  const film = findPreset(Seeded.film);
  expect(await deleteScenes(film ? [film] : [])).toBeUndefined();
  await expectTruePage();

  service.happen(({ state }) => {
    for (const [at, sn] of [A, B].entries()) {
      const device = state.devices[sn];
      if (device) device.presetList = saved[at] ?? [];
    }
  });
  await Promise.all([A, B].map(readPresetList));
  await expect.poll(() => findPreset(Seeded.film)?.sceneInfoList.map(({ sn }) => sn)).toEqual([A, B]);
});

test('a preset that has no window for its screen is pictured on the screen as it is now', async () => {
  await startLivePresets();
  const film = findPreset(Seeded.film) as AggregatedPreset;
  const withoutWindow = film.sceneInfoList.map((share) => ({
    ...share,
    screens: share.screens.map((screen) => ({ ...screen, window: { x: 0, y: 0, width: 0, height: 0 } })),
  }));
  const looks = listPresetLooks(film);
  expect(looks[0]?.screen.width).toBeGreaterThan(0);
  expect(looks.map(({ guid }) => guid)).toEqual([MAIN, LEFT_WING, RIGHT_WING]);
  expect(listPresetLooks({ ...film, sceneInfoList: withoutWindow })).toEqual(looks);
});

test('a preset of a hundred screens pictures only the first ones, as a tile has no room for more', async () => {
  await startLivePresets();
  const film = findPreset(Seeded.film) as AggregatedPreset;
  const halls = film.sceneInfoList.map((share) => ({
    ...share,
    screens: share.screens.flatMap((screen) =>
      Array.from({ length: 50 }, (_, hall) => ({ ...screen, guid: `${screen.guid} ${hall}` })),
    ),
  }));
  const looks = listPresetLooks({ ...film, sceneInfoList: halls });
  expect(looks.map(({ guid }) => guid)).toEqual(Array.from({ length: 16 }, (_, hall) => `${MAIN} ${hall}`));
});

/** Gives each device a wing in one preset, and opens the project again while the second device has this fault. */
async function reopenWithWings(fault: Fault) {
  const live = await startLivePresets();
  await savePreset({ ...createPresetForm(undefined), screens: [LEFT_WING, RIGHT_WING] }, {});
  const id = getCurrentProjectId() ?? '';
  closeProject();
  live.service.faults.add(fault);
  openProject(id);
  await expect.poll(() => findPreset(WINGS)?.sceneInfoList.map(({ sn }) => sn), { timeout: 10_000 }).toEqual([A]);
  await expect.poll(() => findScreens([LEFT_WING, RIGHT_WING])).toHaveLength(2);
  const readNames = () =>
    [A, B].map((sn) => live.service.state.devices[sn]?.presetList.find(({ serial }) => serial === WINGS)?.name);
  return { ...live, readNames, wings: findPreset(WINGS) as AggregatedPreset };
}

test('a preset is loaded, renamed or deleted only once the devices of its screens have listed their own', async () => {
  const { wings, toasts, readSent, readNames } = await reopenWithWings({ kind: 'delay', delayMs: 1000, ...LISTING });
  const film = findPreset(Seeded.film) as AggregatedPreset;
  const told = expect.stringMatching(`${readDeviceBaseInfo(B)?.deviceName}.*: Presets not loaded yet`);
  const load = loadPresetFromList(Seeded.film);
  expect([await renameScene(film, 'Movie'), await deleteScenes([film])]).toEqual([told, told]);
  // What is known of this one lies on the other device alone.
  expect(await renameScene(wings, 'Wing')).toBeUndefined();
  expect([await load, toasts]).toEqual([true, []]);
  expect(readSent('POST vexhub/preset/apply')).toMatchObject([[{ sn: A }, { sn: B }]]);

  await expect.poll(() => findPreset(WINGS)?.sceneInfoList, { timeout: 10_000 }).toHaveLength(2);
  expect(await renameScene(findPreset(WINGS) as AggregatedPreset, 'Wings')).toBeUndefined();
  expect(readNames()).toEqual(['Wings', 'Wings']);
});

test('a device that refuses its list does not keep the presets of the others from being deleted', async () => {
  const { wings, readNames } = await reopenWithWings({ kind: 'refusal', code: ReplyCode.badParameter, ...LISTING });
  await expect.poll(() => deleteScenes([wings]), { timeout: 10_000 }).toBeUndefined();
  expect(readNames()).toEqual([undefined, 'Preset 1']);
});

test('presets are renamed and deleted on the devices that are there, and on one that is away when it is back', async () => {
  const { service, device, toasts } = await startLivePresets();
  await savePreset({ ...createPresetForm(undefined), screens: [LEFT_WING] }, {});
  const [film, wing] = [Seeded.film, WINGS].map((serial) => findPreset(serial) as AggregatedPreset);
  if (!film || !wing) expect.unreachable();
  service.cause(B, 'condition', { online: 0 });
  await expect.poll(() => readDeviceBaseInfo(B)?.online).toBe(DeviceOnlineState.offline);
  const readNames = () => device(A).presetList.map(({ name }) => name);
  expect(await renameScene(film, 'Movie')).toBeUndefined();
  expect(readNames()).toContain('Movie');
  expect(await deleteScenes([film, wing])).toBeUndefined();
  expect(readNames().filter((name) => ['Movie', wing.name].includes(name))).toEqual([]);
  expect(toasts).toEqual([expect.stringMatching('did not follow')]);

  const isHeld = () => device(B).presetList.some(({ serial }) => serial === Seeded.film);
  expect([findPreset(Seeded.film), isHeld()]).toEqual([undefined, true]);
  service.cause(B, 'condition', { online: 1 });
  await expect.poll(isHeld).toBe(false);
});

test('a device that is back and refuses to delete a preset is named', async () => {
  const { service, toasts } = await startLivePresets();
  const film = findPreset(Seeded.film) ?? expect.unreachable();
  service.cause(B, 'condition', { online: 0 });
  await expect.poll(() => readDeviceBaseInfo(B)?.online).toBe(DeviceOnlineState.offline);
  expect(await deleteScenes([film])).toBeUndefined();
  service.faults.add({ kind: 'refusal', code: 4711, endpoint: 'POST vexhub/preset/delete' });
  service.cause(B, 'condition', { online: 1 });
  await expect.poll(() => toasts.at(-1)).toMatch(/Delete preset: .*4711/);
});
