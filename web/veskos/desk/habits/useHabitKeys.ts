import { useEffect, useEffectEvent, useState } from 'react';
import { isSuccess } from '../../api/client/serviceReply';
import { fetchCustomKeyConfig } from '../../api/endpoints/stationRequests';
import { Retry } from '../../device/core/Retry';
import { ConfigType, ConsoleType } from '../../foundation/enums/deskConfig';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { getDeskAddressee } from '../configuration/deskAddressee';
import { useConsoleKeyboard } from '../keyboard/useConsoleKeyboard';
import { getModelPanelLayout } from '../keys/layouts';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';

/**
 * Gives the keys of the desk with the objects that the chosen habit lays on them. `BusinessListSync` has to run beside
 * it.
 */
export function useHabitKeys() {
  const formatMessage = useFormatMessage();
  const desk = useConsoleConfigStore();
  const { consoleType = ConsoleType.pc, orlanminiSelectedSn: miniSn, selectedHabitConfig: habit } = desk;
  const { config, hasFailed, reload } = useConfigOfHabit(habit?.configId);
  const layout = getModelPanelLayout(consoleType);
  const placesFree = habit?.defaultHabit ?? false;
  const keyboard = useConsoleKeyboard({ layout, config, configType: ConfigType.useConfig, miniSn, placesFree });

  const layObjects = useEffectEvent(() => keyboard.refreshBusinessKeys());
  const { screenListModel, inputListModel, presetListModel, inputSourceMapModel } = desk;
  useEffect(() => {
    // Any of these may change what lies on the keys.
    void [config, placesFree, screenListModel, inputListModel, presetListModel, inputSourceMapModel, formatMessage];
    layObjects();
  }, [config, placesFree, screenListModel, inputListModel, presetListModel, inputSourceMapModel, formatMessage]);
  return { habit, config, hasFailed, reload, keyboard };
}

/**
 * Gives the configuration whose keys a habit fills. It is read again when another one comes into use, or the same one
 * with changes.
 */
function useConfigOfHabit(configID: number | undefined) {
  const activeConfig = useConsoleConfigStore((state) => state.activeConfig);
  const [loaded, setLoaded] = useState<{ config?: CustomConfig; hasFailed: boolean }>({ hasFailed: false });
  const [reading, setReading] = useState(0);
  useEffect(() => {
    void [activeConfig, reading];
    const retry = new Retry();
    let isCurrent = true;
    async function load(): Promise<void> {
      const reply = configID === undefined ? undefined : await fetchCustomKeyConfig({ configID }, getDeskAddressee());
      if (!isCurrent || !reply) return;
      if (isSuccess(reply) && Array.isArray(reply.data?.areaList)) {
        setLoaded({ config: reply.data, hasFailed: false });
        return;
      }
      setLoaded(({ config }) => ({ config, hasFailed: true }));
      retry.later(load);
    }
    void load();
    return () => {
      isCurrent = false;
      retry.reset();
    };
  }, [configID, activeConfig, reading]);
  const config = loaded.config?.configID === configID ? loaded.config : undefined;
  return { config, hasFailed: loaded.hasFailed, reload: () => setReading((count) => count + 1) };
}
