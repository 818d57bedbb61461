import { type ReactNode, useEffect } from 'react';
import { useLocation } from 'react-router';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { isVirtualDevice } from '../../../device/project/projectMembers';
import { logger } from '../../../foundation/logging/logger';
import { NoSelectionView } from '../../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { chooseFrameBranch } from './frameBranch';
import { HomeLink } from './HomeLink';
import { NoDeviceView } from './NoDeviceView';

/** Shows a page's content while the entered device can be worked with, and otherwise says why not. */
export function NormalScreen({ children }: { children: ReactNode }) {
  const formatMessage = useFormatMessage();
  const { pathname } = useLocation();
  const sn = useDeviceDataStore(({ selectDeviceKey }) => selectDeviceKey);
  const isVirtual = useDeviceListStore(() => isVirtualDevice(sn));
  const branch = useDeviceDataStore(({ deviceDataModel }) => chooseFrameBranch(deviceDataModel, isVirtual));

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

  if (branch === 'content') return children;
  if (branch === 'no-device') return <NoDeviceView />;
  const isInvalid = branch === 'invalid-state';
  return (
    <NoSelectionView
      icon={isInvalid ? 'icon-Warning1' : 'icon-loader-4-line'}
      message={formatMessage({ id: isInvalid ? 'device-state-invalid-tip' : 'virtual-device-starting' })}
    >
      <HomeLink />
    </NoSelectionView>
  );
}
