import { CustomSwitch } from '../../../kit/controls/smallControls';
import { changeOrTell } from '../../api/changes/changeOrTell';
import type { ChangeReply } from '../../api/client/serviceReply';
import { postMonitorErrorBitEnable, postMonitorFanEnable } from '../../api/endpoints/monitoring';
import { postNodeBeacon } from '../../api/endpoints/topology';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { isDeviceBeaconSupported } from '../../api/stores/deviceLookup';
import { isDeviceOnline } from '../../api/stores/devicePageState';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { OnOff } from '../../foundation/enums/screen';
import { colon } from '../../foundation/messages/colon';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { DeviceRecord } from '../../foundation/types/device';
import type { MonitorAlarm } from '../../foundation/types/monitoring';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { PORT_STATE_TEXTS, readPortState } from '../outputs/netPorts';
import { netportColour, netportSignalState } from './monitoringRules';

interface MonitoredDevicesProps {
  alarms: readonly MonitorAlarm[];
  /** Is called after a switch was set. */
  onChange(): void;
}

/** The list of the devices with cabinets: their ports, the light by which they are found, and what they watch. */
export function MonitoredDevices({ alarms, onChange }: MonitoredDevicesProps) {
  const formatMessage = useFormatMessage();
  const devices = useDeviceListStore(({ deviceList }) => deviceList);
  const watched = devices.filter(({ sn }) => alarms.some((entry) => entry.sn === sn));
  return (
    <PanelSection className="monitored-devices" title={formatMessage({ id: 'monitor-control' })} note={watched.length}>
      <ul>
        {watched.map((device) => (
          <Device
            key={device.sn}
            device={device}
            settings={alarms.find(({ sn }) => sn === device.sn)?.settings}
            onChange={onChange}
          />
        ))}
      </ul>
    </PanelSection>
  );
}

interface DeviceProps {
  device: DeviceRecord;
  settings: MonitorAlarm['settings'];
  onChange(): void;
}

function Device({ device, settings, onChange }: DeviceProps) {
  const formatMessage = useFormatMessage();
  const { sn, deviceName } = device;
  const ports = useDeviceSection(sn, DeviceStoreKey.netPortList) ?? [];
  const cabinets = useDeviceSection(sn, DeviceStoreKey.cabinetList) ?? [];
  useDeviceSection(sn, DeviceStoreKey.xml);
  const shares = useLedScreenStore(({ ledScreenList }) => ledScreenList);
  const placed = new Set(
    shares
      .filter((share) => share.sn === sn)
      .flatMap(({ canvasInfoList }) => canvasInfoList.flatMap(({ topologyList }) => topologyList))
      .map(({ cabinetID }) => cabinetID),
  );
  const needed = new Set(
    'bcpList' in cabinets
      ? []
      : cabinets.flatMap(({ cabinetID, netportID }) => (placed.has(cabinetID) ? netportID : [])),
  );

  async function set(send: () => Promise<ChangeReply>): Promise<void> {
    await changeOrTell(sn, send);
    onChange();
  }

  const beacon = [
    'monitor-control-beacon',
    device.deviceBeacon === OnOff.on,
    (on: boolean) => postNodeBeacon({ enable: on, snList: [sn] }),
  ] as const;
  const switches = [
    ...(isDeviceBeaconSupported(sn) ? [beacon] : []),
    [
      'monitor-control-error-bit',
      settings?.isErrorBitOn,
      (on: boolean) => postMonitorErrorBitEnable({ enable: on, snList: [sn] }),
    ],
    ['monitor-control-fan', settings?.isFanOn, (on: boolean) => postMonitorFanEnable({ enable: on, snList: [sn] })],
  ] as const;

  return (
    <li data-device={sn}>
      <strong className="ellipsis" title={deviceName}>
        {deviceName}
      </strong>
      {isDeviceOnline(device) ? (
        <ul className="ports" aria-label={formatMessage({ id: 'monitor-log-network-port' })}>
          {ports.map((port) => {
            const { netportID, netportIndex, linkState } = port;
            // The state of a port that stands by for another one goes by its own cable.
            const signal = netportSignalState(linkState, false);
            const colour = netportColour(linkState, signal, needed.has(netportID));
            return (
              <li
                key={`${netportID} ${port.fiberPortId}`}
                data-colour={colour}
                title={`${netportIndex + 1}${colon()}${formatMessage({ id: PORT_STATE_TEXTS[readPortState(port, device.fibers)] })}`}
              >
                {netportIndex + 1}
              </li>
            );
          })}
        </ul>
      ) : (
        // The last states of its ports say nothing any more.
        <span className="quiet">{formatMessage({ id: 'offline' })}</span>
      )}
      <div className="switches">
        {switches.map(([id, isOn, send]) => (
          // biome-ignore lint/a11y/noLabelWithoutControl: the switch in it is its control.
          <label key={id}>
            <CustomSwitch
              size="small"
              data-switch={id}
              aria-label={formatMessage({ id })}
              checked={isOn ?? true}
              onChange={(on) => set(() => send(on))}
            />
            {formatMessage({ id })}
          </label>
        ))}
      </div>
    </li>
  );
}
