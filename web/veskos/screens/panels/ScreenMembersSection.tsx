import { ScreenAttrKey } from '../../foundation/enums/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { findEditObstacle } from '../lifecycle/screenObstacles';
import { formatScreenSize } from '../list/describeScreen';
import { useScreenStore } from '../stores/screenStore';
import { emitScreenAttr } from './screenAttrHandlers';

/** The devices of a screen, or the screens of a super screen with their sizes. */
export function ScreenMembersSection({ screen: { guid } }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const row = useScreenStore(({ screenList }) => screenList.find(({ id }) => id === guid));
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
        <IconButton
          icon="icon-bianji"
          size="small"
          label={formatMessage({ id: 'screen-dialog-edit' })}
          title={obstacle}
          disabled={Boolean(obstacle)}
          onClick={() =>
            emitScreenAttr(row.isSuperScreen ? ScreenAttrKey.superScreenEdit : ScreenAttrKey.screenEdit, { guid })
          }
        />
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
