import { Alert, Tabs } from 'antd';
import { useState } from 'react';
import { refuseDuringCheck } from '../../veskos/device/levers/leverCheck';
import { useFormatMessage } from '../messages/lookup';
import { type SmallDesk, useMiniPageStore } from '../stores/miniPageStore';
import { DESK_TABS } from '../tabs/deskTabs';
import { findDeskObstacle } from './findDeskObstacle';

/** Everything about the selected small desk. */
export function DeskTabs({ desk }: { desk: SmallDesk }) {
  const formatMessage = useFormatMessage();
  const [activeKey, setActiveKey] = useState(DESK_TABS[0]?.key);
  const isConnected = useMiniPageStore(({ service }) => service === 'connected');
  const deskObstacle = findDeskObstacle(desk);
  // The page itself says that there is no connection.
  const obstacle = isConnected ? deskObstacle : 'service-connection-lost';
  return (
    <main className="desk-tabs">
      {isConnected && deskObstacle && <Alert type="warning" showIcon title={formatMessage({ id: deskObstacle })} />}
      <Tabs
        {...{ activeKey }}
        onChange={(key) => refuseDuringCheck() || setActiveKey(key)}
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
