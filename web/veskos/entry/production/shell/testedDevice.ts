import { useCallback } from 'react';
import { useNavigate } from 'react-router';
import { createQueue } from '../../../../common/createQueue';
import { type Failure, failedReply } from '../../../api/client/serviceReply';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { serviceConnectionAtom } from '../../../api/stores/serviceConnection';
import { deviceManager } from '../../../device/core/DeviceManager';
import { enterDevice, leaveDevice } from '../../../device/project/deviceActions';
import { setOccupySnList } from '../../../device/project/occupation';
import { createProject, openProject } from '../../../device/project/projectActions';
import { DeviceOnlineState } from '../../../foundation/enums/device';
import { formatMessage } from '../../../foundation/messages/lookup';
import { createAtom } from '../../../foundation/stores/atom';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import type { DeviceRecord } from '../../../foundation/types/device';
import { stopAll } from '../../../foundation/utils/stopAll';
import { findLostCards } from '../device/lostCards';
import { beginSession, endSession } from '../runner/benchSession';
import { logFor } from '../runner/productionLog';
import { forgetLastRun, noteLostDevice, noteLostService } from '../runner/testRunner';
import { operatorAtom } from './operator';
import { ProductionRoute } from './ProductionRoute';

/** The device under test. Its data are in the page's stores, as for a device that the console has entered. */
export const useTestedDevice = (): DeviceRecord | undefined =>
  useDeviceDataStore(({ deviceDataModel }) => deviceDataModel);

/** What the scanner has read last. */
export const scannedSnAtom = createAtom('production-scanned-sn', '');

/** The number of the device that is being taken under test. Another console may still turn out to hold it. */
export const takingAtom = createAtom('production-taking', '');

export const isOnline = (device: DeviceRecord | undefined) =>
  device !== undefined && device.online !== DeviceOnlineState.offline;

/**
 * Opens the project of a device. A new device belongs to none yet, but only a project's devices are loaded, so it gets
 * one.
 */
const openProjectOf = async ({ sn, projectInfo }: DeviceRecord): Promise<Failure | undefined> =>
  openProject(projectInfo.identify)
    ? undefined
    : createProject(`${formatMessage({ id: 'production-log-dir-name' })} ${sn}`, [sn]);

/** Opens projects one after the other. One that is still being made would otherwise replace that of a later choice. */
const inTurn = createQueue();

/** Takes a device under test. One that another console holds is refused, because it may be in use. */
export async function takeUnderTest(sn: string): Promise<Failure | undefined> {
  const device = useDeviceListStore.getState().allDeviceList.find((listed) => listed.sn === sn);
  if (!device) return failedReply('no such device');
  // A scanner may read a label twice, and a new device would get two projects.
  if (takingAtom.get() === sn) return undefined;
  takingAtom.set(sn);
  // A device that is chosen from the list was not scanned.
  if (scannedSnAtom.get() !== sn) scannedSnAtom.set('');
  // The operator may choose another device meanwhile, or end the tests. Only what was chosen last is occupied.
  const isWanted = () => takingAtom.get() === sn;
  const failure = await inTurn(async () => (isWanted() ? openProjectOf(device) : undefined));
  if (!isWanted()) return undefined;
  if (failure) {
    takingAtom.set('');
    return failure;
  }
  logFor({ sn });
  forgetLastRun();
  void beginSession(sn);
  // A device that was still to be loaded has not been asked yet whether another console holds it.
  const refusal = (await enterDevice(sn)) ?? (isWanted() ? await setOccupySnList([sn], true) : undefined);
  if (!isWanted()) return undefined;
  takingAtom.set('');
  if (refusal) releaseDevice();
  // What has been loaded before is not reported again, and a card may drop out before the first test.
  else findLostCards(sn);
  return refusal;
}

/**
 * Lets go of the device under test, also of one that is still being taken, so that others can use it and the next one can
 * be scanned.
 */
export function releaseDevice(): void {
  takingAtom.set('');
  scannedSnAtom.set('');
  leaveDevice();
  endSession();
  logFor({ sn: '' });
  forgetLastRun();
}

/** Signs the operator out. What is at the bench is theirs, and not the next one's. */
export function signOut(): void {
  releaseDevice();
  operatorAtom.set(undefined);
}

/** Ends the run when its device can no longer be reached, or loses a card. Gives the function that ends this. */
export const followTestedDevice = (): (() => void) =>
  stopAll(
    useDeviceDataStore.subscribe(({ deviceDataModel: now }, { deviceDataModel: before }) => {
      if (isOnline(before) && !isOnline(now)) noteLostDevice();
    }),
    deviceManager.watchSection(DeviceStoreKey.subcardList, (sn) => {
      const lost = findLostCards(sn);
      if (lost) noteLostDevice(lost);
    }),
    // A console under test is reached through the service too.
    serviceConnectionAtom.subscribe(({ state }) => {
      if (state === 'lost') noteLostService();
    }),
  );

/** Opens the tests of the current device, once it has a number to be found by. */
export function useOpenDoctorRoute(device: Partial<Record<'sn' | 'SN', string>> | undefined) {
  const navigate = useNavigate();
  const sn = device?.sn || device?.SN || '';
  return useCallback(
    async function openDoctorRoute(): Promise<void> {
      if (sn) await navigate(`/${ProductionRoute.doctor}?${new URLSearchParams({ Sn: sn })}`);
    },
    [navigate, sn],
  );
}
