import { spawn } from 'node:child_process';

/** Keeps Windows awake by SetThreadExecutionState, for as long as the calling thread lives. */
const KEEP_WINDOWS_AWAKE = [
  `$power = Add-Type -PassThru -Namespace Vesko -Name Power -MemberDefinition '[DllImport("kernel32.dll")] public static extern uint SetThreadExecutionState(uint state);'`,
  '[void]$power::SetThreadExecutionState(2147483649)',
];

/** The program by which each system is kept awake. It ends with the process that has this id. */
function chooseKeeper(system: NodeJS.Platform, pid: number): [program: string, ...args: string[]] {
  if (system === 'darwin') return ['caffeinate', '-i', '-w', `${pid}`];
  if (system === 'win32') {
    const script = [...KEEP_WINDOWS_AWAKE, `Wait-Process -Id ${pid}`].join('; ');
    return ['powershell.exe', '-NoProfile', '-NonInteractive', '-Command', script];
  }
  const reason = ['--what=idle:sleep', '--who=Vesko', '--why=The console is running'];
  return ['systemd-inhibit', ...reason, 'tail', `--pid=${pid}`, '-f', '/dev/null'];
}

/** Keeps the computer from going to sleep until the result is called or this process ends. */
export function blockSuspension(
  onFailure: (error: Error) => void,
  system = process.platform,
  start = spawn,
): () => void {
  const [program, ...args] = chooseKeeper(system, process.pid);
  const keeper = start(program, args, { stdio: 'ignore', windowsHide: true });
  const tellEnd = (code: number | null) => onFailure(new Error(`${program} has ended with status ${code}`));
  keeper.once('error', onFailure).once('exit', tellEnd).unref();
  return () => {
    keeper.off('exit', tellEnd).kill();
  };
}
