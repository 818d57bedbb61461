import { Popover } from 'antd';
import { type ComponentType, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../kit/controls/iconFont';
import { useDeviceUniformStatusStore } from '../../device/core/uniformStatusStore';
import { ModelId } from '../../foundation/enums/device';
import { MachineTestState, UsbLinkState, UsbPosition } from '../../foundation/enums/diagnostics';
import { InterfaceType } from '../../foundation/enums/interface';
import { PtpStatus } from '../../foundation/enums/synchronisation';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import type { DeviceRecord } from '../../foundation/types/device';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { ConnectorIcon } from './PanelConnector';

const FRONT_VIEWS: Readonly<Partial<Record<ModelId, ComponentType<{ sn: string }>>>> = {
  [ModelId.Tavik]: FrontNetworkPorts,
  [ModelId.Morv]: FrontNetworkPorts,
  [ModelId.Fyrn3]: FrontUsbView,
};

interface FrontPanelStatusButtonProps {
  modelId: ModelId | undefined;
  sn: string | undefined;
  defaultOpen?: boolean;
}

/** The button that shows the ports on the front of a device. Most models have none there. */
export function FrontPanelStatusButton({ modelId, sn, defaultOpen = false }: FrontPanelStatusButtonProps) {
  const formatMessage = useFormatMessage();
  const [isOpen, setOpen] = useState(defaultOpen);
  const View = modelId === undefined ? undefined : FRONT_VIEWS[modelId];
  if (!View || !sn) return null;
  return (
    <Popover
      trigger="click"
      placement="bottom"
      zIndex={200}
      destroyOnHidden
      open={isOpen}
      onOpenChange={setOpen}
      content={<View sn={sn} />}
    >
      <KitButton className="front-panel-button" icon={<KitIcon type="icon-eye-fill" />}>
        {formatMessage({ id: 'device-front-status' })}
      </KitButton>
    </Popover>
  );
}

interface FrontPortProps {
  type: InterfaceType;
  label: string;
  /** Gives the state of a port, or nothing for one that does not tell it. */
  state: 'haveSignal' | 'noSignal' | undefined;
  testState?: MachineTestState;
  isVertical?: boolean;
}

const PORT_SIDE = 32;

function FrontPort({ type, label, state, testState = MachineTestState.none, isVertical = false }: FrontPortProps) {
  const formatMessage = useFormatMessage();
  const text = state && formatMessage({ id: state === 'haveSignal' ? 'monitor-linked' : 'monitor-no-link' });
  return (
    <span className="front-port" data-state={state} data-test={MachineTestState[testState]} title={text}>
      <svg viewBox={`0 0 ${PORT_SIDE} ${PORT_SIDE}`} role="img" aria-label={[label, text].filter(Boolean).join(' · ')}>
        <ConnectorIcon
          type={type}
          state={state ?? 'noSignal'}
          turn={isVertical ? 90 : 0}
          width={PORT_SIDE}
          height={PORT_SIDE}
        />
      </svg>
      {label}
    </span>
  );
}

const stateOf = (linkState: UsbLinkState | undefined) => (linkState === UsbLinkState.link ? 'haveSignal' : 'noSignal');

const findUsb = (device: DeviceRecord | undefined, position: UsbPosition) =>
  device?.usb?.find((entry) => entry.position === position);

export function FrontUsbView({ sn }: { sn: string }) {
  const entry = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => findUsb(device, UsbPosition.front));
  return (
    <FrontPort
      type={InterfaceType.USB3}
      label="USB 2.0"
      state={stateOf(entry?.linkState)}
      testState={entry?.machineTestState}
    />
  );
}

/** The two ports through which devices pass on their common clock. */
export function FrontNetworkPorts({ sn }: { sn: string }) {
  const status = useDeviceUniformStatusStore(({ deviceUniformStatusData }) =>
    deviceUniformStatusData.find((entry) => entry.sn === sn),
  )?.ptpStatus;
  const hasClock = (status ?? PtpStatus.closed) !== PtpStatus.closed;
  return (
    <>
      <FrontPort type={InterfaceType.ETH} label="IN" state={hasClock ? 'haveSignal' : 'noSignal'} />
      <FrontPort type={InterfaceType.ETH} label="OUT" state={undefined} />
    </>
  );
}
