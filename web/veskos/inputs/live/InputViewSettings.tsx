import { Eye, EyeOff } from 'lucide-react';
import { useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { CustomSwitch } from '../../../kit/controls/smallControls';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { IconButton } from '../../foundation/ui/IconButton';
import { InfoDialog } from '../../foundation/ui/InfoDialog';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { getProjectEchoSwitch, projectEchoAtom, setDeviceEchoSwitch, setProjectEchoSwitch } from './echoSwitches';
import './inputViewSettings.css';

/** Opens the dialog that switches live pictures on and off. Its icon is crossed out while the project has none. */
export function InputViewButton() {
  const formatMessage = useFormatMessage();
  const [isOpen, setOpen] = useState(false);
  const { isOn } = useProjectSwitch();
  return (
    <>
      <IconButton
        className={isOn ? undefined : 'hides'}
        icon={isOn ? Eye : EyeOff}
        label={formatMessage({ id: 'common-source-show-title' })}
        onClick={() => setOpen(true)}
      />
      {isOpen && <InputViewDialog onClose={() => setOpen(false)} />}
    </>
  );
}

export function InputViewDialog({ onClose }: { onClose(): void }) {
  const { project, isOn } = useProjectSwitch();
  const devices = useDeviceListStore(useShallow(({ deviceList }) => deviceList.map(({ sn }) => sn)));
  return (
    <InfoDialog titleId="common-source-show-title" onClose={onClose}>
      <ul className="input-view-settings">
        {project && (
          <li className="project">
            <Switch
              name={project.name}
              isOn={isOn}
              onChange={(value) => setProjectEchoSwitch(project.identify, value)}
            />
          </li>
        )}
        {devices.map((sn) => (
          <DeviceSwitch key={sn} sn={sn} isDisabled={!isOn} />
        ))}
      </ul>
    </InfoDialog>
  );
}

function useProjectSwitch() {
  const project = useProjectDeviceStore((state) => state.project);
  useAtomValue(projectEchoAtom);
  return { project, isOn: getProjectEchoSwitch(project?.identify) === OnOff.on };
}

/** The switch for the live pictures of one device. Draws nothing for a device without preview streams. */
function DeviceSwitch({ sn, isDisabled }: { sn: string; isDisabled: boolean }) {
  const name = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device?.deviceName ?? sn);
  const isOn = useDeviceValue(sn, DeviceStoreKey.sourceEchoSwitch, (value) => value !== OnOff.off);
  const isOffered = useDeviceValue(sn, DeviceStoreKey.xml, (description) => description?.echovideo()?.supports());
  if (!isOffered) return null;
  return (
    <li>
      <Switch name={name} isOn={isOn} isDisabled={isDisabled} onChange={(value) => setDeviceEchoSwitch(sn, value)} />
    </li>
  );
}

interface SwitchProps {
  name: string;
  isOn: boolean;
  /** Whether the switch cannot be used, because the whole project is off. */
  isDisabled?: boolean;
  onChange(value: OnOff): void;
}

function Switch({ name, isOn, isDisabled, onChange }: SwitchProps) {
  const formatMessage = useFormatMessage();
  return (
    <>
      <span className="ellipsis" title={name}>
        {name}
      </span>
      <CustomSwitch
        aria-label={name}
        title={isDisabled ? formatMessage({ id: 'input-echo-closed' }) : undefined}
        disabled={isDisabled}
        checked={isOn}
        onChange={(isNowOn) => onChange(isNowOn ? OnOff.on : OnOff.off)}
      />
    </>
  );
}
