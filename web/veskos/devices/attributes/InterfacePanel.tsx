import { useMemo } from 'react';
import { isPluggedIn } from '../../device/connectors/cardConnectors';
import { isInputConnector } from '../../device/connectors/connectorDirection';
import { getSentOutputId } from '../../device/connectors/getSentOutputId';
import { isLinked } from '../../device/connectors/inputGroups';
import { OUTPUT_CATEGORIES } from '../../device/connectors/outputCategories';
import { useOriginSignal } from '../../device/connectors/useOriginSignal';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { ConsoleFunctionType } from '../../foundation/enums/desk';
import { DeviceAttributeTab } from '../../foundation/enums/interface';
import { createAtom } from '../../foundation/stores/atom';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { listInputsOnAir, listSharedCopies } from '../../inputs/sources/inputsOnAir';
import { ScreenMarks } from '../../screens/air/ScreenMarks';
import { findScreenOfOutput } from '../../screens/model/findScreenOfOutput';
import { useScreenStore } from '../../screens/stores/screenStore';
import { OriginDevice } from '../interfaceCards/OriginDevice';
import { OUTPUT_TABS } from '../outputs/outputTabs';
import { AttributePanel } from './AttributePanel';
import { ConnectorTabs } from './ConnectorTabs';
import type { DeviceTreeClick } from './deviceClick';
import { INPUT_TABS } from './inputTabs';
import { NothingChosen } from './NothingChosen';

/** The chosen tab. It stays from one connector to the next, since an operator often sets the same on several. */
const inputTabAtom = createAtom<DeviceAttributeTab>('input-attribute-tab', DeviceAttributeTab.base); // @owner page
const outputTabAtom = createAtom<DeviceAttributeTab>('output-attribute-tab', DeviceAttributeTab.base); // @owner page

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
  const screen = useScreenStore(({ allScreen }) => found && findScreenOfOutput(allScreen, sn, getSentOutputId(found)));
  if (!record || !isPresent) return <NothingChosen />;
  const { alias, connectorInfo } = record.auxiliaryInfo;
  const isInput = isInputConnector(record);
  const note = (
    <>
      {record.general.name === alias ? '' : alias}
      <OriginDevice record={record} /> {isInput && <OnAirMark input={record} />}
      {screen && <ScreenMarks screen={screen} />}
    </>
  );
  return (
    <AttributePanel title={record.general.name || alias} note={note}>
      {isInput ? (
        <ConnectorTabs
          tabs={INPUT_TABS}
          atom={inputTabAtom}
          record={record}
          knobs={ConsoleFunctionType.inputParamAdjustment}
        />
      ) : (
        OUTPUT_CATEGORIES.includes(connectorInfo.interfaceType) && (
          <ConnectorTabs
            tabs={OUTPUT_TABS}
            atom={outputTabAtom}
            record={record}
            knobs={ConsoleFunctionType.outputParamAdjustment}
          />
        )
      )}
    </AttributePanel>
  );
}

/** The mark of an input that is on air. Most settings change its picture at once, on whatever device it is shown. */
function OnAirMark({ input }: { input: DeviceInterface }) {
  useDeviceStoresByKey([input.sn, ...listSharedCopies(input).map(({ sn }) => sn)], DeviceStoreKey.layerList);
  return listInputsOnAir([input]).length > 0 && <mark className="tag programme">PGM</mark>;
}
