import { readDeviceReport } from '../../../common/frames/index';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import type { DeviceRecord, ProjectRecord } from '../../foundation/types/device';

const REQUEST_TIMEOUT_MS = 6000;
const RECONNECT_PAUSE_MS = 1000;
/** The service sends a sign of life every five seconds; three may go missing. */
const SILENCE_LIMIT_MS = 15_000;

const DEVICE_TAGS = [DeviceReportTag.tag050106, DeviceReportTag.renameDeviceTag, DeviceReportTag.BLOCK_STATUS_TAG];

export interface KnownDevices {
  /** Absent until the service has answered once. */
  lists?: { devices: DeviceRecord[]; projects: ProjectRecord[] };
  /** Why the lists may no longer be true. */
  trouble?: string;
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
    const socket = new WebSocket(`ws://${location.host}/vesko/v1/vexhub/ws`);
    socket.binaryType = 'arraybuffer';
    let watchdog: ReturnType<typeof setTimeout> | undefined;
    let isOver = false;
    let isReadQueued = false;
    let reading = Promise.resolve();

    function startOver(trouble: string): void {
      if (isOver) return;
      isOver = true;
      clearTimeout(watchdog);
      socket.close();
      publish({ lists: known.lists, trouble });
      setTimeout(connect, RECONNECT_PAUSE_MS);
    }

    function expectSignOfLife(): void {
      clearTimeout(watchdog);
      watchdog = setTimeout(() => startOver('The device service is silent.'), SILENCE_LIMIT_MS);
    }

    /** One read at a time, and one more for all the reports that came during it. */
    function readAgain(): void {
      if (isReadQueued) return;
      isReadQueued = true;
      reading = reading
        .then(async () => {
          isReadQueued = false;
          const [devices, projects] = await Promise.all([
            getList<DeviceRecord>('node/list-detail'),
            getList<ProjectRecord>('vexhub/project'),
          ]);
          if (!isOver) publish({ lists: { devices, projects } });
        })
        .catch((error: Error) => startOver(`The device list could not be read: ${error.message}.`));
    }

    expectSignOfLife();
    socket.onopen = readAgain;
    socket.onclose = () => startOver('There is no connection to the device service.');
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

async function getList<Entry>(path: string): Promise<Entry[]> {
  const response = await fetch(`/vesko/v1/${path}`, { signal: AbortSignal.timeout(REQUEST_TIMEOUT_MS) });
  if (!response.ok) throw new Error(`status ${response.status}`);
  const { code, message, data } = await response.json();
  if (code !== 0) throw new Error(`${message} (${code})`);
  return data?.list ?? [];
}
