/*
 * Decides whether another console is in use on this machine, from instance locks and from the list
 * of running processes. On Windows a PowerShell snapshot gives process ids and parents, and main
 * processes are inferred from who started them. Elsewhere `ps` gives command lines, and main
 * processes are those without a subprocess type, after this console's own tree is removed. Both
 * ways ignore an image with fewer than two processes. Errors from either source end up in the
 * status as a failure reason, so callers must look at `failed` as well as `running`.
 */
import { SOFTWARE_PRODUCTION, SOFTWARE_PRODUCTION_BOARD } from '../core/appConstants';
import { appLog, messageOf } from '../core/log';
import type { SystemTools } from '../core/systemTools';
import { resolveWindowsPowerShellPath } from './windowsPowerShell';

export const PROCESS_IMAGES = ['vesko', 'tintaflux'] as const;
const PRODUCTION_RUNTIME_APPS = [SOFTWARE_PRODUCTION, SOFTWARE_PRODUCTION_BOARD];
/**
 * A running console has a main process and at least one subprocess. A single process is taken for
 * a leftover.
 */
const PEER_MIN_PROCESS_COUNT = 2;
export const PEER_ENUM_TIMEOUT_MS = 10_000;
/**
 * The `--type` switch by which Chromium tells its subprocesses what to be. The main process has
 * none.
 */
const SUBPROCESS = /--type=(gpu-process|renderer|utility|zygote|sandbox-helper|broker|crashpad-handler|ppapi|pdf)/i;

export interface PeerDetails {
  image: string;
  /**
   * Compares image keys, so it is `same-exe-other-instance` when the other console has the same
   * key as this one.
   */
  relation: 'same-exe-other-instance' | 'cross-product';
  /** The process ids of the other console. There are none when it was found by its instance lock. */
  pids: number[];
}

/**
 * `running` and `failed` can both be true, when a lock was found before the process list failed.
 */
export interface PeerProcessStatus {
  running: boolean;
  /** Whether there was no answer. The device service must then be left running. */
  failed: boolean;
  failReason?: string;
  myImage: string;
  runtimeAppName: string;
  details: PeerDetails[];
}

interface Query {
  runtimeAppName: string;
  configAppName: string;
  tools: SystemTools;
  /** The process id of this shell. */
  pid: number;
  /** Where this console keeps its data. A process that names this folder belongs to it, whatever has started it. */
  userDataPath: string;
  /** Finds the applications that hold their instance lock. */
  findOtherApplications(): Promise<string[]>;
  /** Whether to look through processes. A run beside others has its own service, which no foreign process uses. */
  asksProcesses: boolean;
}

/** Finds out whether another desktop console still uses the device service of this machine. It never fails. */
export async function getOtherVexhubPeerProcessStatus(query: Query): Promise<PeerProcessStatus> {
  const { runtimeAppName, configAppName } = query;
  const myImage = getMyVexhubImageKey(runtimeAppName, configAppName);
  // Entries are not merged. A console found both by its lock and by its processes can appear
  // twice.
  const details: PeerDetails[] = [];
  let failReason: string | undefined;
  const add = (image: string, pids: number[]) =>
    details.push({ image, relation: image === myImage ? 'same-exe-other-instance' : 'cross-product', pids });

  try {
    // Locks are asked first, so what they show is kept even if listing the processes throws.
    for (const name of await query.findOtherApplications()) add(getMyVexhubImageKey(name, configAppName), []);
    if (query.asksProcesses) {
      const found = query.tools.system === 'win32' ? await findOnWindows(query) : await findByCommandLine(query);
      // An image without main processes must add no entry, since any entry at all means `running`.
      for (const [image, pids] of found) if (pids.length > 0) add(image, pids);
    }
  } catch (error) {
    // The reason must not be empty, or the log and the caller would have nothing to show for the
    // failure.
    failReason = messageOf(error) || 'peer-status-threw';
  }
  const failed = failReason !== undefined;
  return { running: details.length > 0, failed, failReason, myImage, runtimeAppName, details };
}

/**
 * Production names give the configured name, known images give themselves, and everything else
 * falls back to the configured name. So `tintaflux` stays `tintaflux` unless it is one of the
 * production names.
 */
export function getMyVexhubImageKey(runtimeAppName: string, configAppName: string): string {
  if (PRODUCTION_RUNTIME_APPS.includes(runtimeAppName)) return configAppName;
  return PROCESS_IMAGES.find((image) => image === runtimeAppName) ?? configAppName;
}

