// What goes wrong on the way between page, service and devices. Most of it meets the next request or the next reports.

import { listProjects } from '../../../../simulator/model/nodes/projects';
import { DeviceBusinessState } from '../../../../web/veskos/foundation/enums/device';
import { A, B } from '../../showBench';
import type { Stage, StepTable } from '../Stage';

const meetCommand =
  (kind: 'slowCommand' | 'slowAnswer' | 'lostAnswer' | 'lostRequest' | 'refusal') =>
  ({ lots, meetNext }: Stage) =>
    meetNext('command', { kind, delayMs: 100 + lots.below(1500) });

const onReports =
  (drawDelaysMs: (lots: Stage['lots']) => number[]) =>
  ({ lots, delayReports }: Stage) =>
    delayReports(...Array.from({ length: 1 + lots.below(4) }, () => drawDelaysMs(lots)));

/** Changes the condition of one device, and puts it back after a while. */
const forAWhile =
  (condition: { online?: 0; status?: number }, usual: { online?: 1; status?: number }) =>
  ({ lots, note, service, later }: Stage) => {
    const [sn, awayMs] = [lots.device(), lots.pick([300, 1000, 3000]) ?? 0];
    note(`   ${sn} for ${awayMs} ms`);
    service.cause(sn, 'condition', condition);
    later(awayMs, () => service.cause(sn, 'condition', usual));
  };

export const FAULT_STEPS: StepTable = {
  slowCommand: meetCommand('slowCommand'),
  slowAnswer: meetCommand('slowAnswer'),
  /** The answer comes only when the page has long given it up. */
  noAnswer: ({ meetNext }) => meetNext('command', { kind: 'slowAnswer', delayMs: 20_000 }),
  /** The next switch, load or save is done only when the page has long given it up. */
  noEffect: ({ meetNext }) => meetNext('shared', { kind: 'slowCommand', delayMs: 20_000 }),
  lostAnswer: meetCommand('lostAnswer'),
  lostRequest: meetCommand('lostRequest'),
  refusal: meetCommand('refusal'),
  /** Refuses one of the later requests of an action, when the earlier ones have been carried out. */
  laterRefusal: ({ lots, meetNext }) => meetNext('command', { kind: 'refusal', spared: 1 + lots.below(3) }),
  /** The next command reaches the devices twice. */
  repetition: ({ meetNext }) => meetNext('command', { kind: 'repetition' }),
  /** The next command is carried out, and its answer does not come for many seconds. */
  lostSilently: ({ meetNext }) => meetNext('command', { kind: 'silence' }),
  /** The next request for several devices, such as a cut, is answered well, and one of them does not follow. */
  halfDone: ({ lots, meetNext }) => meetNext('shared', { kind: 'halfDone', sn: lots.device() }),
  /** The next change that needs an assessment is told to be too costly. */
  tooCostly: ({ meetNext }) => meetNext('assessment', { kind: 'tooCostly' }),
  slowAssessment: ({ lots, meetNext }) =>
    meetNext('assessment', { kind: 'slowAnswer', delayMs: 100 + lots.below(1500) }),
  /** The next snapshot is slow for the desk and for the small desk, which are each sent one. */
  slowSnapshot({ lots, meetNext }) {
    const delayMs = 500 + lots.below(2500);
    for (let count = 0; count < 2; count++) meetNext('snapshot', { kind: 'slowCommand', delayMs });
  },
  slowReading: ({ lots, meetNext }) => meetNext('reading', { kind: 'slowAnswer', delayMs: 100 + lots.below(1500) }),

  refusedReading: ({ meetNext }) => meetNext('reading', { kind: 'refusal' }),
  busyPage: ({ lots, drawFor }) => drawFor(100 + lots.below(900)),

  lostReports: onReports(() => []),
  lateReports: onReports((lots) => [100 + lots.below(900)]),
  /** Reports that come when what was changed by then is no longer protected from them. */
  staleReports: onReports((lots) => [2000 + lots.below(2000)]),
  doubledReports: onReports((lots) => [0, lots.below(900)]),
  /** From now on every report is late by a time of its own. Some come twice, and some never. */
  disorder: ({ lots, delayReports }) =>
    delayReports(
      ...Array.from({ length: 5000 }, () => {
        const length = lots.pick([0, 1, 1, 1, 1, 2, 2]) ?? 1;
        return Array.from({ length }, () => lots.below(600));
      }),
    ),
  disconnect: ({ disconnectAll }) => disconnectAll(),
  restart: ({ lots, restart }) => restart(lots.pick([100, 1000, 4000]) ?? 0),
  refusedLists: ({ service }) =>
    service.faults.add({ kind: 'refusal', code: 77, endpoint: 'GET vexhub/project', times: 9 }),

  deviceAway: forAWhile({ online: 0 }, { online: 1 }),
  deviceBusy: forAWhile(
    { status: DeviceBusinessState.inTheCaptureOrSaveImage },
    { status: DeviceBusinessState.businessFree },
  ),

  /** From now on the devices refuse whatever a strict device may refuse. */
  strictDevices({ service }) {
    for (const sn of [A, B]) service.cause(sn, 'condition', { isStrict: true });
  },

  /** Another console takes the devices out of the project, and puts them back after a while. */
  devicesLeave({ lots, service, tryOther, later }) {
    const project = listProjects(service.state).find(({ snList }) => snList.includes(A));
    if (!project) return;
    tryOther('PUT vexhub/project', { body: { ...project, snList: [] } });
    later(lots.pick([300, 1000, 3000]) ?? 0, () => tryOther('PUT vexhub/project', { body: project }));
  },
};
