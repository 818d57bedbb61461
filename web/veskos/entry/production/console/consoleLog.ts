import { MachineTestState } from '../../../foundation/enums/diagnostics';
import { OnOff } from '../../../foundation/enums/screen';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { ConsoleReading } from '../../../foundation/types/consoleTests';
import { ProductionLogType, writeProductionLog } from '../runner/productionLog';
import { formatProductionText } from '../runner/productionText';
import { isLinked } from './PortList';

interface Fact {
  subject: string;
  id: MessageId;
  /** The text of the state before anything has happened. It needs no telling then. */
  usualId?: MessageId;
}

const VERDICTS: Readonly<Record<MachineTestState, MessageId>> = {
  [MachineTestState.none]: 'production-check-results-testing',
  [MachineTestState.pass]: 'production-test-result-pass',
  [MachineTestState.fail]: 'production-test-result-fail',
  [MachineTestState.testing]: 'production-check-results-testing',
};

const toVerdict = (subject: string, state: MachineTestState): Fact => ({
  subject,
  id: VERDICTS[state],
  usualId: VERDICTS[MachineTestState.testing],
});

function listFacts(reading: ConsoleReading): Fact[] {
  const name = (id: MessageId) => formatProductionText({ id });
  if ('ports' in reading) {
    return reading.ports.map((port) => ({
      subject: port.name,
      id: isLinked(port) ? 'production-usb-connected' : 'production-usb-not-connected',
      usualId: 'production-usb-not-connected',
    }));
  }
  if ('items' in reading) return reading.items.map(({ name: part, state }, at) => toVerdict(part || `#${at}`, state));
  if ('state' in reading) return [toVerdict(name('production-test-network'), reading.state)];
  if ('isClosed' in reading) {
    const id = reading.isClosed === OnOff.on ? 'production-shaft-closed' : 'production-shaft-opened';
    return [{ subject: name('production-test-shaft'), id, usualId: 'production-shaft-opened' }];
  }
  if (!('keys' in reading)) return [];
  return reading.keys.map((key) => ({
    subject: `${name('production-test-keyboard')} ${key}`,
    id: 'production-test-result-pass',
  }));
}

/** Writes what a console tells of its parts into the device's own log, once each time that it changes. */
export function createConsoleLog(): (reading: ConsoleReading) => void {
  const known = new Map<string, MessageId>();
  return (reading) => {
    for (const { subject, id, usualId } of listFacts(reading)) {
      const isNews = (known.get(subject) ?? usualId) !== id;
      known.set(subject, id);
      if (!isNews) continue;
      writeProductionLog(`${subject}: ${formatProductionText({ id })}`, { logType: ProductionLogType.device });
    }
  };
}