export const getProcessImageNameForApp = (image: string, system: NodeJS.Platform) =>
  system === 'win32' ? `${image}.exe` : image;

/**
 * The fields stay text as they were read, and users convert them. The snapshot has no command
 * lines, so `CommandLine` is empty in its rows.
 */
interface ProcessRow {
  ProcessId: string;
  ParentProcessId: string;
  CommandLine: string;
}

export type PeerImageListing =
  { ok: true; byImage: Map<string, ProcessRow[]>; alivePids: Set<number> } | { ok: false; error: string };

/**
 * Throws when there is no listing, which the caller turns into `failReason`. An empty result would
 * wrongly say that no other console runs.
 */
async function findOnWindows({ tools, pid }: Query): Promise<[string, number[]][]> {
  const names = PROCESS_IMAGES.map((image) => getProcessImageNameForApp(image, tools.system));
  const listing = await listWindowsPeerImages(names, tools);
  if (!listing.ok) throw new Error(listing.error || 'toolhelp-error');
  // `names` has the order of `PROCESS_IMAGES`, so the index links an image to its file name, as
  // `vesko` to `vesko.exe`.
  return PROCESS_IMAGES.map((image, index) => {
    const name = names[index] ?? '';
    return [image, filterWindowsPeerMainPids(listing.byImage.get(name) ?? [], name, pid, listing.alivePids)];
  });
}

/** The program that takes a snapshot of all processes. It has no command lines, but takes only milliseconds. */
const TOOLHELP_SOURCE = `using System; using System.Collections.Generic; using System.Runtime.InteropServices; using System.Text;
public static class VexhubPeerEnum {
  [StructLayout(LayoutKind.Sequential, CharSet = CharSet.Unicode)] struct Entry {
    public uint Size, Usage, Id; public IntPtr Heap; public uint Module, Threads, Parent; public int Priority; public uint Flags;
    [MarshalAs(UnmanagedType.ByValTStr, SizeConst = 260)] public string Name; }
  [DllImport("kernel32.dll", SetLastError = true)] static extern IntPtr CreateToolhelp32Snapshot(uint flags, uint id);
  [DllImport("kernel32.dll", CharSet = CharSet.Unicode, EntryPoint = "Process32FirstW")] static extern bool Process32First(IntPtr s, ref Entry e);
  [DllImport("kernel32.dll", CharSet = CharSet.Unicode, EntryPoint = "Process32NextW")] static extern bool Process32Next(IntPtr s, ref Entry e);
  [DllImport("kernel32.dll")] static extern bool CloseHandle(IntPtr handle);
  public static string ListLines(string[] names) {
    var alive = new List<string>(); var rows = new StringBuilder();
    var snapshot = CreateToolhelp32Snapshot(2, 0);
    if (snapshot == new IntPtr(-1)) return "#alive|";
    try {
      var entry = new Entry(); entry.Size = (uint)Marshal.SizeOf(typeof(Entry));
      if (!Process32First(snapshot, ref entry)) return "#alive|";
      do {
        alive.Add(entry.Id.ToString());
        foreach (var name in names) if (string.Equals(name, entry.Name, StringComparison.OrdinalIgnoreCase))
          rows.Append("\\n" + name + "|" + entry.Id + "|" + entry.Parent);
      } while (Process32Next(snapshot, ref entry));
    } finally { CloseHandle(snapshot); }
    return "#alive|" + string.Join(",", alive.ToArray()) + rows;
  }
}`;

