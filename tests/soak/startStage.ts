import { claimRun, simulate } from '../support/isolatedRun';
import { allowAttaching, attach, findConsolePage, startConsole } from '../support/runningConsole';
import { getShellLogPath } from '../support/shellInProcess';
import { verbsOn } from '../support/show/verbs';
import { A } from '../support/showBench';
import { DeviceWatch } from './DeviceWatch';
import { followErrors } from './followErrors';

/** Starts the built shell with the inspector, through which its memory is measured. */
const SHELL_COMMAND = `"${process.execPath}" --inspect=127.0.0.1:0 dist/resources/app/app/app.mjs`;

export type Stage = Awaited<ReturnType<typeof startStage>>;

/** Starts the built shell in a process of its own, on the operating page. The simulator lives in this process. */
export async function startStage() {
  const run = await claimRun();
  allowAttaching(run);
  const simulator = await simulate(run);
  const { service } = simulator;
  if (process.env.VESKO_SIMULATOR_SPARSE === '1') service.faults.add({ kind: 'sparse' });
  if (process.env.VESKO_SIMULATOR_STRICT === '1')
    for (const sn of Object.keys(service.state.devices)) service.cause(sn, 'condition', { isStrict: true });
  const shell = startConsole(run, { command: SHELL_COMMAND });
  const page = await findConsolePage(await attach(run));
  const listErrors = followErrors({ page, service, logFile: getShellLogPath(run), readTerminal: shell.output });
  await page.setViewport({ width: 1366, height: 800 });

  const { until, click, goTo } = verbsOn(page);
  await until(`[data-sn=${A}] .device-activity::-p-text(Online)`);
  await click(`[data-sn=${A}] .enter`);
  await goTo('/editor');
  await until('.view-window');
  simulator.desk.connect();

  const watch = new DeviceWatch(service, await page.evaluate(() => globalThis.dumpShow().projectId));
  const [shellInspectorUrl = ''] = /ws:\S+/.exec(shell.output()) ?? [];
  // An action is over only when its requests are, also those of the command thread.
  page.on('request', (request) => request.url().includes('/vesko/v1/') && watch.noteRequest(request, true));
  page.on('response', (response) => watch.noteRequest(response.request(), false));
  page.on('requestfailed', (request) => watch.noteRequest(request, false));
  return { run, simulator, page, watch, listErrors, shellInspectorUrl };
}
