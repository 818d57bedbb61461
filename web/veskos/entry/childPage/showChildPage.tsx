import { type ComponentType, StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import type { DesktopBridge } from '../../../../app/createBridge';
import { SharedConfigProvider } from '../../../kit/config/providers';
import { TitleBar, type WindowActions } from '../../../kit/controls/titleBar';
import { setIdWindowKind } from '../../foundation/ids/pageIds';
import type { MessageId } from '../../foundation/messages/lookup';
import { PageLanguageProvider, useFormatMessage } from '../../foundation/ui/PageLanguage';
import { prepareLook } from '../prepareLook';
import './childPage.css';

interface ChildPage {
  titleId: MessageId;
  /** What the buttons in the title bar do. The main window of an application has none. */
  getActions?(bridge: DesktopBridge): Record<keyof WindowActions, () => void>;
  Content?: ComponentType;
  /** Whether the page has a title bar, which it does unless told otherwise. */
  hasBar?: boolean;
  /** Begins what works without a view, once configuration, theme and language are settled. */
  start?(): void;
}

/** Shows a page beside the console's own. It follows no device and starts no command worker. */
export async function showChildPage(page: ChildPage): Promise<void> {
  setIdWindowKind(page.titleId);
  await prepareLook();
  page.start?.();
  createRoot(document.getElementById('root') as HTMLElement).render(
    <StrictMode>
      <SharedConfigProvider>
        <PageLanguageProvider>
          <ChildPageFrame {...page} />
        </PageLanguageProvider>
      </SharedConfigProvider>
    </StrictMode>,
  );
  void window.desktopBridge?.hideSplash();
}

function ChildPageFrame({ titleId, getActions, Content, hasBar = true }: ChildPage) {
  const title = useFormatMessage()({ id: titleId });
  const bridge = window.desktopBridge;
  const actions = bridge && !bridge.config.isTab ? getActions?.(bridge) : undefined;
  document.title = title;
  return (
    <div className="child-page">
      {hasBar && <TitleBar title={title} actions={actions && withoutArguments(actions)} />}
      <main>{Content && <Content />}</main>
    </div>
  );
}

/** Keeps the click event of a title bar's button from being sent to the shell as an argument. */
const withoutArguments = ({ minimize, maximize, restore, close }: WindowActions): WindowActions => ({
  minimize: () => minimize(),
  maximize: () => maximize(),
  restore: () => restore(),
  close: () => close(),
});
