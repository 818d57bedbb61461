/*
 * Puts together the basic tab of an output from smaller sections, each of which gets the record or
 * only the serial number. Two choices decide what is drawn: the model of the card picks the head
 * of the tab, and the type of the connector picks the rest. Both layouts share the same head and
 * the panel for the operating mode of the device.
 */
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { BoardModelId } from '../../foundation/enums/device';
import { InterfaceCategory } from '../../foundation/enums/interface';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { EMPTY_VALUE_TEXT } from '../../foundation/utils/emptyValue';
import { formatSize } from '../../foundation/utils/formatTiming';
import { CapacityField } from '../../inputs/attributes/CapacityField';
import { InputNameField } from '../../inputs/attributes/InputNameField';
import { InputTypeRow } from '../../inputs/attributes/ReceivedSignal';
import { MvrCardSection } from '../../screens/multiviewer/MvrCardSection';
import { St2110OutputBaseInfo } from '../streams/St2110OutputBaseInfo';
import { LedEotfSection } from './LedEotfSection';
import { LedLoadingList } from './LedLoadingList';
import { OutputDriverSection } from './OutputDriverSections';
import { OutputInfoSettingPanel } from './OutputInfoSettingPanel';
import { OutputOptModePanel } from './OutputOptModePanel';

/** The tab with the name of an output, and with what it sends and how. */
export function OutputBasicTab({ record }: { record: DeviceInterface }) {
  const formatMessage = useFormatMessage();
  const { sn, auxiliaryInfo, modelId } = record;
  const category = auxiliaryInfo.connectorInfo.interfaceType;
  // Built once ahead of the branch below, so that an LED sender and any other output get the same
  // head. One card model has its own base information in place of the name field and the type row.
  const name =
    modelId === BoardModelId._31045 ? (
      <St2110OutputBaseInfo record={record} />
    ) : (
      <>
        <InputNameField record={record} />
        <InputTypeRow record={record} />
      </>
    );
  // An LED sender has no colours of its own: it passes on those of its screen.
  if (category === InterfaceCategory.FIBERSEND) {
    // This layout leaves out the resolution, the capacity, the output settings and the driver, and
    // adds the light curve and the port loads.
    return (
      <>
        {name}
        <OutputOptModePanel sn={sn} />
        <LedEotfSection record={record} />
        <LedLoadingList sn={sn} />
      </>
    );
  }
  // The resolution falls back to the placeholder when formatSize gives an empty text, which is why
  // || is used and not ??. The multiviewer card is added for the MVR category only and is found by
  // its slot.
  return (
    <>
      {name}
      <dl className="input-facts">
        <dt>{formatMessage({ id: 'device-attribute-resolution' })}</dt>
        <dd>{formatSize(record.presetThumbTiming) || EMPTY_VALUE_TEXT}</dd>
      </dl>
      <CapacityField record={record} />
      <OutputInfoSettingPanel record={record} />
      <OutputDriverSection record={record} />
      <OutputOptModePanel sn={sn} />
      {category === InterfaceCategory.MVR && <MvrCardSection sn={sn} slot={record.slotId} />}
    </>
  );
}
