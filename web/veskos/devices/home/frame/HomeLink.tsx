import { useNavigate } from 'react-router';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { leaveDevice } from '../../../device/project/deviceActions';
import { getHomeRoute } from '../../../foundation/config/routes';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';

export function HomeLink() {
  const formatMessage = useFormatMessage();
  const navigate = useNavigate();

  function goHome(): void {
    leaveDevice();
    void navigate(getHomeRoute(), { replace: true });
  }

  return (
    <KitButton type="link" onClick={goHome}>
      {formatMessage({ id: 'device-upgrade-back-home' })}
    </KitButton>
  );
}
