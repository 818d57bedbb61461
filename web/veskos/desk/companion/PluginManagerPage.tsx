/*
 * Puts the device list beside the content of the chosen device and shows a dialog when that
 * device's upgrade has failed. The page reads pluginManagerStore once, derives the device and
 * whether it is offline, and hands both down, so that list and content agree.
 */
import { useStore } from 'zustand';
import { DeviceOnlineState } from '../../foundation/enums/device';
import type { MessageId } from '../../foundation/messages/lookup';
import { InfoDialog } from '../../foundation/ui/InfoDialog';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { CompanionContentPanel } from './CompanionContentPanel';
import { CompanionDeviceListPanel } from './CompanionDeviceListPanel';
import { findCurrentDevice, pluginManagerStore } from './pluginManager';
import './companion.css';

/** The plug-ins of the project's devices: a list, and beside it what the chosen device has. */
export function PluginManagerPage() {
  const manager = useStore(pluginManagerStore);
  const device = findCurrentDevice(manager);
  // With no device chosen only the service counts. Once there is one, every state other than
  // online is treated as offline.
  const isOffline = manager.isServiceAway || Boolean(device && device.online !== DeviceOnlineState.online);
  return (
    <div className="plugin-manager">
      <CompanionDeviceListPanel isOffline={isOffline} />
      <section className="companion-content">
        <CompanionContentPanel
          device={device}
          isAwaited={!manager.lists[manager.tab]}
          isOffline={isOffline}
          tab={manager.tab}
        />
      </section>
      <UpgradeFailure sn={device?.sn} />
    </div>
  );
}

/** Why the upgrade of a device's plug-in has failed, until it has been read. */
function UpgradeFailure({ sn }: { sn: string | undefined }) {
  const formatMessage = useFormatMessage();
  // Failures are matched to the chosen device, so one of another device waits until that is
  // chosen. The first match is shown, but closing the dialog removes all entries with this serial
  // number.
  const failure = useStore(pluginManagerStore, (manager) => manager.upgradeErrMessage.find((one) => one.sn === sn));
  if (!failure) return null;
  return (
    <InfoDialog
      titleId="plug-in-upgrade-failed"
      widthPx={400}
      onClose={() =>
        pluginManagerStore.setState(({ upgradeErrMessage }) => ({
          upgradeErrMessage: upgradeErrMessage.filter((one) => one.sn !== sn),
        }))
      }
    >
      {formatMessage({ id: `plug-in-upgrade-failed-${failure.errCode}` as MessageId })}
    </InfoDialog>
  );
}
