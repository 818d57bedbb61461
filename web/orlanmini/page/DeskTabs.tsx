import { Tabs } from 'antd';
import { useState } from 'react';
import { useFormatMessage } from '../messages/lookup';
import type { SmallDesk } from '../stores/miniPageStore';
import { DESK_TABS } from '../tabs/deskTabs';
import { findDeskObstacle } from './findDeskObstacle';

/** Everything about the selected small desk. */
export function DeskTabs({ desk }: { desk: SmallDesk }) {
  const formatMessage = useFormatMessage();
  const [activeKey, setActiveKey] = useState(DESK_TABS[0]?.key);
  const obstacle = findDeskObstacle(desk);
  return (
    <main className="desk-tabs">
      {obstacle && <p role="status">{formatMessage({ id: obstacle })}</p>}
      <Tabs
        {...{ activeKey }}
        onChange={setActiveKey}
        destroyOnHidden
        items={DESK_TABS.map(({ key, titleId, Content }) => ({
          key,
          label: formatMessage({ id: titleId }),
          children: <Content key={desk.sn} {...{ desk, obstacle }} />,
        }))}
      />
    </main>
  );
}
