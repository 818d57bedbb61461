// What goes wrong on the way between page, service and devices. Most of it meets the next request or the next reports.
import type { Stage, StepTable } from '../Stage';

const meetCommand =
  (kind: 'slowCommand' | 'slowAnswer' | 'lostAnswer' | 'lostRequest' | 'refusal') =>
  ({ lots, meetNext }: Stage) =>
    meetNext('command', { kind, delayMs: 100 + lots.below(1500) });

const onReports =
  (drawDelaysMs: (lots: Stage['lots']) => number[]) =>
  ({ lots, delayReports }: Stage) =>
    delayReports(...Array.from({ length: 1 + lots.below(4) }, () => drawDelaysMs(lots)));

export const FAULT_STEPS: StepTable = {
  slowCommand: meetCommand('slowCommand'),
  slowAnswer: meetCommand('slowAnswer'),
  lostAnswer: meetCommand('lostAnswer'),
  lostRequest: meetCommand('lostRequest'),
  refusal: meetCommand('refusal'),
  slowReading: ({ lots, meetNext }) => meetNext('reading', { kind: 'slowAnswer', delayMs: 100 + lots.below(1500) }),
  lostReports: onReports(() => []),
  lateReports: onReports((lots) => [100 + lots.below(900)]),
  doubledReports: onReports((lots) => [0, lots.below(900)]),
  disconnect: ({ disconnectAll }) => disconnectAll(),
  refusedLists: ({ service }) =>
    service.faults.add({ kind: 'refusal', code: 77, endpoint: 'GET vexhub/project', times: 9 }),
};
