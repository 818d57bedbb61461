/*
 * Shows the tabs for one desk and works out what hinders it. The desk's state, the service's
 * connection and the console's binding give two results: `warning` is shown above the tabs, while
 * `obstacle` is handed to the content of each tab.
 */
import { Alert, Tabs } from 'antd';
import { useState } from 'react';
import { refuseDuringCheck } from '../../veskos/device/levers/leverCheck';
import { isBoundElsewhere } from '../link/deskBindings';
import { useFormatMessage } from '../messages/lookup';
import { type SmallDesk, useMiniPageStore } from '../stores/miniPageStore';
import { DESK_TABS } from '../tabs/deskTabs';
import { findDeskObstacle } from './findDeskObstacle';

/** Shows everything about the selected small desk, in tabs. */
export function DeskTabs({ desk }: { desk: SmallDesk }) {
  const formatMessage = useFormatMessage();
  // The tab is remembered here and not per desk, so another desk opens on the same tab. The
  // contents are keyed by the serial number and start afresh.
  const [activeKey, setActiveKey] = useState(DESK_TABS[0]?.key);
  const isConnected = useMiniPageStore(({ service }) => service === 'connected');
  const isForeign = useMiniPageStore(({ bindings, console }) => {
    const binding = bindings[desk.sn];
    return console === 'there' && typeof binding === 'object' && isBoundElsewhere(binding);
  });
  // A binding to another console only warns and never becomes an obstacle. The desk's own obstacle
  // goes before it, so one text is shown at most.
  const deskObstacle = findDeskObstacle(desk);
  const warning = deskObstacle ?? (isForeign ? 'mini-binding-another-warning' : undefined);
  // The page itself says that there is no connection.
  const obstacle = isConnected ? deskObstacle : 'service-connection-lost';
  return (
    <main className="desk-tabs">
      {isConnected && warning && <Alert type="warning" showIcon title={formatMessage({ id: warning })} />}
      <Tabs
        activeKey={activeKey}
        onChange={(key) => refuseDuringCheck() || setActiveKey(key)}
        items={DESK_TABS.map(({ key, titleId, Content, keepsEntries }) => ({
          key,
          destroyOnHidden: !keepsEntries,
          label: formatMessage({ id: titleId }),
          children: <Content key={desk.sn} desk={desk} obstacle={obstacle} />,
        }))}
      />
    </main>
  );
}
