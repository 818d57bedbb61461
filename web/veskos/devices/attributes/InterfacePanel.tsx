import { useMemo } from 'react';
import { KnobScope } from '../../device/settings/KnobScope';
import { SUBCARD_ONLINE_VALUES } from '../../foundation/enums/cards';
import { ConsoleFunctionType } from '../../foundation/enums/desk';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { DeviceAttributeTab, InterfaceCategory } from '../../foundation/enums/interface';
import { createAtom } from '../../foundation/stores/atom';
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
import { OutputInfoSettingPanel } from './OutputInfoSettingPanel';

const OUTPUT_CATEGORIES = [InterfaceCategory.Output, InterfaceCategory.AUX, InterfaceCategory.MVR];

/** Stays from one input to the next, since an operator often sets the same on several. */
const inputTabAtom = createAtom<DeviceAttributeTab>('input-attribute-tab', DeviceAttributeTab.base);

/** The settings of one connector. Those of an input are on tabs. */
export function InterfacePanel({ sn, interfaceId }: DeviceTreeClick['payload']) {
  const chosen = useAtomValue(inputTabAtom);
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
  const tabs = INPUT_TABS.filter(({ isOffered }) => isOffered?.(record) ?? true);
  const shown = tabs.find(({ tab }) => tab === chosen) ?? tabs[0];
  const note = (
    <>
      {record.general.name === alias ? '' : alias} {isInput && isOnAir && <mark className="tag programme">PGM</mark>}
    </>
  );
  return (
    <AttributePanel title={record.general.name || alias} note={note}>
      {isInput && shown ? (
        <>
          <PanelRadioTabs
            tabArray={tabs.map(({ tab }) => tab)}
            clickedIndex={tabs.indexOf(shown)}
            onClick={(index) => inputTabAtom.set(tabs[index]?.tab ?? DeviceAttributeTab.base)}
          />
          <KnobScope type={ConsoleFunctionType.inputParamAdjustment} preConditions={shown.places}>
            <div className="attribute-sections">
              <shown.Content key={shown.tab} record={record} />
            </div>
          </KnobScope>
        </>
      ) : (
        OUTPUT_CATEGORIES.includes(connectorInfo.interfaceType) && <OutputInfoSettingPanel record={record} />
      )}
    </AttributePanel>
  );
}
