/*
 * Leads from a desk to the switcher bound to it and shows that switcher's sources once they are
 * read. The outer component settles the binding, and the inner one follows the switcher and waits
 * until its stage is ready. From then on four regions share one obstacle and one flag for the
 * window width.
 */
import { Alert, Empty, Spin } from 'antd';
import { useEffect, useSyncExternalStore } from 'react';
import { colon } from '../../../kit/locale/colon';
import { useFormatMessage } from '../../messages/lookup';
import { useMiniPageStore } from '../../stores/miniPageStore';
import type { DeskTabProps } from '../deskTab';
import { AttributesRegion } from './attributes/AttributesRegion';
import { CanvasRegion } from './canvas/CanvasRegion';
import { FadersRegion } from './faders/FadersRegion';
import { SourceListRegion } from './list/SourceListRegion';
import { followSwitcher } from './switcher/followSwitcher';
import { findSwitcherObstacle } from './switcher/obstacles';
import { useSwitcherStore } from './switcher/switcherStore';
import './sourcesTab.css';

/**
 * Made once when the module loads, so window must exist by then. Subscribing and reading the
 * current match both use this one object.
 */
const wideWindow = window.matchMedia('(min-width: 1600px)');

function useWideWindow(): boolean {
  return useSyncExternalStore(
    (onChange) => {
      wideWindow.addEventListener('change', onChange);
      return () => wideWindow.removeEventListener('change', onChange);
    },
    () => wideWindow.matches,
  );
}

/** The tab in which the operator groups the sources of the bound switcher, and arranges the layers of its previews. */
export function SourcesTab({ desk }: DeskTabProps) {
  const formatMessage = useFormatMessage();
  const binding = useMiniPageStore(({ bindings }) => bindings[desk.sn]);
  // A binding has three forms: undefined while it is being read, the word 'unreadable', or an
  // object whose deviceSn may be empty. The first two must be gone before deviceSn can be taken
  // out.
  if (binding === undefined) return <Spin description={formatMessage({ id: 'mini-binding-reading' })} />;
  if (binding === 'unreadable') return <Empty description={formatMessage({ id: 'mini-binding-unreadable' })} />;
  const { deviceSn } = binding;
  // The key mounts the part anew for another switcher, so that no local state of the regions is
  // carried over from the one before.
  return deviceSn ? (
    <SwitcherSources key={deviceSn} sn={deviceSn} />
  ) : (
    <Empty description={formatMessage({ id: 'mini-sources-bind-first' })} />
  );
}

function SwitcherSources({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const isBig = useWideWindow();
  const isConnected = useMiniPageStore(({ service }) => service === 'connected');
  // The list of present devices is searched first, then the offline ones. The sn itself is the
  // last resort, so the messages below have a name in any case.
  const name = useMiniPageStore(
    ({ deviceBaseList, offlineDevices }) =>
      (deviceBaseList.find((device) => device.sn === sn) ?? offlineDevices[sn])?.deviceName ?? sn,
  );
  const isThere = useMiniPageStore(({ deviceBaseList }) => deviceBaseList.some((device) => device.sn === sn));
  const stage = useSwitcherStore((state) => state.stage);
  const switcherObstacle = useSwitcherStore(({ device }) => findSwitcherObstacle(device));
  // What followSwitcher returns goes to React as the cleanup of the effect, which runs before
  // another sn is followed and when the tab closes.
  useEffect(() => followSwitcher(sn), [sn]);

  // Absence matters only until the stage is ready. After that the regions stay, even if the
  // switcher drops out of the list, and have to rely on the obstacle.
  if (stage !== 'ready') {
    if (!isThere) return <Empty description={formatMessage({ id: 'mini-binding-switcher-offline' }, { name })} />;
    return stage === 'loading' ? (
      <Spin description={formatMessage({ id: 'mini-sources-reading' }, { name })} />
    ) : (
      <Empty description={formatMessage({ id: 'mini-sources-unreadable' }, { name })} />
    );
  }
  // A lost service connection hides the switcher's own obstacle. The warning under the list also
  // needs the connection, so it cannot name a reason that differs from the one the regions get.
  const region = { obstacle: isConnected ? switcherObstacle : 'service-connection-lost', isBig } as const;
  return (
    <div className="sources-tab">
      <div className="list-column">
        <SourceListRegion {...region} />
        {switcherObstacle && isConnected && (
          <Alert type="warning" showIcon title={`${name}${colon()}${formatMessage({ id: switcherObstacle })}`} />
        )}
      </div>
      <CanvasRegion {...region} />
      <AttributesRegion {...region} />
      <FadersRegion {...region} />
    </div>
  );
}
