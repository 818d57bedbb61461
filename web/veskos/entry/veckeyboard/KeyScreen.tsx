import { useEffect, useRef } from 'react';
import { type CompanionRelay, joinRelay } from '../../desk/companion/joinRelay';
import { chooseVirtualDeskLayout, isLargePanel, layoutKeyLists } from '../../desk/keys/layouts';
import { LiveKeyPanel } from '../../desk/panel/LiveKeyPanel';
import { startLiveKeys } from '../../desk/panel/liveKeys';
import { useKeySkin, watchKeySkin } from '../../desk/panel/useKeySkin';
import { useConsoleConfigStore } from '../../desk/stores/consoleConfigStore';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import type { ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { keysStateAtom } from '../../foundation/stores/deskAtoms';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useConsoleAbsence } from './useConsoleAbsence';
import './keyScreen.css';

/**
 * The keys of a hardware console, as its second screen shows them under the operator's fingers. The console beside it may
 * work a desk of another model, on which the same numbers mean other keys.
 */
export function KeyScreen() {
  const formatMessage = useFormatMessage();
  const keysState = useAtomValue(keysStateAtom);
  const layout = chooseVirtualDeskLayout(ConfigManage.getCfg()?.runtime ?? '');
  const isLarge = isLargePanel(layoutKeyLists(layout).flatMap(({ keys }) => keys));
  const isOtherModel = isLargePanel(Object.keys(keysState ?? {}).map(Number)) !== isLarge;
  const isConsoleGone = useConsoleAbsence();
  const findObstacleId = () => {
    if (isConsoleGone) return 'desk-dark-console';
    // Before the first states have come, nobody knows which model the keys are of.
    if (!keysState) return 'desk-dark-loading';
    return isOtherModel ? 'desk-dark-model' : undefined;
  };
  const obstacleId = findObstacleId();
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
      layout={layout}
      obstacle={obstacleId && formatMessage({ id: obstacleId })}
      skin={skinData.current}
      onKey={({ key, areaType }, state) => {
        if (areaType === CommandCategory.companion) relay.current?.sendKey(key, state);
      }}
    />
  );
}
