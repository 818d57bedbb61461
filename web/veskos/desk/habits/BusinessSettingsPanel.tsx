import { Empty } from 'antd';
import { useEffect, useEffectEvent } from 'react';
import { KitButton, KitCollapse } from '../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../kit/controls/iconFont';
import { SelectWithSuffix } from '../../../kit/controls/smallControls';
import { toast } from '../../../kit/toast/toast';
import type { Failure } from '../../api/client/serviceReply';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelRadioTabs } from '../../foundation/ui/PanelRadioTabs';
import { areaItemsOf } from '../areas/bindableItems';
import { INPUT_AREA_TYPES, NULL_BINDING_ENTRY } from '../constants';
import type { DeviceKeyItem } from '../keys/businessItems';
import { FunctionList } from '../panel/FunctionList';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import type { BusinessItem } from '../stores/modelTags';
import { BatchBindPanel } from './BatchBindPanel';
import { getSourceArea, selectSwitcher } from './followBusinessLists';
import { type BusinessObjectRef, toObjectRef } from './habitEdits';
import { useBindingBusinessData } from './useBindingBusinessData';
import { useSourceTabs } from './useSourceTabs';
import './businessSettings.css';

type Outcome = Promise<Failure | undefined>;

export interface BusinessSettingsPanelProps {
  /** Takes the chosen objects off their keys. */
  onBizBindClear(areaType: CommandCategory, objects: BusinessObjectRef[]): Outcome;
  /** Takes all objects of a kind off their keys. */
  onBindClear(areaType: CommandCategory, items: readonly BusinessItem[]): Outcome;
  onRebind(areaType: CommandCategory, items: readonly BusinessItem[]): Outcome;
  backTo(): void;
  onChangeSourceType(tab: Tab): void;
}

interface BusinessGroup {
  name: MessageId;
  type: CommandCategory;
  items: readonly BusinessItem[];
}

/** The panel with the objects of the project, by kind, from which they are laid on the keys of a habit. */
export function BusinessSettingsPanel(props: BusinessSettingsPanelProps) {
  const formatMessage = useFormatMessage();
  const { groups, isEmpty, isDefault } = useBusinessGroups();
  const project = useBizModelStore(({ engineData }) => engineData?.identify);

  /** Warns after a clearing that a default habit lays out again what it has lost. */
  async function warnAfter(clearing: Outcome): Outcome {
    const failure = await clearing;
    if (isDefault && !failure) toast.warning(formatMessage({ id: 'clear-confirm-default' }));
    return failure;
  }

  return (
    // The key ends what is asked and entered with its project, as it would change the keys of the next one.
    <aside key={project} className="business-settings" aria-label={formatMessage({ id: 'config-back-to-switch' })}>
      <KitButton type="text" icon={<KitIcon type="icon-arrow-left-s-line" />} onClick={props.backTo}>
        {formatMessage({ id: 'config-back-to-switch' })}
      </KitButton>
      <div className="divider-line-class" />
      {isEmpty ? (
        <Empty description={formatMessage({ id: 'biz-list-content-empty' })} />
      ) : (
        <>
          <KitCollapse
            className="fenn-section"
            size="small"
            bordered={false}
            defaultActiveKey={['virtual-area-screen', 'virtual-area-input', 'virtual-area-preset']}
          >
            {groups.map(({ name, type, items }) => (
              <KitCollapse.Panel
                key={name}
                header={<span className="fenn-section-title">{formatMessage({ id: name })}</span>}
              >
                <FunctionList
                  group={{
                    name,
                    type,
                    list: [
                      NULL_BINDING_ENTRY,
                      ...items.map((item) => ({
                        ...item,
                        areaType: type,
                        bindNumber: Math.max(item.keyPosition.length, isDefault ? 1 : 0),
                      })),
                    ],
                  }}
                  onClear={(_, chosen) =>
                    warnAfter(
                      props.onBizBindClear(
                        type,
                        items
                          .filter((item) =>
                            chosen.some((one) => one.id === item.id && Reflect.get(one, 'type') === item.type),
                          )
                          .map((item) => ({ ...toObjectRef(item, type), type: item.type })),
                      ),
                    )
                  }
                  onClearAll={() => warnAfter(props.onBindClear(type, items))}
                  onRebind={() => props.onRebind(type, items)}
                />
                {INPUT_AREA_TYPES.includes(type) && <SourceChoice onChange={props.onChangeSourceType} />}
              </KitCollapse.Panel>
            ))}
          </KitCollapse>
          <BatchBindPanel />
        </>
      )}
    </aside>
  );
}

