import { ownedBy } from '../../api/stores/owners';
import { listAwaitedDevices } from '../../device/core/awaitedDevices';
import type { AggregatedPreset } from '../../device/presets/presetList';
import { isOwnReport, listenToReports, type SignedReport } from '../../device/reports/reportBus';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { PresetRecord } from '../../foundation/types/preset';
import { findPreset, presetsAtom } from './presets';

/** The newest save of this page that is under way, by the preset's serial. It gives the guids that the preset has then. */
const ownSaves = ownedBy('project', new Map<string, Promise<readonly string[]>>());

/** The guids that saves of this console have given. Whoever presses after a save means what it has brought. */
const savedGuids = ownedBy('project', new Set<string>());

/** Notes what devices report of this console's saves. They may have taken one that others have refused. */
export const followOwnSaves = () =>
  listenToReports({
    [DeviceReportTag.sceneCreateTag]: ({ protocolHeader, protocolData }: SignedReport<PresetRecord>) =>
      isOwnReport(protocolHeader) && savedGuids.add(protocolData.guid),
  });

/** Whether a preset comes from this console, at least on one of its devices. */
export const isOwnSave = ({ sceneInfoList }: Pick<AggregatedPreset, 'sceneInfoList'>) =>
  sceneInfoList.some(({ guid }) => savedGuids.has(guid));

const listGuids = (serial: number | undefined) => findPreset(serial)?.sceneInfoList.map(({ guid }) => guid) ?? [];

export function noteOwnSave(serial: number, saving: Promise<unknown>): void {
  const key = String(serial);
  const guids = saving.then((failure) => (failure ? [] : listGuids(serial)));
  ownSaves.set(key, guids);
  void guids.then((saved) => {
    for (const guid of saved) savedGuids.add(guid);
    if (ownSaves.get(key) === guids) ownSaves.delete(key);
  });
}

/** Whether the operator has saved over a preset, and the save is still under way. */
export const isBeingSaved = (serial: number) => ownSaves.has(String(serial));

/** Gives a serial for a new preset. One that is being saved has its own already, though no device may list it yet. */
export const findFreeSerial = () =>
  Math.max(presetsAtom.get().at(-1)?.serial ?? 0, ...[...ownSaves.keys()].map(Number)) + 1;

/**
 * Notes which preset a press is meant for, since another one may get its serial before the turn has come. The function
 * that it gives says so. A key of the desk may have shown older guids than the page. What the operator has saved over it
 * before the press is meant, too, and waited for. So is the part of a device that has listed none yet.
 */
export function notePreset(
  serial: number | undefined,
  atPress: readonly string[] = listGuids(serial),
): () => Promise<boolean> | boolean {
  const [known, ownSave] = [[...atPress, ...savedGuids], ownSaves.get(String(serial))];
  const unlisted = listAwaitedDevices([DeviceStoreKey.presetList]);
  const isAnyOther = (saved: readonly string[] = []) =>
    findPreset(serial)?.sceneInfoList.some(
      ({ sn, guid }) => !unlisted.includes(sn) && !known.includes(guid) && !saved.includes(guid),
    ) ?? false;
  return () => (ownSave ? ownSave.then(isAnyOther) : isAnyOther());
}
