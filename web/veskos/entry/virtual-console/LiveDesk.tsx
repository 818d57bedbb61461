import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../kit/controls/iconFont';
import { getModelPanelLayout } from '../../desk/keys/layouts';
import { ControlsPlace } from '../../desk/panel/ControlsPlace';
import { LiveKeyPanel } from '../../desk/panel/LiveKeyPanel';
import { startLiveKeys } from '../../desk/panel/liveKeys';
import { KnobMidiPanel, PushRodMidiPanel } from '../../desk/panel/midiPanels';
import { useDeskLightState } from '../../desk/panel/useDeskLightState';
import { useConsoleConfigStore } from '../../desk/stores/consoleConfigStore';
import { ROUTES } from '../../foundation/config/routes';
import { ConsoleType, DeskUseType } from '../../foundation/enums/deskConfig';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { consolePageAtom } from './startDeskWindow';
import './deskWindow.css';

const CONTROLS = { isShowOrder: true, isSend: true, useType: DeskUseType.useModel };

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
      <LiveKeyPanel
        layout={getModelPanelLayout(consoleType)}
        obstacle={obstacleId && formatMessage({ id: obstacleId })}
      >
        <ControlsPlace consoleType={consoleType}>
          <LiveControls />
        </ControlsPlace>
      </LiveKeyPanel>
    </div>
  );
}

/** The knobs and faders, which look as those of the real desk did when the window was opened. */
function LiveControls() {
  const { knokColorData, pushColorData, pushPostions } = useDeskLightState();
  return (
    <>
      <KnobMidiPanel {...CONTROLS} lightColor={knokColorData} />
      <PushRodMidiPanel {...CONTROLS} lightColor={pushColorData} pushPostions={pushPostions} />
    </>
  );
}
