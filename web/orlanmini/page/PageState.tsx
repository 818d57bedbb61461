/*
 * Turns two states of the store into banners: a lost device service and a silent console. They are
 * independent, so both can show at once, and only the second offers a button, which calls
 * `joinConsole` again.
 */
import { Alert } from 'antd';
import { KitButton } from '../../kit/controls/buttonAndCollapse';
import { joinConsole } from '../link/startLink';
import { useFormatMessage } from '../messages/lookup';
import { useMiniPageStore } from '../stores/miniPageStore';

/** Says what the page cannot do now, because the console or the device service is missing. */
export function PageState() {
  const formatMessage = useFormatMessage();
  // Only `lost` counts here. While the service is in another state without being connected, this
  // shows no banner for it.
  const isLost = useMiniPageStore(({ service }) => service === 'lost');
  const isConsoleSilent = useMiniPageStore((state) => state.console === 'silent');
  return (
    <>
      {isLost && <Alert type="error" banner title={formatMessage({ id: 'service-connection-lost' })} />}
      {isConsoleSilent && (
        <Alert
          type="error"
          banner
          title={formatMessage({ id: 'mini-page-console-silent' })}
          action={
            <KitButton size="small" onClick={() => void joinConsole()}>
              {formatMessage({ id: 'mini-page-try-again' })}
            </KitButton>
          }
        />
      )}
    </>
  );
}
