import { readDeviceReport } from '../../../common/frames/index';
import { send } from '../../api/client/send';
import { type Failure, failedReply, isSuccess } from '../../api/client/serviceReply';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import type { DeviceRecord, ProjectRecord } from '../../foundation/types/device';

const RECONNECT_PAUSE_MS = 1000;
/** The service sends a sign of life every five seconds; three may go missing. */
const SILENCE_LIMIT_MS = 15_000;

const DEVICE_TAGS = [DeviceReportTag.tag050106, DeviceReportTag.renameDeviceTag, DeviceReportTag.BLOCK_STATUS_TAG];

interface DeviceLists {
  devices: DeviceRecord[];
  projects: ProjectRecord[];
}

export interface KnownDevices {
  /** Absent until the service has answered once. */
  lists?: DeviceLists;
  /** Why the lists may no longer be true. */
  trouble?: Failure;
}

export type DeviceFeed = ReturnType<typeof followDevices>;

/** Keeps the service's lists of devices and projects: read on every connection, and again when a device reports. */
export function followDevices() {
  const listeners = new Set<() => void>();
  let known: KnownDevices = {};

  function publish(next: KnownDevices): void {
    known = next;
    for (const listener of listeners) listener();
  }

  function connect(): void {
    const socket = new WebSocket(ConfigManage.getCfg()?.wsURL ?? '');
    socket.binaryType = 'arraybuffer';
    let watchdog: ReturnType<typeof setTimeout> | undefined;
    let isOver = false;
    let isReadQueued = false;
    let reading = Promise.resolve();

    function startOver(trouble: Failure): void {
      if (isOver) return;
      isOver = true;
      clearTimeout(watchdog);
      socket.close();
      publish({ lists: known.lists, trouble });
      setTimeout(connect, RECONNECT_PAUSE_MS);
    }

    function expectSignOfLife(): void {
      clearTimeout(watchdog);
      watchdog = setTimeout(() => startOver(failedReply()), SILENCE_LIMIT_MS);
    }

    /** One read at a time, and one more for all the reports that came during it. */
    function readAgain(): void {
      if (isReadQueued) return;
      isReadQueued = true;
      reading = reading
        .then(async () => {
          isReadQueued = false;
          const lists = await readLists();
          if ('code' in lists) startOver(lists);
          else if (!isOver) publish({ lists });
        })
        .catch(() => startOver(failedReply()));
    }

    expectSignOfLife();
    socket.onopen = readAgain;
    socket.onclose = () => startOver(failedReply());
    socket.onmessage = ({ data }) => {
      expectSignOfLife();
      if (DEVICE_TAGS.includes(readDeviceReport(data).tag)) readAgain();
    };
  }

  connect();
  return {
    getSnapshot: () => known,
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}

/** Gives the lists, or the reply that stood in their way. */
async function readLists(): Promise<DeviceLists | Failure> {
  const [devices, projects] = await Promise.all([
    // Without device headers the service answers with every device.
    send('GET node/list-detail', { client: 'whitelistApiClient' }),
    send('GET vexhub/project'),
  ]);
  if (!isSuccess(devices)) return devices;
  if (!isSuccess(projects)) return projects;
  return { devices: 'list' in devices.data ? devices.data.list : [], projects: projects.data.list };
}