/** Lists the processes of these images with one run of PowerShell. It never fails. */
export async function listWindowsPeerImages(names: string[], tools: SystemTools): Promise<PeerImageListing> {
  // Inside single quotes PowerShell reads two quotes as one, so a name cannot end its literal
  // early.
  const quoted = names.map((name) => `'${name.replaceAll("'", "''")}'`).join(',');
  // Progress messages are turned off because they could get into the error output, which may
  // become the failure reason. The closing `'@` of the source must stand at the start of a line.
  const script = [
    "$ProgressPreference = 'SilentlyContinue'",
    `if (-not ('VexhubPeerEnum' -as [type])) { Add-Type -TypeDefinition @'\n${TOOLHELP_SOURCE}\n'@ }`,
    `[VexhubPeerEnum]::ListLines([string[]]@(${quoted}))`,
  ].join('\n');
  const program = await resolveWindowsPowerShellPath(tools);
  // `-EncodedCommand` takes Base64 of UTF-16LE text. This also spares the many quotes and line
  // breaks of the script any escaping.
  const encoded = Buffer.from(script, 'utf16le').toString('base64');
  const args = ['-NoProfile', '-NonInteractive', '-ExecutionPolicy', 'Bypass', '-EncodedCommand', encoded];
  // Neither the exit code nor the error decides about success. Only a list with living processes
  // does, and the rest serves to explain a failure.
  const { stdout, stderr, status, error, signal } = await tools.run(program, args, { timeoutMs: PEER_ENUM_TIMEOUT_MS });

  const output = stdout.replace(/^\uFEFF/, '').trim();
  const listing = readPeerLines(output, names);
  // An empty list means failure, because every snapshot holds at least the process that took it.
  if (listing.alivePids.size > 0) {
    const counts = names.map((name) => `${name}=${listing.byImage.get(name)?.length ?? 0}`).join(', ');
    appLog.info(`[Vexhub][diag] peer-win toolhelp ok: ${counts}, alive=${listing.alivePids.size}`);
    return { ok: true, ...listing };
  }
  const complaint = stderr.replaceAll('\r', '').trim().slice(0, 500);
  // A run ended by `SIGTERM` is taken for one that exceeded its time.
  const timedOut = signal === 'SIGTERM';
  appLog.warn(
    `[Vexhub][diag] peer-win toolhelp failed: ps=${program}, code=${status}, killed=${signal !== undefined}, ` +
      `signal=${signal}, timedOut=${timedOut}, err=${error}, stderr=${JSON.stringify(complaint)}`,
  );
  // A time-out comes first, then what PowerShell printed, then the error of the run, so the reason
  // is never empty.
  const reason = timedOut ? `toolhelp-timeout(${PEER_ENUM_TIMEOUT_MS}ms)` : complaint || error || 'toolhelp-error';
  return { ok: false, error: reason };
}

/**
 * Turns `#alive|1,100,200` and `vesko.exe|200|1` into the living ids 1, 100 and 200 and one row
 * under `vesko.exe`. The snapshot prints each name as it was asked for, so the keys match whatever
 * the case of the real file name.
 */
function readPeerLines(output: string, names: string[]) {
  const byImage = new Map<string, ProcessRow[]>(names.map((name) => [name, []]));
  const alivePids = new Set<number>();
  for (const line of output.split(/\r?\n/).map((text) => text.trim())) {
    if (line.startsWith('#alive|')) {
      // An empty list splits into one empty text, which converts to 0 and is left out. Otherwise a
      // failed snapshot would look like a good one.
      for (const text of line.slice('#alive|'.length).split(',')) if (Number(text) > 0) alivePids.add(Number(text));
      continue;
    }
    const [name = '', ProcessId, ParentProcessId] = line.split('|');
    // Lines with fewer than three parts are no rows and are skipped.
    if (ProcessId === undefined || ParentProcessId === undefined) continue;
    const rows = byImage.get(name) ?? [];
    byImage.set(name, [...rows, { ProcessId, ParentProcessId, CommandLine: '' }]);
  }
  return { byImage, alivePids };
}

/** Finds the main processes of other consoles among the processes of one image. */
export function filterWindowsPeerMainPids(
  rows: ProcessRow[],
  image: string,
  ownPid: number,
  alivePids?: Set<number>,
): number[] {
  // Only the shell itself is taken out here. Its subprocesses stay in the rows and are told apart
  // by their parent below.
  const others = rows.filter(({ ProcessId }) => Number(ProcessId) > 0 && Number(ProcessId) !== ownPid);
  if (others.length < PEER_MIN_PROCESS_COUNT) {
    appLog.info(`[Vexhub][diag] peer-win residue: image=${image}, total=${others.length}<2, treat as not running`);
    return [];
  }
  const verdicts = others.map((row) => {
    const [pid, parent] = [Number(row.ProcessId), Number(row.ParentProcessId)];
    // `ownPid` has to be passed on because the shell's row is gone from `others`. Without it, the
    // shell's children would seem to come from another living program and count as main processes.
    const isMain = inferMainProcessWhenCommandLineMissing(others, pid, alivePids, ownPid);
    // This is for the log only. The verdict has already been reached.
    const parentAlive = alivePids && !Number.isNaN(parent) ? alivePids.has(parent) : 'n/a';
    const detail = `pid=${pid}:parent=${parent},parentAlive=${parentAlive},fallback=${isMain ? 'main' : 'subprocess'}`;
    return { pid, isMain, detail };
  });
  const selected = verdicts.filter(({ isMain }) => isMain).map(({ pid }) => pid);
  const detail = verdicts.map((verdict) => verdict.detail).join('; ');
  appLog.info(`[Vexhub][diag] peer-win filter result: image=${image}, selected=[${selected}], detail=${detail}`);
  return selected;
}

