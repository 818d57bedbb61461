import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { FactoryResetStatus, RestoreRetainMode } from '../../../web/veskos/foundation/enums/tasks';
import { ERASE_MS } from '../nodes/factoryReset';
import type { ServiceState } from '../state';
import type { Step } from '../transact';
import { seedDeskService } from './seed';

/** How long after a reset the service starts anew. The pages then read everything again. */
const RESTART_MS = 1000;

/** Resets the console's own settings. Devices, projects and the layout of its keys stay. */
export function resetConsole(step: Step & { body: { mode: RestoreRetainMode } }): void {
  const { state, machine, report, later, body } = step;
  // This is what remains if the simulator stops before the end.
  state.factoryReset = FactoryResetStatus.failed;
  state.consoleSystem.resettingUntilMs = machine.now() + ERASE_MS;
  report(null, DeviceReportTag.factoryResetProgressTag, { status: FactoryResetStatus.running });

  later(ERASE_MS, (then) => {
    const { ethernet, lacking } = then.state.consoleSystem;
    const { desk: _keys, otherConsoles: _others, ...seed } = seedDeskService(then.machine.files);
    Object.assign(then.state, seed, { factoryReset: FactoryResetStatus.success });
    const { consoleSystem } = then.state;
    if (body.mode === RestoreRetainMode.SAVE_IP) consoleSystem.ethernet = ethernet;
    consoleSystem.lacking = lacking;
    consoleSystem.awayUntilMs = then.machine.now() + RESTART_MS;
  });
}

export const readConsoleReset = ({ consoleSystem, factoryReset }: ServiceState, nowMs: number) =>
  nowMs < (consoleSystem.resettingUntilMs ?? 0) ? FactoryResetStatus.running : factoryReset;
