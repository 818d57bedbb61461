import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { StateMark } from '../../../../kit/controls/smallControls';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import { INTERFACE_TYPE_NAME } from '../../../foundation/tables/interfaceTypeNames';
import type { InterfaceRecord } from '../../../foundation/types/interface';
import { useProductionText } from '../runner/productionText';
import { useTestRun } from '../runner/testRunner';
import { useTestedDevice } from '../shell/testedDevice';
import { describeConnector, isPluggedIn } from './testedConnectors';

interface ConnectorTableProps {
  titleId: MessageId;
  /** What the places of the connectors are called. */
  placeId?: MessageId;
  list(sn: string): readonly InterfaceRecord[];
  /** The connectors that the picture goes through now. `seenIds` are those that it has gone through. */
  shownIds?: readonly number[];
  seenIds?: readonly number[];
  /** Is called when the operator chooses a connector. Without it, the table only shows how things are. */
  onChoose?(id: number): void;
}

/** The connectors of a test, with what is plugged in now and what has been seen already. */
export function ConnectorTable(props: ConnectorTableProps) {
  const { titleId, placeId = 'subcard-slot', list, shownIds = [], seenIds, onChoose } = props;
  const format = useProductionText();
  const sn = useTestedDevice()?.sn ?? '';
  const isRunning = useTestRun((run) => run.isRunning);
  useDeviceSection(sn, DeviceStoreKey.interfaceList);
  useDeviceSection(sn, DeviceStoreKey.subcardList);
  return (
    <table className="check-results">
      <thead>
        <tr>
          <th>{format({ id: titleId })}</th>
          <th>{format({ id: placeId })}</th>
          <th>{format({ id: 'production-input-method' })}</th>
          <th>{format({ id: 'production-usb-connection-status' })}</th>
          {seenIds && <th>{format({ id: 'production-link-io-test-result' })}</th>}
          {onChoose && <th />}
        </tr>
      </thead>
      <tbody>
        {list(sn).map((record) => {
          const { interfaceId, type } = record;
          const { name, slotNumber } = describeConnector(sn, record);
          const isIn = isPluggedIn(record);
          const isShown = isRunning && shownIds.includes(interfaceId);
          return (
            <tr key={interfaceId} data-connector={interfaceId}>
              <td>{name}</td>
              <td>{slotNumber}</td>
              <td>{INTERFACE_TYPE_NAME[type]}</td>
              <td>
                <StateMark tone={isIn ? 'good' : 'quiet'}>
                  {format({ id: isIn ? 'production-usb-connected' : 'production-usb-not-connected' })}
                </StateMark>
              </td>
              {seenIds && (
                <td>
                  {isShown ? (
                    <StateMark tone="active">{format({ id: 'production-yeijing-testing' })}</StateMark>
                  ) : (
                    seenIds.includes(interfaceId) && format({ id: 'production-yeijing-test-complete' })
                  )}
                </td>
              )}
              {onChoose && (
                <td>
                  <KitButton size="small" disabled={isShown || !isRunning} onClick={() => onChoose(interfaceId)}>
                    {format({ id: 'production-interface-test-switch-source' })}
                  </KitButton>
                </td>
              )}
            </tr>
          );
        })}
      </tbody>
    </table>
  );
}
