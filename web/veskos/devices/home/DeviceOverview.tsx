import { useSyncExternalStore } from 'react';
import { DeviceBusinessState, ModelDisplayName, ModelId } from '../../foundation/enums/device';
import type { DeviceRecord, ProjectRecord } from '../../foundation/types/device';
import type { DeviceFeed } from './followDevices';
import './DeviceOverview.css';

/** Every device that the service knows, by project. */
export function DeviceOverview({ devices }: { devices: DeviceFeed }) {
  const { lists, trouble } = useSyncExternalStore(devices.subscribe, devices.getSnapshot);
  return (
    <main className="device-overview">
      <h1>Devices</h1>
      {trouble && <p role="alert">{trouble} Trying again…</p>}
      {!lists && !trouble && <p className="hint">Looking for devices…</p>}
      {lists?.devices.length === 0 && <p className="hint">No devices found. Please check the device connection.</p>}
      {lists &&
        groupByProject(lists.devices, lists.projects).map(({ identify, name, members }) => (
          <section key={identify}>
            <h2>{name}</h2>
            <ul>
              {members.map((device) => (
                <DeviceCard key={device.sn} device={device} isCurrent={!trouble} />
              ))}
            </ul>
          </section>
        ))}
    </main>
  );
}

function DeviceCard({ device, isCurrent }: { device: DeviceRecord; isCurrent: boolean }) {
  const { sn, deviceName, modelId, ip, version } = device;
  const state = isCurrent ? describeState(device) : 'Unknown';
  return (
    <li data-sn={sn} data-state={state}>
      <h3 title={deviceName}>{deviceName}</h3>
      <span className="state">{state}</span>
      <dl>
        <dt>Model</dt>
        <dd>{ModelDisplayName[ModelId[modelId] as keyof typeof ModelId] ?? 'NA'}</dd>
        <dt>Address</dt>
        <dd>{ip}</dd>
        <dt>Firmware</dt>
        <dd>{version}</dd>
        <dt>Serial number</dt>
        <dd>{sn}</dd>
      </dl>
    </li>
  );
}

function describeState({ online, status = DeviceBusinessState.businessFree }: DeviceRecord) {
  if (!online) return 'Offline';
  return status === DeviceBusinessState.businessFree ? 'Online' : 'Busy';
}

function groupByProject(devices: DeviceRecord[], projects: ProjectRecord[]) {
  const projectOf = ({ sn }: DeviceRecord) => projects.find(({ snList }) => snList.includes(sn))?.identify ?? '';
  return [...projects, { identify: '', name: 'In no project' }]
    .map(({ identify, name }) => ({
      identify,
      name,
      members: devices.filter((device) => projectOf(device) === identify),
    }))
    .filter(({ members }) => members.length > 0);
}
