import type { ReactNode } from 'react';
import { StateMark } from '../../../../kit/controls/smallControls';
import { UsbLinkState } from '../../../foundation/enums/diagnostics';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { CableReading } from '../../../foundation/types/consoleTests';
import { useProductionText } from '../runner/productionText';
import './console.css';

interface PortListProps<Port extends CableReading> {
  titleId?: MessageId;
  ports: readonly Port[];
  /** What else is known of a port. */
  renderMore?(port: Port): ReactNode;
}

export const isLinked = ({ linkState }: CableReading) => linkState === UsbLinkState.link;

/** A test that has found no connector has tested none. */
export const areAllLinked = (ports: readonly CableReading[]) => ports.length > 0 && ports.every(isLinked);

/** Connectors, each green once something good is plugged into it. */
export function PortList<Port extends CableReading>({ titleId, ports, renderMore }: PortListProps<Port>) {
  const format = useProductionText();
  return (
    <section className="port-list">
      {titleId && <h3 className="group-title">{format({ id: titleId })}</h3>}
      <ul>
        {ports.map((port) => (
          <li key={port.name} data-port={port.name} data-linked={isLinked(port)}>
            <span className="name">{port.name}</span>
            <StateMark tone={isLinked(port) ? 'good' : 'quiet'}>
              {format({ id: isLinked(port) ? 'production-usb-connected' : 'production-usb-not-connected' })}
            </StateMark>
            {renderMore?.(port)}
          </li>
        ))}
      </ul>
    </section>
  );
}
