import { useLocation } from 'react-router';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../../api/stores/projectDevices';
import { getHomeRoute, isNavItemActive } from '../../../foundation/config/routes';
import type { MessageId } from '../../../foundation/messages/lookup';
import { NoSelectionView } from '../../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useIsConnected } from '../condition/useDeviceCondition';
import { openDialog, type ProjectDialogKind } from '../dialogs/openDialog';
import { HomeLink } from './HomeLink';

/**
 * The view while no device is on display. It names the next step towards one: the service, a project, its devices, the
 * choice of one.
 */
export function NoDeviceView() {
  const formatMessage = useFormatMessage();
  const isHome = isNavItemActive(useLocation().pathname, getHomeRoute());
  const isListed = useDeviceListStore(({ deviceInitFinished }) => deviceInitFinished);
  const hasDevices = useDeviceListStore(({ deviceList }) => deviceList.length > 0);
  const hasFoundAny = useDeviceListStore(({ allDeviceList }) => allDeviceList.length > 0);
  const hasProject = useProjectDeviceStore(({ project }) => project !== undefined);

  if (!isListed) {
    return <NoSelectionView icon="icon-loader-4-line" message={formatMessage({ id: 'device-list-searching' })} />;
  }
  if (!hasProject) {
    return (
      <NoSelectionView icon="icon-wenjianjia" message={formatMessage({ id: 'device-home-no-project' })}>
        <Step kind="openProject" textId="frame-project-open" isFirst />
        <Step kind="createProject" textId="engineering-page-create" />
      </NoSelectionView>
    );
  }
  const id = hasDevices ? 'no-device-top-msg' : hasFoundAny ? 'engineer-empty-tip' : 'no-device-discovered-tips';
  return (
    <NoSelectionView message={formatMessage({ id })}>
      {!hasDevices && <Step kind="addDevices" textId="device-home-add" isFirst />}
      {!isHome && <HomeLink />}
    </NoSelectionView>
  );
}

function Step({ kind, textId, isFirst }: { kind: ProjectDialogKind; textId: MessageId; isFirst?: boolean }) {
  const formatMessage = useFormatMessage();
  const isConnected = useIsConnected();
  return (
    <KitButton
      type={isFirst ? 'primary' : 'default'}
      disabled={!isConnected}
      title={isConnected ? undefined : formatMessage({ id: 'frame-no-connection' })}
      onClick={() => openDialog({ kind })}
    >
      {formatMessage({ id: textId })}
    </KitButton>
  );
}
