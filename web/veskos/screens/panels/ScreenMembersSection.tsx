import { useLocation } from 'react-router';
import { getPageMode, PageMode } from '../../foundation/config/routes';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { startEditScreen } from '../lifecycle/saveScreen';
import { findEditObstacle } from '../lifecycle/screenObstacles';
import { formatScreenSize } from '../list/describeScreen';
import { useScreenStore } from '../stores/screenStore';

/** The devices of a screen, or the screens of a super screen with their sizes. */
export function ScreenMembersSection({ screen: { guid } }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const row = useScreenStore(({ screenList }) => screenList.find(({ id }) => id === guid));
  const isOnScreenPage = getPageMode(useLocation().pathname) === PageMode.screen;
  if (!row) return null;
  const obstacle = findEditObstacle(row);
  const members = row.isSuperScreen
    ? row.normalScreenList.map((member) => ({ key: member.guid, name: member.name, fact: formatScreenSize(member) }))
    : row.deviceList.map(({ sn, name, ip }) => ({ key: sn, name, fact: ip }));

  return (
    <section>
      <header>
        <h3 className="group-title">
          {formatMessage({ id: row.isSuperScreen ? 'screen-list' : 'common-nav-devices' })}
        </h3>
        {isOnScreenPage && (
          <IconButton
            icon="icon-bianji"
            size="small"
            label={formatMessage({ id: 'screen-dialog-edit' })}
            title={obstacle}
            disabled={Boolean(obstacle)}
            onClick={() => startEditScreen(guid)}
          />
        )}
      </header>
      <dl className="members">
        {members.map(({ key, name, fact }) => (
          <div key={key}>
            <dt className="ellipsis" title={name}>
              {name}
            </dt>
            <dd>{fact}</dd>
          </div>
        ))}
      </dl>
    </section>
  );
}
