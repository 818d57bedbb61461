/*
 * Draws the page of the device that the store holds as selected: a heading with commands, the open
 * tab and, where tab and series allow, the attribute area. The route alone decides the tab. A
 * click on a tab only navigates, and the new path comes back through useDeviceTabs. React keys do
 * the resetting: another serial number rebuilds the page, another tab rebuilds its body, and the
 * start or end of a project replacement rebuilds everything below the heading.
 */
import { useLocation, useNavigate } from 'react-router';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../../kit/controls/iconFont';
import { LayoutLoading, LoadingContext, LoadingType } from '../../../api/loading/LayoutLoading';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { getDeviceStateTip } from '../../../device/capabilities/deviceState';
import { leaveDevice } from '../../../device/project/deviceActions';
import { PROJECT_REPLACING_STATES } from '../../../foundation/enums/device';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import { useDeviceValue } from '../../../foundation/stores/useDeviceValue';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { PanelRadioTabs } from '../../../foundation/ui/PanelRadioTabs';
import { AttributeArea } from '../../attributes/AttributeArea';
import { useSwitchFailureAlerts } from '../../sourceBackup/useSwitchFailureAlerts';
import { DeviceActivity } from '../condition/DeviceActivity';
import { DeviceUpgradeStatus } from '../condition/DeviceUpgradeStatus';
import { useDeviceCondition } from '../condition/useDeviceCondition';
import { useDeviceCommands } from '../list/useDeviceCommands';
import { DeviceNotice } from './DeviceNotice';
import { DEVICE_TABS, type DeviceTab, hasCards, toTabRoute } from './deviceTabs';
import './deviceDetails.css';

/** The page of the entered device: its name and commands, and below them one of its tabs. */
export function DeviceDetails() {
  const sn = useDeviceDataStore(({ selectDeviceKey }) => selectDeviceKey);
  // Without a selected device the empty value itself is returned, which React draws as nothing.
  // The key turns a change of device into a fresh mount, so no state of the former device is
  // carried over.
  return sn && <Details key={sn} sn={sn} />;
}

function Details({ sn }: { sn: string }) {
  const condition = useDeviceCondition(sn);
  // Gives the status itself while it is one of the replacing states, and undefined otherwise.
  // During isApplyRestore it holds that status, which also picks the words of the overlay; back at
  // businessFree it is undefined and the overlay goes.
  const replacement = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) =>
    PROJECT_REPLACING_STATES.find((status) => status === device?.status),
  );
  // Compared with undefined, so that the answer does not depend on whether the value of a state is
  // falsy. As a key below, it changes twice for each replacement, at its start and at its end.
  const isReplaced = replacement !== undefined;
  // Called here and not inside a tab, so it stays mounted while tabs change and the columns are
  // rebuilt.
  useSwitchFailureAlerts(sn);
  const { tabs, shown, hasAttributes } = useDeviceTabs(sn);
  const { Content } = shown;
  return (
    <article className="device-details" data-condition={condition}>
      <Heading sn={sn} />
      {/* Another project begins all anew: what was ticked, typed or asked before may be about things of the same ids. */}
      <div key={String(isReplaced)} className="columns">
        <div className="work">
          <DeviceTabs tabs={tabs} shown={shown} />
          <div key={shown.titleId} className="body">
            <DeviceNotice sn={sn} />
            <Content sn={sn} />
          </div>
        </div>
        {hasAttributes && <AttributeArea sn={sn} />}
        {isReplaced && (
          <LoadingContext value={{ styleType: LoadingType.conditionLoading, label: getDeviceStateTip(replacement) }}>
            <LayoutLoading />
          </LoadingContext>
        )}
      </div>
    </article>
  );
}

/**
 * Gives the tabs of a device, the open one, and whether the attribute area stands beside it. If the device does not have
 * the tab, as after a change of the device, the first one opens.
 */
function useDeviceTabs(sn: string) {
  const { pathname } = useLocation();
  const seriesType = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device?.seriesType);
  const modelId = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device?.modelId);
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  // A tab without isOffered is there for each device: the optional call gives undefined, which
  // becomes true. A plain false stays false, because ?? replaces only null and undefined.
  const tabs = DEVICE_TABS.filter(({ isOffered }) => isOffered?.({ seriesType, modelId }, description) ?? true);
  // The path has to match a route exactly, and only offered tabs are searched. If the address
  // names a tab that this device lacks, the first tab is shown while the address stays as it is.
  const shown = tabs.find((tab) => toTabRoute(tab) === pathname) ?? DEVICE_TABS[0];
  // Both the tab and the series have to agree. A series without cards gets no attribute area on
  // whichever tab is open.
  return { tabs, shown, hasAttributes: shown.hasAttributes && hasCards({ seriesType }) };
}

/**
 * The tab bar knows only positions. Titles go in by the order of tabs, and the clicked index is
 * looked up in that same array, so both must come from one list. The shown tab is found by
 * identity, which works because filtering keeps the objects of DEVICE_TABS.
 */
function DeviceTabs({ tabs, shown }: { tabs: readonly DeviceTab[]; shown: DeviceTab }) {
  // Tabs replace the history entry instead of adding one, so going back leaves the device page
  // rather than stepping through the tabs seen before.
  const navigate = useNavigate();
  return (
    <PanelRadioTabs
      tabArray={tabs.map(({ titleId }) => titleId)}
      clickedIndex={tabs.indexOf(shown)}
      onClick={(index) => navigate(toTabRoute(tabs[index] ?? DEVICE_TABS[0]), { replace: true })}
    />
  );
}

/**
 * Stands outside the part that is rebuilt during a replacement, so its state and its buttons
 * outlast it.
 */
function Heading({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const name = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device?.deviceName);
  // Removing is left out: it is rare and does harm, so it stays in the list's menu.
  const commands = useDeviceCommands(sn).filter(({ isDangerous }) => !isDangerous);
  // The obstacle of a command serves twice: any text disables the button, and the same text is its
  // tooltip, which tells why. Leaving is added by hand after the listed commands and has no
  // obstacle, so the operator can get out of the page in whatever state the device is.
  return (
    <header className="title-bar">
      <h1 className="ellipsis" title={name}>
        {name}
      </h1>
      <DeviceActivity sn={sn} />
      <DeviceUpgradeStatus sn={sn} />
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
