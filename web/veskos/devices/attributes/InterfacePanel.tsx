import { useMemo } from 'react';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { KnobScope } from '../../device/settings/KnobScope';
import { SUBCARD_ONLINE_VALUES } from '../../foundation/enums/cards';
import { ConsoleFunctionType } from '../../foundation/enums/desk';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { DeviceAttributeTab, InterfaceCategory } from '../../foundation/enums/interface';
import { type Atom, createAtom } from '../../foundation/stores/atom';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList, readDeviceLiveBkgSourceList } from '../../foundation/stores/readDeviceSections';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { PanelRadioTabs } from '../../foundation/ui/PanelRadioTabs';
import { isInputShownIn } from '../../inputs/sources/sourceUse';
import { AttributePanel } from './AttributePanel';
import type { DeviceTreeClick } from './deviceClick';
import { INPUT_TABS } from './inputTabs';
import { NothingChosen } from './NothingChosen';
import { OUTPUT_TABS } from './outputTabs';

const OUTPUT_CATEGORIES = [InterfaceCategory.Output, InterfaceCategory.AUX, InterfaceCategory.MVR];

/** Stays from one connector to the next, since an operator often sets the same on several. */
const inputTabAtom = createAtom<DeviceAttributeTab>('input-attribute-tab', DeviceAttributeTab.base);
const outputTabAtom = createAtom<DeviceAttributeTab>('output-attribute-tab', DeviceAttributeTab.base);

/** The settings of one connector. */
export function InterfacePanel({ sn, interfaceId }: DeviceTreeClick['payload']) {
  const found = useDeviceValue(sn, DeviceStoreKey.interfaceList, (list) =>
    list?.find((one) => one.interfaceId === interfaceId),
  );
  const record = useMemo(() => found && { ...found, sn }, [found, sn]);
  const isPresent = useDeviceValue(sn, DeviceStoreKey.subcardList, (cards) => {
    const card = cards?.find(({ slotId }) => slotId === found?.interfaceIdObj.slotId);
    return !card || SUBCARD_ONLINE_VALUES.includes(card.online);
  });
  // Most settings of an input change its picture at once, wherever it is shown.
  const isOnAir = useDeviceValue(
    sn,
    DeviceStoreKey.layerList,
    (layers) =>
      found !== undefined &&
      isInputShownIn(RegionFlag.PGM, found, layers, readDeviceInterfaceList(sn), readDeviceLiveBkgSourceList(sn)),
  );
  if (!record || !isPresent) return <NothingChosen />;
  const { alias, connectorInfo } = record.auxiliaryInfo;
  const isInput = connectorInfo.interfaceType === InterfaceCategory.Input;
  const note = (
    <>
      {record.general.name === alias ? '' : alias} {isInput && isOnAir && <mark className="tag programme">PGM</mark>}
    </>
  );
  return (
    <AttributePanel title={record.general.name || alias} note={note}>
      {isInput ? (
        <InputTabs record={record} />
      ) : (
        OUTPUT_CATEGORIES.includes(connectorInfo.interfaceType) && <OutputTabs record={record} />
      )}
    </AttributePanel>
  );
}

function InputTabs({ record }: { record: DeviceInterface }) {
  const { shown, row } = useTabs(INPUT_TABS, inputTabAtom, record);
  return (
    <>
      {row}
      {shown && (
        <KnobScope type={ConsoleFunctionType.inputParamAdjustment} preConditions={shown.places}>
          <div className="attribute-sections">
            <shown.Content key={shown.tab} record={record} />
          </div>
        </KnobScope>
      )}
    </>
  );
}

function OutputTabs({ record }: { record: DeviceInterface }) {
  const { shown, row } = useTabs(OUTPUT_TABS, outputTabAtom, record);
  return (
    <>
      {row}
      <div className="attribute-sections">{shown && <shown.Content key={shown.tab} record={record} />}</div>
    </>
  );
}

interface Tab {
  tab: DeviceAttributeTab;
  isOffered?(record: DeviceInterface): boolean;
}

/** The tabs that a connector has, and the one that is shown. A single one needs no row. */
function useTabs<Item extends Tab>(all: readonly Item[], atom: Atom<DeviceAttributeTab>, record: DeviceInterface) {
  const chosen = useAtomValue(atom);
  const tabs = all.filter(({ isOffered }) => isOffered?.(record) ?? true);
  const index = Math.max(
    0,
    tabs.findIndex(({ tab }) => tab === chosen),
  );
  const row = tabs.length > 1 && (
    <PanelRadioTabs
      tabArray={tabs.map(({ tab }) => tab)}
      clickedIndex={index}
      onClick={(next) => atom.set(tabs[next]?.tab ?? DeviceAttributeTab.base)}
    />
  );
  return { shown: tabs[index], row };
}
