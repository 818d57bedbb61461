import { useNavigate } from 'react-router';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitIcon, type KitIconName } from '../../../../kit/controls/iconFont';
import { ROUTES } from '../../../foundation/config/routes';
import { DeviceBusinessState } from '../../../foundation/enums/device';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../../foundation/stores/useDeviceValue';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useLayerModePercent, useLogExportPercent, useUpgradePercent } from './useDeviceCondition';

interface StatusView {
  icon: KitIconName;
  titleId: MessageId;
  /** The title of the work at 100 per cent. */
  finalTitleId: MessageId;
  route?: string;
}

/** The kinds of long work that have a sign of their own. `DeviceActivity` beside it shows how far the work has come. */
export const UPGRADE_STATUS_VIEWS: Readonly<Partial<Record<DeviceBusinessState, StatusView>>> = {
  [DeviceBusinessState.underUpgrade]: {
    icon: 'upgrading',
    titleId: 'device-upgrade-status',
    finalTitleId: 'device-upgrade-status',
    route: ROUTES.deviceUpgrade,
  },
  [DeviceBusinessState.deviceSelfChecking]: {
    icon: 'selfchecking',
    titleId: 'device-upgrade-self-checking-wait',
    finalTitleId: 'device-upgrade-self-checking-wait',
    route: ROUTES.deviceUpgrade,
  },
  [DeviceBusinessState.layerModeSwitch]: {
    icon: 'layer-mode',
    titleId: 'layer-mode-switch',
    finalTitleId: 'device-info-restart-loading',
  },
  [DeviceBusinessState.isInTheCompressedLog]: {
    icon: 'project-export',
    titleId: 'log-exporting-tips',
    finalTitleId: 'log-exporting-tips',
    route: ROUTES.deviceUpgrade,
  },
};

interface DeviceUpgradeStatusProps {
  sn: string;
  /** The state to show in place of the device's own. */
  curDeviceStatus?: DeviceBusinessState;
  /** Whether only the icon is shown, as in a row of a list. */
  isSmall?: boolean;
  onClickDetail?(): void;
}

/** The sign for the long work of a device, which leads to the page that follows that work. */
export function DeviceUpgradeStatus(props: DeviceUpgradeStatusProps) {
  const { sn, isSmall = false, onClickDetail } = props;
  const formatMessage = useFormatMessage();
  const ownStatus = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device?.status);
  const percents = [useUpgradePercent(sn), useLayerModePercent(sn), useLogExportPercent(sn)];
  const progress = percents.find((percent) => percent !== undefined) ?? 0;
  const status = props.curDeviceStatus ?? ownStatus;
  const view = status === undefined ? undefined : UPGRADE_STATUS_VIEWS[status];
  if (!view || (progress === 0 && status !== DeviceBusinessState.deviceSelfChecking)) return null;

  const { icon, titleId, finalTitleId, route } = view;
  const text = formatMessage({ id: progress === 100 ? finalTitleId : titleId });
  if (route)
    return <DetailsButton icon={icon} text={text} route={route} isSmall={isSmall} onClickDetail={onClickDetail} />;
  return (
    <span className="upgrade-status" role="img" title={text} aria-label={text}>
      <KitIcon type={icon} />
    </span>
  );
}

interface DetailsButtonProps extends Pick<DeviceUpgradeStatusProps, 'isSmall' | 'onClickDetail'> {
  icon: KitIconName;
  text: string;
  route: string;
}

function DetailsButton({ icon, text, route, isSmall, onClickDetail }: DetailsButtonProps) {
  const navigate = useNavigate();
  const details = useFormatMessage()({ id: 'device-upgrade-detail' });
  return (
    <KitButton
      className="upgrade-status"
      size="small"
      type="text"
      icon={<KitIcon type={icon} />}
      title={`${text} ${details}`}
      aria-label={details}
      onClick={() => (onClickDetail ? onClickDetail() : void navigate(route))}
    >
      {isSmall ? undefined : details}
    </KitButton>
  );
}
