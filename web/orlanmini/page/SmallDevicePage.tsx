import { TitleBar } from '../../kit/controls/titleBar';
import { ToastHost } from '../../kit/toast/ToastHost';
import { LanguageChoice } from '../locale/LanguageChoice';
import { useMiniPageStore } from '../stores/miniPageStore';
import { DeskList } from './DeskList';
import { DeskTabs } from './DeskTabs';
import './smallDevicePage.css';

const bridge = window.desktopBridge;
const actions = bridge && {
  minimize: () => bridge.orlanminiMinimizeWindow(),
  maximize: () => bridge.orlanminiMaximizeWindow(),
  restore: () => bridge.orlanminiWindowRestore(),
  close: () => bridge.orlanminiCloseWindow(),
};

/** The whole window: the small desks on the left, and what can be set on the selected one. */
export function SmallDevicePage() {
  const desk = useMiniPageStore((state) => state.selectedMiniDeviceDetail);
  return (
    <div className="small-device-page">
      <TitleBar title="Orlan Mini" actions={actions}>
        <LanguageChoice />
      </TitleBar>
      <ToastHost />
      <div className="desks">
        <DeskList />
        {desk && <DeskTabs desk={desk} />}
      </div>
    </div>
  );
}
