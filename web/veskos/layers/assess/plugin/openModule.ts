import { pause } from '../../../../common/pause';
import { startModuleThread } from './moduleFrame';

/** How long a module may leave a question unanswered. */
const ANSWER_LIMIT_MS = 1000;
/** How long a module may take to start. Nothing waits for that but its own first question. */
const START_LIMIT_MS = 10_000;
const STEP_MS = 100;

/** The digests of the modules that have ended by themselves. Each would do so again, after a question has waited. */
const endedFiles = new Set<string>();

export type ModuleCall = readonly [name: string, ...args: unknown[]];

/** What the thread of a module tells. The answer to question 0 lists the functions that the module offers. */
interface ModuleMessage {
  id?: number;
  answer?: unknown;
  failure?: string;
  hasEnded?: true;
}

export interface OpenModule {
  methods: readonly string[];
  /** Calls functions one after the other, and gives the answer of the last one. Rejects when there will be none. */
  call(...calls: ModuleCall[]): Promise<unknown>;
  isOpen(): boolean;
  stop(): void;
}

/**
 * Starts an assessment module in a frame of its own. One that panics, or does not answer in time, is ended with its
 * frame, and from then on the same file is not started again before the page is loaded anew.
 */
export async function openModule(sn: string, file: BufferSource, digest: string): Promise<OpenModule> {
  if (endedFiles.has(digest)) throw new Error('this module has ended before');
  const { port, end } = await startModuleThread(sn, file);
  const owed = new Map<number, (message: ModuleMessage) => void>();
  let lastId = 0;
  let silentMs = 0;
  let limitMs = START_LIMIT_MS;
  let isWatching = false;
  let isOpen = true;

  function close(failure: string): void {
    isOpen = false;
    end();
    for (const answer of owed.values()) answer({ failure });
    owed.clear();
  }

  function giveUp(failure: string): void {
    endedFiles.add(digest);
    close(failure);
  }

  /** Counts the time in steps, so that a moment in which the page itself stands still is not held against the module. */
  async function watch(): Promise<void> {
    if (isWatching) return;
    isWatching = true;
    for (silentMs = 0; owed.size > 0; silentMs += STEP_MS) {
      if (silentMs >= limitMs) giveUp(`no answer within ${limitMs} ms`);
      else await pause(STEP_MS);
    }
    isWatching = false;
  }

  async function hear(id: number): Promise<unknown> {
    const message = new Promise<ModuleMessage>((resolve) => owed.set(id, resolve));
    void watch();
    const { answer, failure } = await message;
    if (failure !== undefined) throw new Error(failure);
    return answer;
  }

  port.onmessage = ({ data }: MessageEvent<ModuleMessage>) => {
    silentMs = 0;
    if (data.hasEnded) giveUp('the module has ended');
    else if (data.id !== undefined) {
      owed.get(data.id)?.(data);
      owed.delete(data.id);
    }
  };
  const methods = await hear(0).catch((error) => {
    close(String(error));
    throw error;
  });
  limitMs = ANSWER_LIMIT_MS;
  return {
    methods: methods as string[],
    async call(...calls) {
      if (!isOpen) throw new Error('the module has ended');
      port.postMessage({ id: ++lastId, calls });
      return hear(lastId);
    },
    isOpen: () => isOpen,
    stop: () => close('the module was stopped'),
  };
}
