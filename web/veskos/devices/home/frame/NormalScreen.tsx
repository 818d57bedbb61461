import { type ReactNode, useEffect } from 'react';
import { useLocation } from 'react-router';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { isDeviceVersionMismatch } from '../../../device/project/isDeviceVersionMismatch';
import { isVirtualDevice } from '../../../device/project/projectMembers';
import { startingDevicesAtom } from '../../../device/project/virtualDevices';
import { isAboutDevice, matchesUpgradeRoute } from '../../../foundation/config/routes';
import { logger } from '../../../foundation/logging/logger';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { NoSelectionView } from '../../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { chooseFrameBranch } from './frameBranch';
import { HomeLink } from './HomeLink';
import { NoDeviceView } from './NoDeviceView';
import { VersionMismatchView } from './VersionMismatchView';

/**
 * The frame of a page's content. A page about the entered device is shown while that can be worked with. Otherwise the
 * frame says why not.
 */
export function NormalScreen({ children }: { children: ReactNode }) {
  const formatMessage = useFormatMessage();
  const { pathname } = useLocation();
  const sn = useDeviceDataStore(({ selectDeviceKey }) => selectDeviceKey);
  const isVirtual = useDeviceListStore(() => isVirtualDevice(sn));
  const hasDevices = useDeviceListStore(({ deviceList }) => deviceList.length > 0);
  const isStarting = useAtomValue(startingDevicesAtom).includes(sn ?? '');
  const branch = useDeviceDataStore(({ deviceDataModel }) => chooseFrameBranch(deviceDataModel, isVirtual));
  const isMismatched = useDeviceDataStore(({ deviceDataModel }) =>
    Boolean(deviceDataModel && isDeviceVersionMismatch(deviceDataModel.sn)),
  );

  useEffect(() => {
    const device = useDeviceDataStore.getState().deviceDataModel;
    if (!device || branch === 'content') return;
    const cause =
      branch === 'invalid-state' ? { currentDeviceStatus: device.status } : { currentDeviceOnline: device.online };
    logger.info(`[NormalScreen] branch=${branch}`, {
      pathname,
      selectDeviceKey: sn,
      currentDeviceInfoSn: device.sn,
      ...cause,
    });
  }, [branch, pathname, sn]);

  if (matchesUpgradeRoute(pathname) || (hasDevices && !isAboutDevice(pathname))) return children;
  if (branch === 'content') return isMismatched && sn ? <VersionMismatchView sn={sn} /> : children;
  if (branch === 'no-device') return <NoDeviceView />;
  const isInvalid = branch === 'invalid-state';
  const messageId = isInvalid
    ? 'device-state-invalid-tip'
    : isStarting
      ? 'virtual-device-starting'
      : 'virtual-device-is-off';
  return (
    <NoSelectionView
      icon={isStarting ? 'icon-loader-4-line' : 'icon-Warning1'}
      message={formatMessage({ id: messageId })}
    >
      <HomeLink />
    </NoSelectionView>
  );
}
