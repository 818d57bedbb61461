import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../kit/controls/iconFont';
import { LiveDeskPanel } from '../../desk/panel/LiveDeskPanel';
import { startLiveKeys } from '../../desk/panel/liveKeys';
import { useConsoleConfigStore } from '../../desk/stores/consoleConfigStore';
import { ROUTES } from '../../foundation/config/routes';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { consolePageAtom } from './startDeskWindow';
import './deskWindow.css';

const OBSTACLES = { gone: 'desk-dark-console', loading: 'desk-dark-project', ready: undefined } as const;

/** The desk of the chosen model, with which the show is run from this window. */
export function LiveDesk() {
  const formatMessage = useFormatMessage();
  const navigate = useNavigate();
  const consoleType = useConsoleConfigStore((state) => state.consoleType) as ConsoleType;
  const consolePage = useAtomValue(consolePageAtom);
  const isOffered = consoleType !== ConsoleType.orlanmini;
  useEffect(() => (isOffered ? startLiveKeys(consoleType) : undefined), [consoleType, isOffered]);

  if (!isOffered)
    return <p className="desk-window-notice">{formatMessage({ id: 'orlanmini-not-support-virtual-console' })}</p>;
  const obstacleId = OBSTACLES[consolePage];
  return (
    <div className="desk-window">
      <KitButton
        className="to-config"
        type="text"
        icon={<KitIcon type="settings-desk" />}
        onClick={() => void navigate(ROUTES.deskConfig)}
      >
        {formatMessage({ id: 'config-mode-setting' })}
      </KitButton>
      <LiveDeskPanel obstacle={obstacleId && formatMessage({ id: obstacleId })} />
    </div>
  );
}
