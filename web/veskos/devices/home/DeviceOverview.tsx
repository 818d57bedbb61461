import { Alert } from 'antd';
import { useSyncExternalStore } from 'react';
import type { Failure } from '../../api/client/serviceReply';
import { DeviceBusinessState, ModelDisplayName, ModelId } from '../../foundation/enums/device';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import type { MessageId } from '../../foundation/messages/lookup';
import type { DeviceRecord, ProjectRecord } from '../../foundation/types/device';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { DeviceFeed } from './followDevices';
import './DeviceOverview.css';

const STATE_TEXTS = {
  online: 'device-state-online',
  busy: 'device-state-busy',
  offline: 'offline',
  unknown: 'device-state-unknown',
} satisfies Record<string, MessageId>;

/** Every device that the service knows, by project. */
export function DeviceOverview({ devices }: { devices: DeviceFeed }) {
  const formatMessage = useFormatMessage();
  const { lists, trouble } = useSyncExternalStore(devices.subscribe, devices.getSnapshot);
  return (
    <main className="device-overview">
      <h1>{formatMessage({ id: 'common-nav-devices' })}</h1>
      {trouble && <Trouble {...trouble} />}
      {!lists && !trouble && <p className="hint">{formatMessage({ id: 'device-list-searching' })}</p>}
      {lists?.devices.length === 0 && <p className="hint">{formatMessage({ id: 'no-device-discovered-tips' })}</p>}
      {lists &&
        groupByProject(lists.devices, lists.projects, formatMessage({ id: 'default-project' })).map(
          ({ identify, name, members }) => (
            <section key={identify}>
              <h2>{name}</h2>
              <ul>
                {members.map((device) => (
                  <DeviceCard key={device.sn} device={device} isCurrent={!trouble} />
                ))}
              </ul>
            </section>
          ),
        )}
    </main>
  );
}

function Trouble({ code, message }: Failure) {
  const formatMessage = useFormatMessage();
  const id = code === ReplyCode.failure ? 'service-connection-lost' : 'device-list-unreadable';
  return <Alert type="warning" showIcon title={formatMessage({ id }, { reason: `${message} (${code})` })} />;
}

function DeviceCard({ device, isCurrent }: { device: DeviceRecord; isCurrent: boolean }) {
  const formatMessage = useFormatMessage();
  const { sn, deviceName, modelId, ip, version } = device;
  const state = isCurrent ? describeState(device) : 'unknown';
  return (
    <li data-sn={sn} data-state={state}>
      <h3 title={deviceName}>{deviceName}</h3>
      <span className="state">{formatMessage({ id: STATE_TEXTS[state] })}</span>
      <dl>
        <dt>{formatMessage({ id: 'device-colunms-mode' })}</dt>
        <dd>{ModelDisplayName[ModelId[modelId] as keyof typeof ModelId] ?? 'NA'}</dd>
        <dt>{formatMessage({ id: 'device-colunms-ip' })}</dt>
        <dd>{ip}</dd>
        <dt>{formatMessage({ id: 'device-info-base-firmwareVersion' })}</dt>
        <dd>{version}</dd>
        <dt>{formatMessage({ id: 'device-info-base-sn' })}</dt>
        <dd>{sn}</dd>
      </dl>
    </li>
  );
}

function describeState({ online, status = DeviceBusinessState.businessFree }: DeviceRecord) {
  if (!online) return 'offline';
  return status === DeviceBusinessState.businessFree ? 'online' : 'busy';
}

function groupByProject(devices: DeviceRecord[], projects: ProjectRecord[], nameOfRest: string) {
  const projectOf = ({ sn }: DeviceRecord) => projects.find(({ snList }) => snList.includes(sn))?.identify ?? '';
  return [...projects, { identify: '', name: nameOfRest }]
    .map(({ identify, name }) => ({
      identify,
      name,
      members: devices.filter((device) => projectOf(device) === identify),
    }))
    .filter(({ members }) => members.length > 0);
}
