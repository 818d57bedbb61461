import { Fragment } from 'react';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { formatThreeDSourceLabel } from '../../device/connectors/interfaceFacts';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { describeInterface } from '../../device/settings/section';
import { InterfaceType } from '../../foundation/enums/interface';
import { INTERFACE_TYPE_NAME } from '../../foundation/tables/interfaceTypeNames';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { EdidTimingInfo } from './EdidTimingInfo';
import { listHdrMetadata, toEdidAdvanceTiming } from './receivedTiming';
import './inputAttributes.css';

const DVI_TYPES: readonly InterfaceType[] = [InterfaceType.DVI_SL, InterfaceType.DVI_DL];

/** An operator sees no difference between the two kinds of DVI. */
const getInputTypeName = (type: InterfaceType) =>
  DVI_TYPES.includes(type) ? 'DVI' : (INTERFACE_TYPE_NAME[type] ?? '--');

/** What kind of connector an input is, and what it receives. */
export function InterfaceDetailPanel({ record }: { record: DeviceInterface }) {
  return (
    <>
      <InputTypeRow record={record} />
      <ReceivedSignal record={record} />
    </>
  );
}

export function InputTypeRow({ record }: { record: DeviceInterface }) {
  const formatMessage = useFormatMessage();
  return (
    <dl className="input-facts">
      <dt>{formatMessage({ id: 'device-attribute-type' })}</dt>
      <dd>{record.typeString || getInputTypeName(record.auxiliaryInfo.connectorInfo.type)}</dd>
    </dl>
  );
}

/** The timing and the HDR metadata that come from the source of an input. */
export function ReceivedSignal({ record }: { record: DeviceInterface }) {
  const formatMessage = useFormatMessage();
  const hasThreeD = Boolean(describeInterface(record, 'ThreeD')?.number('Support'));
  return (
    <FoldingSection titleId="device-attribute-sourceData">
      <EdidTimingInfo timing={toEdidAdvanceTiming(record)} />
      <dl className="input-facts">
        {listHdrMetadata(record).map(([label, text]) => (
          <Fragment key={label}>
            <dt>{formatMessage({ id: label })}</dt>
            <dd>{text}</dd>
          </Fragment>
        ))}
        <dt>{formatMessage({ id: 'input-source-format-3D' })}</dt>
        <dd>{formatThreeDSourceLabel(record, hasThreeD, formatMessage)}</dd>
      </dl>
    </FoldingSection>
  );
}
