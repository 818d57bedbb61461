import { useEffect } from 'react';
import { ConfigType, ConsoleType, DeskUseType } from '../../foundation/enums/deskConfig';
import { VirtualConsoleTag } from '../../foundation/enums/messages';
import type { LayerSourceTabLabel } from '../../foundation/enums/source';
import type { KeyButton } from '../../foundation/types/deskKeys';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { askForSources } from '../keyboard/switchSources';
import { ItemDragBox } from '../panel/itemDrag';
import { KeyPanelView } from '../panel/KeyPanelView';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { AreaNames } from './AreaNames';
import { BusinessListSync } from './BusinessListSync';
import { BusinessSettingsPanel } from './BusinessSettingsPanel';
import { acceptsInHabit, dropInHabit } from './habitDrops';
import { clearObjects, emptyAreaBinding, layOutAnew } from './habitEdits';
import { useHabitKeys } from './useHabitKeys';

/** The editor of the habit that is chosen as `selectedHabitConfig`: on which keys the objects of the project lie. */
export function HabitEditor() {
  const formatMessage = useFormatMessage();
  const desk = useConsoleConfigStore();
  const { habit, config, hasFailed, reload, keyboard } = useHabitKeys();

  /** Whether the habit is in use. Only then do the desk's own keys show the same, and turn their pages with these. */
  const isInUse = habit !== undefined && habit.id === desk.activeHabitConfig?.id;
  async function release(key: KeyButton): Promise<void> {
    // The habit may have gone out of use while the key was held, and the desk would wait for its release for ever.
    void keyboard.releasePageKey(key);
    await keyboard.clickKey(key);
  }

  async function showSources(tab: LayerSourceTabLabel): Promise<void> {
    const { selectDeviceSn, currentAttrIndex: before } = desk;
    askForSources(VirtualConsoleTag.changeSourceTypeTag, selectDeviceSn, tab);
    if (desk.consoleType !== ConsoleType.orlanmini) return;
    const isTaken = await keyboard.batchUpdateSourceAreas(tab);
    if (!isTaken && useConsoleConfigStore.getState().currentAttrIndex === tab) {
      // The keys still show the kind that was chosen before.
      useConsoleConfigStore.setState({ currentAttrIndex: before });
      askForSources(VirtualConsoleTag.changeSourceTypeTag, selectDeviceSn, before);
    }
    reload();
  }

  const { selectDeviceSn, currentAttrIndex } = desk;
  useEffect(() => {
    // An object that was picked and waits for a key is dropped when the editor closes, or when another device or kind
    // is chosen.
    void [selectDeviceSn, currentAttrIndex];
    return () => CustomConfigStore.setState({ waitBindList: [] });
  }, [selectDeviceSn, currentAttrIndex]);

  const index = desk.usedConfigList.findIndex(({ configID }) => configID === habit?.id);
  // The habit has no place in the list once another configuration has been put in use elsewhere.
  const customId = index < 0 ? 'desk-habits' : 'config-self-custom';
  const name = formatMessage({ id: habit?.defaultHabit ? 'default-config' : customId }, { index });
  return (
    <div className="habit-editor">
      <BusinessListSync />
      <BusinessSettingsPanel
        onBizBindClear={clearObjects}
        onBindClear={emptyAreaBinding}
        onRebind={layOutAnew}
        onChangeSourceType={showSources}
        backTo={() => CustomConfigStore.setState({ configType: ConfigType.defalut })}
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
          {desk.consoleType === ConsoleType.orlanmini && <AreaNames keyboard={keyboard.keyboard} />}
        </KeyPanelView>
      </PanelSection>
      <ItemDragBox />
    </div>
  );
}
