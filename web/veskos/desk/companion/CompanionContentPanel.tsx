/*
 * Chooses what to show for the chosen device by going through its obstacles in order: offline,
 * devices not known yet, no device, a running upgrade. Only when none applies does DeviceView
 * decide between the embedded page, a wait, and a button that starts or imports the plug-in. The
 * state of upgrades, loading and refreshing comes from plugInModel, so changes made there by other
 * parts show up here.
 */
import { Progress } from 'antd';
import { useStore } from 'zustand';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { ModelId } from '../../foundation/enums/device';
import { PluginPowerOption, PluginRunState, PluginUpgradeState } from '../../foundation/enums/plugins';
import type { MessageId } from '../../foundation/messages/lookup';
import { NoSelectionView } from '../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { plugInModel } from '../stores/plugInModel';
import { useSettledPower } from './CompanionDeviceItem';
import type { CompanionDevice } from './companionDevices';
import { EmbeddedPage } from './EmbeddedPage';
import type { CompanionTab } from './pluginManager';
import { StartingOverlay } from './StartingOverlay';
import { cancelUpgrade, importPlugIn } from './upgrades';

/**
 * The progress of an upgrade, in per cent, from which on it cannot be stopped: the old plug-in is being overwritten.
 */
const UNSTOPPABLE_RATE = 40;

const NO_DEVICE: Record<CompanionTab, MessageId> = {
  switcher: 'companion-switcher-no-device',
  orlanmini: 'companion-orlanmini-no-device',
};

interface CompanionContentPanelProps {
  device: CompanionDevice | undefined;
  /** Whether the devices of the tab are not known yet. */
  isAwaited: boolean;
  isOffline: boolean;
  tab: CompanionTab;
}

/** The companion page of the chosen device, or what can be done to have one. */
export function CompanionContentPanel({ device, isAwaited, isOffline, tab }: CompanionContentPanelProps) {
  // The hooks have to stay above the first early return, because React needs the same hooks in the
  // same order at each render.
  const formatMessage = useFormatMessage();
  const isLoading = useStore(plugInModel, (model) => model.isLoading);
  // Gives the stored entry itself and not a new object, so changes elsewhere in the store don't
  // render the panel again.
  const upgrade = useStore(plugInModel, ({ plugInUpgradeResult }) =>
    plugInUpgradeResult.find(({ sn, result }) => sn === device?.sn && result === PluginUpgradeState.upgrade),
  );
  // Comes first, so it also hides the page or the upgrade of a device that is still chosen.
  if (isOffline) {
    return <NoSelectionView icon="icon-Warning1" message={formatMessage({ id: 'device-offline-tip' })} />;
  }
  if (isAwaited) return <StartingOverlay messageId="plug-in-default-loading" />;
  if (!device) return <NoSelectionView message={formatMessage({ id: NO_DEVICE[tab] })} />;
  if (upgrade) return <UpgradeView sn={device.sn} rate={upgrade.rate} />;
  // The key gives each device its own DeviceView. Without it, the timer in useSettledPower would
  // be shared, and a click for the next device within 300 ms would cancel the choice made for the
  // one before.
  return (
    <>
      <DeviceView key={device.sn} device={device} />
      {isLoading && <StartingOverlay />}
    </>
  );
}

function DeviceView({ device }: { device: CompanionDevice }) {
  const formatMessage = useFormatMessage();
  // The power switch in the device list sets this to the current time at each press, so the
  // embedded page then gets a new timestamp.
  const refreshTime = useStore(plugInModel, (model) => model.refreshTime);
  const { sn, ip, modelId, hasPlugIn, isStart, deviceName } = device;
  const setPower = useSettledPower(sn);

  const isSmallDesk = modelId === ModelId.OrlanMini;
  // A small desk shows its page whatever hasPlugIn and isStart say.
  if (isSmallDesk || (hasPlugIn && isStart === PluginRunState.start)) {
    return <EmbeddedPage host={ip} timestamp={refreshTime} isSmallDesk={isSmallDesk} title={deviceName} />;
  }
  // Undefined means that it is not known yet whether there is a plug-in. This has to be asked
  // before the choice below, which would take undefined for a missing plug-in and offer to import
  // one.
  if (hasPlugIn === undefined) return <StartingOverlay messageId="plug-in-default-loading" />;
  return hasPlugIn ? (
    <NoSelectionView icon="companion-off" message={formatMessage({ id: 'default-tip' })}>
      <KitButton type="primary" id="enable-plug-in" onClick={() => setPower(PluginPowerOption.start)}>
        {formatMessage({ id: 'default-start-btn-text' })}
      </KitButton>
    </NoSelectionView>
  ) : (
    <NoSelectionView icon="companion-off" message={formatMessage({ id: 'plug-in-import-text' })}>
      <KitButton type="primary" id="import-plug-in" onClick={() => void importPlugIn([sn])}>
        {formatMessage({ id: 'plug-in-import-btn-text' })}
      </KitButton>
    </NoSelectionView>
  );
}

function UpgradeView({ sn, rate }: { sn: string; rate: number }) {
  const formatMessage = useFormatMessage();
  // At a rate of 39 the button is still there, and at 40 it is gone.
  return (
    <NoSelectionView icon="icon-loader-4-line" message={formatMessage({ id: 'plug-in-upgrade-tip' })}>
      <Progress className="plug-in-progress" percent={rate} format={() => `${rate}%`} />
      {rate < UNSTOPPABLE_RATE && (
        <KitButton id="cancel-upgrade" onClick={() => void cancelUpgrade(sn)}>
          {formatMessage({ id: 'common-action-cancel' })}
        </KitButton>
      )}
    </NoSelectionView>
  );
}
