import type { ReactNode } from 'react';
import { useNavigate } from 'react-router';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../kit/controls/iconFont';
import { getHomeRoute } from '../../foundation/config/routes';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import './settingsPage.css';

interface SettingsPageProps {
  titleId: MessageId;
  /** Beside the title. */
  tools?: ReactNode;
  children: ReactNode;
}

/** The frame of a page that is opened from the settings menu. */
export function SettingsPage({ titleId, tools, children }: SettingsPageProps) {
  const formatMessage = useFormatMessage();
  const navigate = useNavigate();

  /** Pages replace each other in the history, so there is no page before this one to go back to. */
  const goBack = () => void navigate(getHomeRoute(), { replace: true });
  return (
    <article className="settings-page">
      <header className="title-bar">
        <KitButton type="text" data-command="back" icon={<KitIcon type="icon-arrow-left-s-line" />} onClick={goBack}>
          {formatMessage({ id: 'device-upgrade-back' })}
        </KitButton>
        <h1>{formatMessage({ id: titleId })}</h1>
        {tools}
      </header>
      <div className="content">{children}</div>
    </article>
  );
}
