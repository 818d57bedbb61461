import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { FactList } from '../../foundation/ui/FactList';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { AttributePanel } from './AttributePanel';
import type { DeviceTreeClick } from './deviceClick';
import { NothingChosen } from './NothingChosen';

const FIRST_LINE_IN = 16;
const FIRST_LINE_OUT = 18;

/** Gives the name of a connector as it is printed beside it. Gives nothing for a connector without a number. */
export function nameLineConnector({ interfaceIdObj: { connectorId } }: Pick<InterfaceRecord, 'interfaceIdObj'>) {
  if (!connectorId) return undefined;
  return connectorId < FIRST_LINE_OUT
    ? `Line In ${connectorId - FIRST_LINE_IN + 1}`
    : `Line Out ${connectorId - FIRST_LINE_OUT + 1}`;
}

/** The facts about a connector for analogue sound. Nothing of them can be set. */
export function AudioInterfaceInfo({ sn, interfaceId }: DeviceTreeClick['payload']) {
  const formatMessage = useFormatMessage();
  const record = useDeviceValue(sn, DeviceStoreKey.interfaceList, (list) =>
    list?.find((one) => one.interfaceId === interfaceId),
  );
  if (!record) return <NothingChosen />;
  const { actualChannelNum, sampling } = record.audio ?? {};
  const channelsId = actualChannelNum === 1 ? 'audio-single-channel' : 'audio-double-channel';
  return (
    <AttributePanel title={formatMessage({ id: 'audio-attribute' })} note={record.general.name}>
      <div className="attribute-sections">
        <FactList
          className="audio-facts"
          facts={[
            ['audio-name', nameLineConnector(record)],
            ['audio-channel', formatMessage({ id: channelsId })],
            ['audio-sampling-rate', Boolean(sampling) && `${sampling}K Hz`],
          ]}
        />
      </div>
    </AttributePanel>
  );
}
