// A page of live pictures, for tests that try them on the streams of simulated devices.
import { createRoot } from 'react-dom/client';
import { configureKit } from '../../web/kit/config/kitSettings';
import { SharedConfigProvider } from '../../web/kit/config/providers';
import { ThemeId } from '../../web/kit/theme/tokens';
import { VideoPlayServiceRegistry } from '../../web/kit/video/VideoPlayServiceRegistry';
import { PAGE_MESSAGES_EN_US } from '../../web/orlanmini/messages/dictionaries';
import { EchoWindow, type EchoWindowProps } from '../../web/orlanmini/preview/EchoWindow';

export type ShownEcho = Omit<EchoWindowProps, 'videoInstance'>;

declare global {
  interface Window {
    /** Shows these pictures of a device, in place of those before. */
    showEchoes(sn: string, echoes: readonly ShownEcho[]): void;
    /** Resolves once the streams play. */
    playEchoes(sn: string, urls: readonly string[]): Promise<void>;
    endEchoes(sn: string): void;
  }
}

configureKit({ messages: PAGE_MESSAGES_EN_US });
document.body.replaceChildren();
const root = createRoot(document.body.appendChild(document.createElement('div')));

window.showEchoes = (sn, echoes) =>
  root.render(
    <SharedConfigProvider theme={ThemeId.gray} locale="en-US">
      <div style={{ display: 'grid', gridTemplateColumns: 'repeat(4, 192px)', gap: 8, padding: 12 }}>
        {echoes.map((echo) => (
          <figure key={echo.canvasId} data-echo={echo.canvasId} style={{ height: 108, margin: 0 }}>
            <EchoWindow {...echo} videoInstance={VideoPlayServiceRegistry.getInstance(sn)} />
          </figure>
        ))}
      </div>
    </SharedConfigProvider>,
  );

window.playEchoes = (sn, urls) => VideoPlayServiceRegistry.getInstance(sn).init(urls.map((url, id) => ({ id, url })));

window.endEchoes = VideoPlayServiceRegistry.destroy;
