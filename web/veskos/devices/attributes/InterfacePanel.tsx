import { useMemo } from 'react';
import { isPluggedIn } from '../../device/connectors/cardConnectors';
import { isInputConnector } from '../../device/connectors/connectorDirection';
import { getSentOutputId } from '../../device/connectors/getSentOutputId';
import { isLinked } from '../../device/connectors/inputGroups';
import { OUTPUT_CATEGORIES } from '../../device/connectors/outputCategories';
import { useOriginSignal } from '../../device/connectors/useOriginSignal';
import { ConsoleFunctionType } from '../../foundation/enums/desk';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { DeviceAttributeTab } from '../../foundation/enums/interface';
import { createAtom } from '../../foundation/stores/atom';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList, readDeviceLiveBkgSourceList } from '../../foundation/stores/readDeviceSections';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { isInputShownIn } from '../../inputs/sources/sourceUse';
import { ScreenMarks } from '../../screens/air/ScreenMarks';
import { findScreenOfOutput } from '../../screens/model/findScreenOfOutput';
import { useScreenStore } from '../../screens/stores/screenStore';
import { OUTPUT_TABS } from '../outputs/outputTabs';
import { AttributePanel } from './AttributePanel';
import { ConnectorTabs } from './ConnectorTabs';
import type { DeviceTreeClick } from './deviceClick';
import { INPUT_TABS } from './inputTabs';
import { NothingChosen } from './NothingChosen';

/** The chosen tab. It stays from one connector to the next, since an operator often sets the same on several. */
const inputTabAtom = createAtom<DeviceAttributeTab>('input-attribute-tab', DeviceAttributeTab.base);
const outputTabAtom = createAtom<DeviceAttributeTab>('output-attribute-tab', DeviceAttributeTab.base);

/** The panel with the settings of one connector. */
export function InterfacePanel({ sn, interfaceId }: DeviceTreeClick['payload']) {
  const found = useDeviceValue(sn, DeviceStoreKey.interfaceList, (list) =>
    list?.find((one) => one.interfaceId === interfaceId),
  );
  const withSignal = useOriginSignal(found);
  const record = useMemo(() => withSignal && { ...withSignal, sn }, [withSignal, sn]);
  const isPresent = useDeviceValue(
    sn,
    DeviceStoreKey.subcardList,
    (cards) => found !== undefined && (isLinked(found) || isPluggedIn(found, cards)),
  );
  // An input that is on air has a mark: most settings change its picture at once, wherever it is shown.
  const isOnAir = useDeviceValue(
    sn,
    DeviceStoreKey.layerList,
    (layers) =>
      found !== undefined &&
      isInputShownIn(RegionFlag.PGM, found, layers, readDeviceInterfaceList(sn), readDeviceLiveBkgSourceList(sn)),
  );
  const screen = useScreenStore(({ allScreen }) => found && findScreenOfOutput(allScreen, sn, getSentOutputId(found)));
  if (!record || !isPresent) return <NothingChosen />;
  const { alias, connectorInfo } = record.auxiliaryInfo;
  const isInput = isInputConnector(record);
  const note = (
    <>
      {record.general.name === alias ? '' : alias} {isInput && isOnAir && <mark className="tag programme">PGM</mark>}
      {screen && <ScreenMarks screen={screen} />}
    </>
  );
  return (
    <AttributePanel title={record.general.name || alias} note={note}>
      {isInput ? (
        <ConnectorTabs
          {...{ tabs: INPUT_TABS, atom: inputTabAtom, record }}
          knobs={ConsoleFunctionType.inputParamAdjustment}
        />
      ) : (
        OUTPUT_CATEGORIES.includes(connectorInfo.interfaceType) && (
          <ConnectorTabs
            {...{ tabs: OUTPUT_TABS, atom: outputTabAtom, record }}
            knobs={ConsoleFunctionType.outputParamAdjustment}
          />
        )
      )}
    </AttributePanel>
  );
}
