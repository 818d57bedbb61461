import { useEffect, useRef } from 'react';
import { type CompanionRelay, joinRelay } from '../../desk/companion/joinRelay';
import { chooseVirtualDeskLayout } from '../../desk/keys/layouts';
import { LiveKeyPanel } from '../../desk/panel/LiveKeyPanel';
import { startLiveKeys } from '../../desk/panel/liveKeys';
import { useKeySkin, watchKeySkin } from '../../desk/panel/useKeySkin';
import { useConsoleConfigStore } from '../../desk/stores/consoleConfigStore';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import type { ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';

/** The keys of a hardware console, as its second screen shows them under the operator's fingers. */
export function KeyScreen() {
  const consoleType = useConsoleConfigStore((state) => state.consoleType) as ConsoleType;
  const { skinData } = useKeySkin();
  useEffect(() => startLiveKeys(consoleType), [consoleType]);
  useEffect(watchKeySkin, []);
  const relay = useRef<CompanionRelay>(undefined);
  useEffect(() => {
    const joined = joinRelay();
    relay.current = joined;
    return joined.stop;
  }, []);

  return (
    <LiveKeyPanel
      layout={chooseVirtualDeskLayout(ConfigManage.getCfg()?.runtime ?? '')}
      skin={skinData.current}
      onKey={({ key, areaType }, state) => {
        if (areaType === CommandCategory.companion) relay.current?.sendKey(key, state);
      }}
    />
  );
}
