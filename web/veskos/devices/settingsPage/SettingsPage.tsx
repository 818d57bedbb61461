import { type ReactNode, useEffect } from 'react';
import { useNavigate } from 'react-router';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../kit/controls/iconFont';
import { useSettingPageStore } from '../../api/loading/settingPageStore';
import type { MessageId } from '../../foundation/messages/lookup';
import { mainLayoutBack } from '../../foundation/stores/currentRoute';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import './settingsPage.css';

interface SettingsPageProps {
  titleId: MessageId;
  /** The tools beside the title. */
  tools?: ReactNode;
  children: ReactNode;
}

/** The frame of a page that is opened from the settings menu. */
export function SettingsPage({ titleId, tools, children }: SettingsPageProps) {
  const formatMessage = useFormatMessage();
  const navigate = useNavigate();
  const title = formatMessage({ id: titleId });
  useEffect(() => {
    const { setSettingPageKey } = useSettingPageStore.getState();
    setSettingPageKey(titleId);
    return () => setSettingPageKey('');
  }, [titleId]);
  return (
    <article className="settings-page">
      <header className="title-bar">
        <KitButton
          type="text"
          data-command="back"
          icon={<KitIcon type="icon-arrow-left-s-line" />}
          onClick={() => mainLayoutBack(navigate)}
        >
          {formatMessage({ id: 'device-upgrade-back' })}
        </KitButton>
        <h1 className="ellipsis" title={title}>
          {title}
        </h1>
        {tools}
      </header>
      <div className="content">{children}</div>
    </article>
  );
}
