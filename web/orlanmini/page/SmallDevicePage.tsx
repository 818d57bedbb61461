/*
 * Lays out the window: title bar, messages and banners on top, then either the desks or a
 * placeholder. The store's selected desk decides which, and the connection matters only when there
 * is no desk.
 */
import { Empty, Spin } from 'antd';
import { TitleBar } from '../../kit/controls/titleBar';
import { ToastHost } from '../../kit/toast/ToastHost';
import { LanguageChoice } from '../locale/LanguageChoice';
import { useFormatMessage } from '../messages/lookup';
import { useMiniPageStore } from '../stores/miniPageStore';
import { DeskList } from './DeskList';
import { DeskTabs } from './DeskTabs';
import { PageState } from './PageState';
import './smallDevicePage.css';

/**
 * Read once when the module loads, so the bridge must be on `window` before that.
 */
const bridge = window.desktopBridge;
/**
 * The result is undefined without a bridge, false in a tab, and otherwise the four window actions.
 * The title bar gets undefined for the first two.
 */
const actions = bridge &&
  !bridge.config.isTab && {
    minimize: () => bridge.orlanminiMinimizeWindow(),
    maximize: () => bridge.orlanminiMaximizeWindow(),
    restore: () => bridge.orlanminiWindowRestore(),
    close: () => bridge.orlanminiCloseWindow(),
  };

/** The whole window, with the small desks on the left and what can be set on the selected one. */
export function SmallDevicePage() {
  const formatMessage = useFormatMessage();
  const desk = useMiniPageStore((state) => state.selectedMiniDeviceDetail);
  // Without a desk, this tells an empty list from a connection that is still awaited.
  const isConnected = useMiniPageStore(({ service }) => service === 'connected');
  return (
    <div className="small-device-page">
      <TitleBar title={formatMessage({ id: 'orlan-mini' })} actions={actions || undefined}>
        <LanguageChoice />
      </TitleBar>
      <ToastHost />
      <PageState />
      {desk ? (
        <div className="desks">
          <DeskList />
          <DeskTabs desk={desk} />
        </div>
      ) : (
        <div className="no-desk">
          {isConnected ? (
            <Empty description={formatMessage({ id: 'mini-page-no-desk' })} />
          ) : (
            <Spin description={formatMessage({ id: 'mini-page-connecting' })} />
          )}
        </div>
      )}
    </div>
  );
}