/**
 * Finds the main processes without command lines: another program that is still there has started them. All others were
 * started by a console.
 */
export function inferMainProcessWhenCommandLineMissing(
  rows: ProcessRow[],
  pid: number,
  alivePids?: Set<number>,
  ownPid?: number,
): boolean {
  // An unknown process or an empty parent gives no number, and the answer is then no.
  const row = rows.find(({ ProcessId }) => Number(ProcessId) === pid);
  const parent = Number.parseInt(row?.ParentProcessId ?? '', 10);
  if (Number.isNaN(parent) || parent === ownPid) return false;
  // A parent of the same image means a subprocess: with rows 200 from 1 and 201 from 200, process
  // 201 ends here and 200 goes on.
  if (rows.some(({ ProcessId }) => Number(ProcessId) === parent)) return false;
  // An orphan whose starter has ended is no main process. Without a list of living processes the
  // starter is assumed to be there.
  return alivePids?.has(parent) ?? true;
}

interface ListedProcess {
  pid: number;
  parent: number;
  command: string;
}

/**
 * Serves every system but Windows. Throws when `ps` fails or prints nothing, so that a missing
 * list is not mistaken for an empty one.
 */
async function findByCommandLine(query: Query): Promise<[string, number[]][]> {
  // Without "ww", macOS cuts each line before what tells a subprocess.
  const { status, stdout, error } = await query.tools.run('ps', ['-axww', '-o', 'pid=,ppid=,command=']);
  if (status !== 0 || !stdout.trim()) throw new Error(error || 'ps printed nothing');
  const all = stdout.split('\n').flatMap((line): ListedProcess[] => {
    // The line `201   200 /opt/vesko --type=gpu-process` gives process 201, parent 200 and the
    // rest as its command. Lines of another form are dropped.
    const [, pid, parent, command = ''] = /^\s*(\d+)\s+(\d+)\s+(.*)$/.exec(line) ?? [];
    return pid ? [{ pid: Number(pid), parent: Number(parent), command }] : [];
  });
  const own = listOwnTree(all, query.pid);
  // The data folder also catches helpers of this console that have been handed to another parent
  // and so are outside its tree.
  const others = all.filter(({ pid, command }) => !own.has(pid) && !command.includes(query.userDataPath));
  return PROCESS_IMAGES.map((image) => [image, listDarwinPeerMainProcessPids(image, others)]);
}

/** The processes that belong to this console: the shell with all that it started, and those that started it. */
function listOwnTree(all: ListedProcess[], shellPid: number): Set<number> {
  const own = new Set([shellPid]);
  // Goes over the list again until a pass adds nothing, because a child may be listed before its
  // parent.
  for (let { size } = own, last = 0; size > last; { size } = own) {
    last = size;
    for (const { pid, parent } of all) if (own.has(parent)) own.add(pid);
  }
  const parents = new Map(all.map(({ pid, parent }) => [pid, parent]));
  // The ancestors must be added after the descendants. With process 1 already in the set, the loop
  // above would take in everything that it started, other consoles included. The check of `own`
  // also ends the walk if parents form a circle.
  for (let pid = parents.get(shellPid); pid && !own.has(pid); pid = parents.get(pid)) own.add(pid);
  return own;
}

export function listDarwinPeerMainProcessPids(image: string, processes: ListedProcess[]): number[] {
  const key = image.toLowerCase().replace(/\.exe$/, '');
  // The name may stand anywhere in the command, in a path or an argument too, and its case does
  // not matter. This is why the own processes have to be removed beforehand.
  const found = processes.filter(({ command }) => command.toLowerCase().includes(key));
  // Subprocesses count towards the two, so one main process with one helper is enough.
  if (found.length < PEER_MIN_PROCESS_COUNT) {
    appLog.info(`[Vexhub][diag] peer-darwin residue: image=${image}, total=${found.length}<2, treat as not running`);
    return [];
  }
  // Can still be empty, when only subprocesses of a console are left.
  const selected = found.filter(({ command }) => isPeerMainAppProcess(command)).map(({ pid }) => pid);
  appLog.info(
    `[Vexhub][diag] peer-darwin filter result: image=${image}, selected=[${selected}], total=${found.length}`,
  );
  return selected;
}

/**
 * An empty command tells nothing about its process, so it does not count as a main one.
 */
export const isPeerMainAppProcess = (command: string) => command !== '' && !SUBPROCESS.test(command);
