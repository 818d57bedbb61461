import { useDeviceDataStore } from '../../api/stores/deviceData';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { setDeviceReadiness, useProjectDeviceStore } from '../../api/stores/projectDevices';
import { CLICKED_DEVICE_KEY } from '../../foundation/config/pageKeys';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { pageStorage } from '../../foundation/storage/pageStorage';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import { stopAll } from '../../foundation/utils/stopAll';
import { deviceManager, givesData } from '../core/DeviceManager';
import { keepSame } from '../reports/listChanges';
import { getDescriptionHash } from '../utils/xml/loadDescription';
import { reloadProjectData } from './projectLoads';
import { virtualDevicesAtom } from './virtualDeviceList';

let heldBack = 0;

/**
 * Builds the page's lists of devices anew whenever the base information of a device changes. Returns a function that
 * stops this.
 */
export const followDeviceLists = () =>
  stopAll(
    deviceManager.watchSection(DeviceStoreKey.baseInfo, publishDeviceLists),
    virtualDevicesAtom.subscribe(publishDeviceLists),
  );

/**
 * Makes several changes to devices and publishes the lists only once at the end, so that no view sees them half
 * changed.
 */
export function changeDevicesAtOnce(change: () => void): void {
  heldBack++;
  try {
    change();
  } finally {
    heldBack--;
    publishDeviceLists();
  }
}

/** Loads every device of the project anew. The device on display comes first. */
export function reloadProjectDevices(): void {
  for (const device of useDeviceListStore.getState().deviceList) loadAnew(device);
  reloadProjectData();
}

function publishDeviceLists(): void {
  if (heldBack > 0) return;
  const before = useDeviceListStore.getState();
  const all = deviceManager.getDeviceSNList().flatMap((sn) => readDeviceBaseInfo(sn) ?? []);
  GlobalInstances.getInstance().setAllDiscoveredDevice(all);
  const deviceList = keepSame(before.deviceList, listProjectDevices(all));
  useDeviceListStore.setState({
    allDeviceList: keepSame(before.allDeviceList, all),
    virtualDeviceList: keepSame(
      before.virtualDeviceList,
      all.filter(({ ip }) => virtualDevicesAtom.get().some((device) => device.ip === ip)),
    ),
    deviceList,
  });

  const { selectDeviceKey, deviceDataModel } = useDeviceDataStore.getState();
  // The device that was on display joins at the start of the page, and again when the service has not listed it for a time.
  const lastSn = pageStorage.getItem(CLICKED_DEVICE_KEY);
  const hasJoined = !before.deviceList.some(({ sn }) => sn === lastSn);
  const enteredSn = selectDeviceKey ?? (hasJoined ? lastSn : undefined);
  const entered = deviceList.find(({ sn }) => sn === enteredSn);
  if (entered !== deviceDataModel) {
    useDeviceDataStore.setState({ selectDeviceKey: entered?.sn, deviceDataModel: entered });
  }
  if (deviceList !== before.deviceList) onDeviceOnlineStates(before.deviceList, deviceList);
}

/**
 * Lists the devices of the open project in the order of the project's record. A device that already belongs to the
 * project but is still missing in that record comes last.
 */
function listProjectDevices(all: readonly DeviceRecord[]): DeviceRecord[] {
  const { project } = useProjectDeviceStore.getState();
  if (!project) return [];
  const places = new Map(project.snList.map((sn, place) => [sn, place]));
  const placeOf = ({ sn }: DeviceRecord) => places.get(sn) ?? places.size;
  return all
    .filter((device) => device.projectInfo?.identify === project.identify)
    .sort((a, b) => placeOf(a) - placeOf(b));
}

/**
 * Loads each device that joins the project, and loads it again when it comes back from offline or from work that
 * blocked it.
 */
function onDeviceOnlineStates(before: readonly DeviceRecord[], now: readonly DeviceRecord[]): void {
  const gone = new Map(before.map((device) => [device.sn, device]));
  let isProjectChanged = false;
  for (const device of now) {
    const old = gone.get(device.sn);
    gone.delete(device.sn);
    if (old === device) continue;
    if (!old || givesData(old) !== givesData(device)) {
      loadAnew(device);
      isProjectChanged ||= !old || givesData(device);
    } else if (getDescriptionHash(old) !== getDescriptionHash(device)) {
      // The device is read again, because other cards or other software may bring new sections.
      void deviceManager.refreshDeviceBusinessData(device.sn);
    }
  }
  for (const sn of gone.keys()) {
    deviceManager.forgetDeviceData(sn);
    setDeviceReadiness(sn, undefined);
  }
  if (isProjectChanged || gone.size > 0) reloadProjectData();
}

function loadAnew({ sn }: DeviceRecord): void {
  setDeviceReadiness(sn, undefined);
  const isEntered = sn === useDeviceDataStore.getState().selectDeviceKey;
  void deviceManager.refreshDeviceBusinessData(sn, isEntered ? 'foreground' : 'background');
}
