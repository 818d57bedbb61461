/*
 * Runs the source loaders against a live console and the real bizModelStore, with one test whose
 * steps build on each other. It first compares what the loaders return with what they store. It
 * then overlaps, repeats and fails loads to see which device's sources stay in the list, and ends
 * with the kinds offered for a device.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A, B } from '../../../../tests/support/showBench';
import { deviceManager } from '../../device/core/DeviceManager';
import { DeviceSort } from '../../foundation/enums/device';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import { formatterFor } from '../../foundation/messages/lookup';
import { useBizModelStore } from '../stores/bizModelStore';
import * as sources from './loadSourceItems';
import { listSourceKindOptions } from './sourceKindOptions';

// Passing true replaces the whole state instead of merging, so no list from an earlier test
// remains.
beforeEach(() => useBizModelStore.setState(useBizModelStore.getInitialState(), true));

test('the sources of a device are listed by kind, and a slow load never replaces a newer one', async () => {
  await startLiveConsole();
  const map = await sources.loadInputSourceMap(A);
  expect(useBizModelStore.getState().inputSourceMapModel).toEqual(map);
  expect(map[Tab.InputSource][0]).toMatchObject({
    deviceSn: A,
    areaType: 3,
    keyPosition: [],
    signalType: Tab.InputSource,
  });
  expect(map[Tab.Screen].map(({ name }) => name)).toContain('Main-PGM');
  // Gallery comes first here, though the loader's own list of kinds starts with InputSource, so
  // the result must follow the order asked for.
  const kinds = [Tab.Gallery, Tab.InputSource];
  const joined = await sources.loadSourceItemsOfKinds(A, kinds);
  expect(joined).toEqual([...map[Tab.Gallery], ...map[Tab.InputSource]]);
  expect(await sources.loadSourceItems(undefined, Tab.Gallery)).toEqual([]);

  // Both loads overlap. B begins last, so A's result is dropped even if it arrives later.
  await Promise.all([sources.loadDeviceInputList(A, kinds), sources.loadDeviceInputList(B, Tab.InputSource)]);
  const listed = () => new Set(useBizModelStore.getState().inputListModel.map(({ deviceSn }) => deviceSn));
  expect(listed()).toEqual(new Set([B]));
  // B's entries go before the first await, so the list is already empty while A loads.
  const loading = sources.loadDeviceInputList(A, Tab.InputSource);
  expect(listed()).toEqual(new Set());
  await loading;
  expect(listed()).toEqual(new Set([A]));
  await sources.loadDeviceInputList('unknown', Tab.InputSource);
  expect(listed()).toEqual(new Set());

  // A device that has gone offline keeps its sources on their keys, but not under another kind.
  await sources.loadDeviceInputList(B, Tab.InputSource);
  vi.spyOn(deviceManager, 'canLoad').mockReturnValue(false);
  await sources.loadDeviceInputList(B, Tab.InputSource);
  expect(listed()).toEqual(new Set([B]));
  // B's listed entries are of InputSource, so the fallback, which matches device and kind, keeps
  // none of them for Gallery.
  await sources.loadDeviceInputList(B, Tab.Gallery);
  expect(listed()).toEqual(new Set());
  vi.restoreAllMocks();

  const device = { id: A, sort: DeviceSort.videoSwitch, picturesSupport: true };
  const options = await listSourceKindOptions(formatterFor('en-US'), device);
  expect(options.map(({ label }) => label)).toEqual(expect.arrayContaining(['Input', 'Screen', 'Gallery', 'LOGO']));
});
