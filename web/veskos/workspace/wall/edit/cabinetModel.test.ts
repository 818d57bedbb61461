/*
 * Takes one library entry through refusals, a partly failed update and a size-only change, against
 * a simulated service. The steps share one device and build on each other: the version must stay
 * absent until the update that is meant to succeed.
 */
import { expect, test, vi } from 'vitest';
import { startLiveScreens } from '../../../../../tests/support/liveScreens';
import { askOperator } from '../../../api/changes/askOperator';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { deviceManager } from '../../../device/core/DeviceManager';
import { CabinetLibraryKind } from '../../../foundation/enums/device';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { toggleWallLock } from '../page/wallCommands';
import { cabinetModelsAtom, changeCabinetModel, loadCabinetModels } from './cabinetModel';

// The operator says yes by default. Each `Once` answer below replaces that for a single question,
// after which the default applies again.
vi.mock('../../../api/changes/askOperator', () => ({ askOperator: vi.fn(async () => true) }));

const BOX = 'SIM25116A';

test('a library entry goes into the chosen cabinets alone, and the operator is told which did not take it', async () => {
  const { service, device, toasts } = await startLiveScreens();
  const [taking, failing, other] = device(BOX).cabinetList.map(({ cabinetID }) => ({ sn: BOX, cabinetID }));
  if (!taking || !failing || !other) return expect.unreachable();
  service.cause(BOX, 'failingUpdates', { cabinetIDs: [failing.cabinetID] });
  await loadCabinetModels();
  const entry = cabinetModelsAtom.get().find(({ sn }) => sn === BOX) ?? expect.unreachable();

  // Reads the list anew at each call, since a kept copy would not show a later change.
  const readVersions = () => device(BOX).cabinetList.map(({ version }) => version);
  vi.mocked(askOperator).mockResolvedValueOnce(false);
  const [{ guid } = expect.unreachable()] = useLedScreenStore.getState().ledScreenList;
  await changeCabinetModel(entry, [taking], guid);
  expect(readVersions()).not.toContain(entry.version);

  // The lock changes while the question is open, so a yes alone must not be enough: the wall has
  // to be checked again after the answer.
  vi.mocked(askOperator).mockImplementationOnce(async () => {
    await toggleWallLock({ guid, isLocked: false });
    return true;
  });
  await changeCabinetModel(entry, [taking], guid);
  expect(readVersions()).not.toContain(entry.version);
  // `splice(0)` also empties the list, so the later check of the toasts sees only what came after
  // this step.
  expect(toasts.splice(0)).toEqual([expect.stringContaining('locked')]);
  await toggleWallLock({ guid, isLocked: true });

  // Another console hangs a cabinet on another wall while the operator is still asked.
  const { ledScreenList } = useLedScreenStore.getState();
  vi.mocked(askOperator).mockImplementationOnce(async () => {
    // With its guid changed, the wall that was asked about no longer holds the chosen cabinet. The
    // change must then end without an update, and without a toast, as the exact list further down
    // proves.
    useLedScreenStore.setState({ ledScreenList: ledScreenList.map((share) => ({ ...share, guid: 'another' })) });
    return true;
  });
  await changeCabinetModel(entry, [taking], guid);
  expect(readVersions()).not.toContain(entry.version);
  useLedScreenStore.setState({ ledScreenList });

  await changeCabinetModel(entry, [taking, failing], guid);
  const versions = readVersions();
  // Exactly one cabinet may carry the new version. This covers the failing one as well as those
  // that were never chosen.
  expect(versions.filter((version) => version === entry.version)).toEqual([versions[0]]);
  expect(toasts).toEqual(['1 cabinet(s) updated, 1 failed.']);
  expect(deviceManager.getDeviceStoreByKey(BOX, DeviceStoreKey.cabinetList)).toMatchObject({
    0: { version: entry.version },
  });

  const size = { width: 96, height: 90 };
  // A virtual entry with a width and height takes the earlier branch, which sends the size and
  // returns before any question or model update.
  await changeCabinetModel({ ...entry, ...size, type: CabinetLibraryKind.VIRTUAL }, [taking], guid);
  expect(deviceManager.getDeviceStoreByKey(BOX, DeviceStoreKey.cabinetList)).toMatchObject({ 0: size });
});
