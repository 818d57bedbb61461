/*
 * Draws the side list of the plug-in manager and the tools that act on its devices. Its state
 * comes from pluginManagerStore: the tab picks the devices, and isEditing decides between the
 * button that starts choosing and the toolbar for the checked ones. Clicks go to functions of
 * pluginManager or upgrades, and what these change in the store comes back through useStore as a
 * new drawing. The power tools are enabled by listPowerOptions, which works from the plug-in
 * states of the checked devices.
 */
import { Popover } from 'antd';
import { useStore } from 'zustand';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { isRuntimeIn, NO_RUNTIMES } from '../../foundation/config/runtimeGroups';
import { PluginPowerOption, PluginRunState } from '../../foundation/enums/plugins';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelRadioTabs } from '../../foundation/ui/PanelRadioTabs';
import { CompanionDeviceTree } from './CompanionDeviceTree';
import type { CompanionDevice } from './companionDevices';
import { PageKeysDiagram } from './PageKeysDiagram';
import {
  type CompanionTab,
  enterEditing,
  leaveEditing,
  listTabDevices,
  pluginManagerStore,
  showTab,
  startOrExitChecked,
} from './pluginManager';
import { importPlugIn } from './upgrades';

/**
 * The order must match the labels in tabArray below, because the tabs report an index: 0 is
 * 'switcher' and 1 is 'orlanmini'.
 */
const TABS: readonly CompanionTab[] = ['switcher', 'orlanmini'];
const COMPANION_TAB_HIDDEN_RUNTIMES = NO_RUNTIMES;

/** Whether the manager has a tab for small desks. Only one edition of the console knows them. */
function hasTabs(): boolean {
  // Without a configuration both values are undefined, so the comparison fails and no tabs are
  // shown.
  const { name, runtime } = ConfigManage.getCfg() ?? {};
  return name?.toLowerCase() === 'tintaflux' && !isRuntimeIn(COMPANION_TAB_HIDDEN_RUNTIMES, runtime);
}

/**
 * Being offline takes away the button that starts choosing, but it does not end a choice already
 * begun: the toolbar depends on the tab and isEditing alone.
 */
export function CompanionDeviceListPanel({ isOffline }: { isOffline: boolean }) {
  const formatMessage = useFormatMessage();
  const manager = useStore(pluginManagerStore);
  const { tab, isEditing } = manager;
  // When this is empty, manager.lists tells why: without an entry for the tab nothing is drawn,
  // while an entry with no devices brings the text that there are none.
  const devices = listTabDevices(manager);
  return (
    <aside className="companion-list" aria-label={formatMessage({ id: 'device-list' })}>
      <h2 className="title-bar">{formatMessage({ id: 'device-list' })}</h2>
      {hasTabs() && (
        <PanelRadioTabs
          tabArray={['common-device-switcher', 'orlan-mini']}
          clickedIndex={TABS.indexOf(tab)}
          onClick={(index) => showTab(TABS[index] ?? 'switcher')}
        />
      )}
      {tab === 'orlanmini' && <PageKeyHint />}
      {tab === 'switcher' && isEditing && <Tools devices={devices} />}
      {tab === 'switcher' && !isEditing && !isOffline && devices.length > 0 && (
        <div className="companion-tools">
          <KitButton size="small" onClick={enterEditing}>
            {formatMessage({ id: 'common-action-select' })}
          </KitButton>
        </div>
      )}
      {devices.length > 0 ? (
        <CompanionDeviceTree devices={devices} />
      ) : (
        manager.lists[tab] && <p className="no-rows">{formatMessage({ id: 'companion-no-device' })}</p>
      )}
    </aside>
  );
}

/**
 * Lists what can be done with the checked devices. One without a plug-in, or with a plug-in in no known state, does not
 * count.
 */
export function listPowerOptions(checked: readonly CompanionDevice[]): PluginPowerOption[] {
  // The state is compared with undefined and not tested for truth, so that a state whose value is
  // 0 would still count.
  const known = checked.filter(({ isStart, hasPlugIn }) => isStart !== undefined && hasPlugIn);
  if (known.length === 0) return [];
  // A plug-in that is still starting counts as on, so it can be closed but is not offered another
  // start.
  const isOn = ({ isStart }: CompanionDevice) =>
    isStart === PluginRunState.start || isStart === PluginRunState.starting;
  // The check for an empty list must come first, since every() is true for no devices and would
  // offer closing. One running and one starting device give only exit; one running and one stopped
  // give both options; two stopped give only start.
  if (known.every(isOn)) return [PluginPowerOption.exit];
  return known.some(isOn) ? [PluginPowerOption.start, PluginPowerOption.exit] : [PluginPowerOption.start];
}

/**
 * All tools stay in view and are merely disabled when they do not apply, so the toolbar keeps its
 * shape while boxes are checked.
 */
function Tools({ devices }: { devices: readonly CompanionDevice[] }) {
  const formatMessage = useFormatMessage();
  const checkedSns = useStore(pluginManagerStore, (manager) => manager.checkedSns);
  // Power options count only checked devices that are also in the list of this tab, whereas the
  // upgrade takes checkedSns as they are.
  const options = listPowerOptions(devices.filter(({ sn }) => checkedSns.includes(sn)));
  const tools = [
    { id: 'upgrade-companion', isOffered: checkedSns.length > 0, act: () => importPlugIn(checkedSns) },
    ...(
      [
        ['virtual-device-start', PluginPowerOption.start],
        ['virtual-device-close', PluginPowerOption.exit],
      ] as const
    ).map(([id, option]) => ({
      id,
      isOffered: options.includes(option),
      // Only the option is handed over, not the devices that were counted for it here.
      act: () => startOrExitChecked(option),
    })),
  ] as const;
  return (
    <div className="companion-tools" role="toolbar">
      {tools.map(({ id, isOffered, act }) => (
        <KitButton key={id} size="small" data-tool={id} disabled={!isOffered} onClick={() => void act()}>
          {formatMessage({ id })}
        </KitButton>
      ))}
      <KitButton size="small" type="text" onClick={leaveEditing}>
        {formatMessage({ id: 'common-action-cancel' })}
      </KitButton>
    </div>
  );
}

/**
 * The diagram opens on focus as well as on hover, which is why its trigger is a real button that
 * the keyboard can reach.
 */
function PageKeyHint() {
  const formatMessage = useFormatMessage();
  return (
    <p className="page-key-hint">
      {formatMessage({ id: 'companion-orlanmini-page-key-tip' })}{' '}
      <Popover content={<PageKeysDiagram />} trigger={['hover', 'focus']}>
        <button type="button" className="link">
          {formatMessage({ id: 'companion-orlanmini-schematic-diagram' })}
        </button>
      </Popover>
    </p>
  );
}
