import { useNavigate } from 'react-router';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { ROUTES } from '../../../foundation/config/routes';
import { ConfigManage } from '../../../foundation/config/runtimeConfig';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../../foundation/stores/useDeviceValue';
import { FactList } from '../../../foundation/ui/FactList';
import { NoSelectionView } from '../../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import './versionMismatch.css';

/** The view in the place of a page whose device and console do not understand each other. */
export function VersionMismatchView({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const navigate = useNavigate();
  const matching = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device?.versionMatching);
  const { version, minServerVersion } = ConfigManage.getCfg() ?? {};
  const facts: [labelId: MessageId, value: string | undefined][] = [
    ['device-update-current-server-version', matching?.serverVersion],
    ['device-update-server-min-version', minServerVersion],
    ['device-update-current-software-version', version],
    ['device-update-software-min-version', matching?.minMatchingVersion],
  ];
  return (
    <NoSelectionView icon="icon-Warning1" message={formatMessage({ id: 'device-update-mismatch-error' })}>
      <FactList className="version-mismatch" facts={facts} />
      <KitButton type="primary" data-command="maintain" onClick={() => void navigate(ROUTES.deviceUpgrade)}>
        {formatMessage({ id: 'device-update-upgrade-now' })}
      </KitButton>
    </NoSelectionView>
  );
}