function useBusinessGroups() {
  const { businessData, inputSourceMapModel, isDefault } = useBindingBusinessData();
  const {
    consoleType,
    selectDeviceSn,
    currentAttrIndex: tab,
    signalType,
    selectedHabitConfig,
  } = useConsoleConfigStore();
  const isMini = consoleType === ConsoleType.orlanmini && Boolean(selectDeviceSn);
  const ofTab = isMini ? (inputSourceMapModel[tab] ?? []) : businessData.inputListModel;
  const inputs = ofTab.length > 0 ? ofTab : (inputSourceMapModel[Tab.InputSource] ?? []);
  // While the sources of another kind or device are on their way, the listed ones are not offered, since they are not
  // those that were chosen.
  const isOfTab = isMini ? inputs === ofTab : inputs[0]?.signalType === tab;
  const isOfDevice = inputs[0]?.deviceSn === selectDeviceSn;

  // A small desk offers only what its switcher has.
  const screens = areaItemsOf(CommandCategory.screen);
  const presets = areaItemsOf(CommandCategory.preset);
  const isEmpty = [screens, inputs, presets].every(({ length }) => length === 0);
  const isReady = !isEmpty && selectDeviceSn && signalType && selectedHabitConfig;
  const groups: BusinessGroup[] = [
    { name: 'virtual-area-screen', type: CommandCategory.screen, items: screens },
    { name: 'virtual-area-input', type: getSourceArea(tab), items: isOfTab && isOfDevice ? inputs : [] },
    { name: 'virtual-area-preset', type: CommandCategory.preset, items: presets },
  ];
  return {
    isEmpty,
    isDefault,
    groups: isReady ? groups.filter(({ name, items }) => items.length > 0 || name === 'virtual-area-input') : [],
  };
}

/** The choice of the device whose sources are listed, and of their kind. */
function SourceChoice({ onChange }: { onChange(tab: Tab): void }) {
  const formatMessage = useFormatMessage();
  const { consoleType, selectDeviceSn, currentAttrIndex, setCurrentAttrIndex } = useConsoleConfigStore();
  const devices = useBizModelStore(({ deviceListModel }) => deviceListModel) as readonly DeviceKeyItem[];
  const tabs = useSourceTabs();
  const [first] = tabs;
  const isOffered = tabs.includes(currentAttrIndex);
  function choose(tab: Tab): void {
    setCurrentAttrIndex(tab);
    onChange(tab);
  }
  // On a small console the choice is stored as what its keys show, and that is for the operator alone to change. All of
  // its sources are listed already.
  const chooseInstead = useEffectEvent(consoleType === ConsoleType.orlanmini ? setCurrentAttrIndex : choose);
  useEffect(() => {
    // The chosen kind may be one that only the desk or project before had.
    if (first && !isOffered) chooseInstead(first);
  }, [first, isOffered]);
  return (
    <div className="sources">
      {consoleType !== ConsoleType.orlanmini && (
        <div className="field">
          <span>{formatMessage({ id: 'virtual-area-device' })}</span>
          <SelectWithSuffix
            aria-label={formatMessage({ id: 'virtual-area-device' })}
            value={selectDeviceSn}
            options={devices.map(({ id, name, ip }) => ({ value: id, label: `${name} ${ip}` }))}
            onChange={selectSwitcher}
          />
        </div>
      )}
      {tabs.length > 0 && (
        <PanelRadioTabs
          tabArray={tabs}
          clickedIndex={Math.max(0, tabs.indexOf(currentAttrIndex))}
          onClick={(index) => {
            const tab = tabs[index];
            if (tab) choose(tab);
          }}
        />
      )}
    </div>
  );
}
