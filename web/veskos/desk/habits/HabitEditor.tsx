import { useEffect, useEffectEvent, useState } from 'react';
import { isSuccess } from '../../api/client/serviceReply';
import { fetchCustomKeyConfig } from '../../api/endpoints/stationRequests';
import { Retry } from '../../device/core/Retry';
import { ConfigType, ConsoleType, DeskUseType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { VirtualConsoleTag } from '../../foundation/enums/messages';
import type { LayerSourceTabLabel } from '../../foundation/enums/source';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import type { KeyArea, KeyButton } from '../../foundation/types/deskKeys';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { getTabOfArea } from '../areas/bindableItems';
import { getDeskAddressee } from '../configuration/deskAddressee';
import { AREA_TITLE_IDS, SOURCE_AREA_TYPES } from '../constants';
import { askForSources } from '../keyboard/switchSources';
import { useConsoleKeyboard } from '../keyboard/useConsoleKeyboard';
import { getModelPanelLayout } from '../keys/layouts';
import { sourceKindTitle } from '../keys/sourceKindTitle';
import { onPanel } from '../panel/DeskKey';
import { ItemDragBox } from '../panel/itemDrag';
import { KeyPanelView } from '../panel/KeyPanelView';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { BusinessListSync } from './BusinessListSync';
import { BusinessSettingsPanel } from './BusinessSettingsPanel';
import { acceptsInHabit, dropInHabit } from './habitDrops';
import { clearObjects, emptyAreaBinding, layOutAnew } from './habitEdits';

/** The editor of the habit that is chosen as `selectedHabitConfig`: on which keys the objects of the project lie. */
export function HabitEditor() {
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

  /** Only while this habit is in use do the desk's own keys stand for the same, and turn their pages with these. */
  const isInUse = habit !== undefined && habit.id === desk.activeHabitConfig?.id;
  async function release(key: KeyButton): Promise<void> {
    if (isInUse) void keyboard.releasePageKey(key);
    await keyboard.clickKey(key);
  }

  async function showSources(tab: LayerSourceTabLabel): Promise<void> {
    askForSources(VirtualConsoleTag.changeSourceTypeTag, desk.selectDeviceSn, tab);
    if (consoleType !== ConsoleType.orlanmini) return;
    await keyboard.batchUpdateSourceAreas(tab);
    reload();
  }

  function leave(): void {
    CustomConfigStore.setState({ configType: ConfigType.defalut, waitBindList: [] });
  }

  const index = desk.usedConfigList.findIndex(({ configID }) => configID === habit?.id);
  const name = formatMessage({ id: placesFree ? 'default-config' : 'config-self-custom' }, { index });
  return (
    <div className="habit-editor">
      <BusinessListSync />
      <BusinessSettingsPanel
        onBizBindClear={clearObjects}
        onBindClear={emptyAreaBinding}
        onRebind={layOutAnew}
        onChangeSourceType={showSources}
        backTo={leave}
      />
      <PanelSection className="keys" title={name}>
        <KeyPanelView
          keyList={keyboard.keyboard}
          useType={DeskUseType.configModel}
          darkness={config ? undefined : formatMessage({ id: hasFailed ? 'desk-dark-config' : 'desk-dark-loading' })}
          onKeyDown={isInUse ? keyboard.pressPageKey : undefined}
          onKeyUp={release}
          drops={{ accepts: acceptsInHabit, onDrop: (item, key) => dropInHabit(item, key, config) }}
        >
          {consoleType === ConsoleType.orlanmini && <AreaNames keyboard={keyboard.keyboard} />}
        </KeyPanelView>
      </PanelSection>
      <ItemDragBox />
    </div>
  );
}

/** The small console has no bars that say what its areas show. */
function AreaNames({ keyboard }: { keyboard: readonly KeyArea[] }) {
  const formatMessage = useFormatMessage();
  return keyboard.map(({ screenId, areaType = CommandCategory.custom, x, y, height }) => {
    if (areaType === CommandCategory.custom) return null;
    const titleId = AREA_TITLE_IDS[areaType];
    const isOfSources = SOURCE_AREA_TYPES.includes(areaType);
    return (
      <span key={screenId} className="area-name" style={{ left: onPanel(x), top: onPanel(y + height) }}>
        {isOfSources
          ? sourceKindTitle(getTabOfArea(areaType), formatMessage)
          : titleId && formatMessage({ id: titleId })}
      </span>
    );
  });
}

/** The configuration whose keys a habit fills. It is read again when another one comes into use, or the same one anew. */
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
