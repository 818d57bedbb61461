import { keepIfEqual } from '../../../common/isEqual';
import { isRecord } from '../../../common/isRecord';
import { type Failure, failedReply, isSuccess } from '../../api/client/serviceReply';
import { mayBeVirtual } from '../../api/client/trueAddress';
import { discoverNodes, getProject } from '../../api/endpoints/deviceList';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import { useEditorStore } from '../../layers/layerEditorStore';
import { deviceManager } from '../core/DeviceManager';
import { toDeviceSections } from '../core/deviceRecord';
import { changeDevicesAtOnce } from './followDeviceLists';
import { loadVirtualDevices, toSwitchedOff, virtualDevicesAtom } from './virtualDeviceList';

/** Keeps the requests for the lists out of the trace. They are so frequent that it would tell of little else. */
const ROUTINE = { isRoutine: true };

/** What a device tells of its work. */
export type DeviceState = Partial<Pick<DeviceRecord, 'sn' | 'status' | 'subStatus'>>;

const RECORD_SECTIONS = [DeviceStoreKey.baseInfo, DeviceStoreKey.subcardList];

let last: Promise<unknown> = Promise.resolve(); // @owner request
let waiting: Promise<Failure | undefined> | undefined; // @owner request

/**
 * Reads the lists of devices and projects from the service. Only one read runs at a time, and all who ask during it
 * share the next one.
 */
export function findDevices(): Promise<Failure | undefined> {
  waiting ??= last.then(() => {
    waiting = undefined;
    return readLists();
  });
  last = waiting.catch(() => {});
  return waiting;
}

async function readLists(): Promise<Failure | undefined> {
  const known = deviceManager.getDeviceSNList().filter((sn) => readDeviceBaseInfo(sn));
  const readings = new Map(known.map((sn) => [sn, deviceManager.beginReading(sn, RECORD_SECTIONS)]));
  const [devices, projects] = await Promise.all([discoverNodes(ROUTINE), getProject(ROUTINE)]);
  if (!isSuccess(devices)) return devices;
  if (!isSuccess(projects)) return projects;
  const list = isRecord(devices.data) && 'list' in devices.data ? devices.data.list : undefined;
  if (!Array.isArray(list) || !Array.isArray(projects.data?.list)) return failedReply();

  const found: DeviceRecord[] = list.filter((record: DeviceRecord) => record?.sn);
  // Without a virtual device in sight the list of devices does not wait for the page's database.
  const virtual = found.some(mayBeVirtual) ? await loadVirtualDevices() : virtualDevicesAtom.get();
  const switchedOff = virtual.filter(({ sn }) => !found.some((record) => record.sn === sn)).map(toSwitchedOff);
  const records = [...found, ...switchedOff];
  changeDevicesAtOnce(() => {
    for (const record of records) {
      if (isOwnKeyFraming(record)) continue;
      const store = readings.get(record.sn);
      if (store) store(toDeviceSections(record));
      // This device was unknown when the request left. If it has been reported since, the reported record is newer
      // than this one.
      else if (!readDeviceBaseInfo(record.sn)) storeDeviceRecord(record);
    }
    for (const sn of known) if (!records.some((record) => record.sn === sn)) deviceManager.removeDevice(sn);

    const old = useProjectDeviceStore.getState();
    const projectList = keepIfEqual(old.projectList, projects.data.list);
    const open = projectList.find(({ identify }) => identify === old.project?.identify);
    const isSimulated = 'isSimulated' in devices.data && devices.data.isSimulated === true;
    useProjectDeviceStore.setState({
      isSimulated,
      projectList,
      project: open ? keepIfEqual(old.project, open) : old.project,
    });
  });
  return undefined;
}

export function storeDeviceRecord(record: DeviceRecord): void {
  const { baseInfo, subcardList } = toDeviceSections(record);
  deviceManager.registerDevice(record.sn);
  deviceManager.storeAnswer(record.sn, DeviceStoreKey.subcardList, (old) => keepIfEqual(old, subcardList));
  deviceManager.storeAnswer(record.sn, DeviceStoreKey.baseInfo, (old) =>
    keepIfEqual(old, { ...baseInfo, usb: old?.usb, neutral: old?.neutral }),
  );
}

/**
 * True when a device is busy only because this console previews key frames on it. Such a state is not stored: it would
 * cover the editor that plays the key frames with a mask.
 */
export function isOwnKeyFraming({ sn, status, subStatus }: DeviceState): boolean {
  if (status !== DeviceBusinessState.isBusy || !subStatus?.includes(DeviceBusinessState.isPreviewKeyFraming))
    return false;
  return useEditorStore.getState().keyFrameList.some((playing) => playing === sn);
}
