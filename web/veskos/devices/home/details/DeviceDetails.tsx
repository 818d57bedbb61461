import { Route, Routes, useLocation, useNavigate } from 'react-router';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../../kit/controls/iconFont';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { leaveDevice } from '../../../device/project/deviceActions';
import { ROUTES } from '../../../foundation/config/routes';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../../foundation/stores/useDeviceValue';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { PanelRadioTabs } from '../../../foundation/ui/PanelRadioTabs';
import { AttributeArea } from '../../attributes/AttributeArea';
import { InterfaceCardTab } from '../../interfaceCards/InterfaceCard';
import { InterfaceCards } from '../../interfaceCards/InterfaceCards';
import { DeviceActivity } from '../condition/DeviceActivity';
import { useDeviceCondition } from '../condition/useDeviceCondition';
import { useDeviceCommands } from '../list/useDeviceCommands';
import { DeviceCards } from './DeviceCards';
import { HealthFacts, IdentityFacts, NetworkFacts } from './DeviceFacts';
import { DeviceNotice } from './DeviceNotice';
import { DeviceScreens } from './DeviceScreens';
import './deviceDetails.css';

/** The entered device as it is now. Each section follows its own part of the device's data. */
export function DeviceDetails() {
  const sn = useDeviceDataStore(({ selectDeviceKey }) => selectDeviceKey);
  return sn && <Details key={sn} sn={sn} />;
}

function Details({ sn }: { sn: string }) {
  const condition = useDeviceCondition(sn);
  return (
    <article className="device-details" data-condition={condition}>
      <Heading sn={sn} />
      <div className="columns">
        <div className="work">
          <DeviceTabs />
          <div className="body">
            <DeviceNotice sn={sn} />
            <Routes>
              <Route path={InterfaceCardTab.Input} element={<InterfaceCards sn={sn} tab={InterfaceCardTab.Input} />} />
              <Route
                path={InterfaceCardTab.Output}
                element={<InterfaceCards sn={sn} tab={InterfaceCardTab.Output} />}
              />
              <Route path="*" element={<Overview sn={sn} />} />
            </Routes>
          </div>
        </div>
        <AttributeArea sn={sn} />
      </div>
    </article>
  );
}

const TABS: readonly { path: string; titleId: MessageId }[] = [
  { path: ROUTES.device, titleId: 'device-home-overview' },
  { path: `${ROUTES.device}/${InterfaceCardTab.Input}`, titleId: 'device-home-inputs' },
  { path: `${ROUTES.device}/${InterfaceCardTab.Output}`, titleId: 'screen-attribute-output-nums' },
];

function DeviceTabs() {
  const { pathname } = useLocation();
  const navigate = useNavigate();
  return (
    <PanelRadioTabs
      tabArray={TABS.map(({ titleId }) => titleId)}
      clickedIndex={Math.max(
        0,
        TABS.findIndex(({ path }) => path === pathname),
      )}
      onClick={(index) => navigate(TABS[index]?.path ?? ROUTES.device, { replace: true })}
    />
  );
}

const Overview = ({ sn }: { sn: string }) => (
  <>
    <div className="facts">
      <IdentityFacts sn={sn} />
      <NetworkFacts sn={sn} />
      <HealthFacts sn={sn} />
    </div>
    <DeviceScreens sn={sn} />
    <DeviceCards sn={sn} />
  </>
);

function Heading({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const name = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device?.deviceName);
  // Removing is rare and hurts, so it stays in the list's menu.
  const commands = useDeviceCommands(sn).filter(({ isDangerous }) => !isDangerous);
  return (
    <header className="title-bar">
      <h1 className="ellipsis" title={name}>
        {name}
      </h1>
      <DeviceActivity sn={sn} />
      <div className="commands">
        {commands.map(({ key, icon, label, obstacle, run }) => (
          <KitButton
            key={key}
            data-command={key}
            type={key === 'logIn' ? 'primary' : 'default'}
            icon={<KitIcon type={icon} />}
            disabled={Boolean(obstacle)}
            title={obstacle}
            onClick={run}
          >
            {label}
          </KitButton>
        ))}
        <KitButton data-command="leave" icon={<KitIcon type="deviceList-leave" />} onClick={leaveDevice}>
          {formatMessage({ id: 'device-home-leave' })}
        </KitButton>
      </div>
    </header>
  );
}
