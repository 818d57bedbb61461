import { pause } from '../../../../common/pause';
import { startModuleThread } from './moduleFrame';

/** How long a module may leave a question unanswered. */
const ANSWER_LIMIT_MS = 1000;
/**
 * How long a module may take to start, and to take in the state of its device. With many devices all of them do so at
 * once, and no question waits for the end of it.
 */
export const START_LIMIT_MS = 10_000;
/** The function that takes in the state of a device. */
const START_FUNCTION = 'initAssessParam';
const STEP_MS = 100;
/** The most that one step counts, so that a moment in which the page itself stands still is not held against the module. */
const LONGEST_STEP_MS = 300;

/** The digests of the modules that have ended by themselves. Each would do so again, after a question has waited. */
const endedFiles = new Set<string>(); // @owner page

export type ModuleCall = readonly [name: string, ...args: unknown[]];

/** What the thread of a module tells. The answer to question 0 lists the functions that the module offers. */
type ModuleMessage = { hasEnded: true } | { hasEnded?: never; id: number; answer?: unknown; failure?: string };

/** A question that the module has not answered yet. */
interface OpenQuestion {
  limitMs: number;
  end(answer: { answer?: unknown; failure?: string }): void;
}

export interface OpenModule {
  methods: readonly string[];
  /** Calls functions one after the other, and gives the answer of the last one. Rejects when there will be none. */
  call(...calls: ModuleCall[]): Promise<unknown>;
  isOpen(): boolean;
  stop(): void;
  /** Stops the module for good: the same file is not started again before the page is loaded anew. */
  giveUp(failure: string): void;
}

/**
 * Starts an assessment module in a frame of its own. One that panics, or does not answer in time, is given up and ends
 * with its frame.
 */
export async function openModule(sn: string, file: BufferSource, digest: string): Promise<OpenModule> {
  if (endedFiles.has(digest)) throw new Error('this module has ended before');
  const { port, end } = await startModuleThread(sn, file);
  const owed = new Map<number, OpenQuestion>();
  let lastId = 0;
  let silentMs = 0;
  let isWatching = false;
  let isOpen = true;

  function close(failure: string): void {
    isOpen = false;
    end();
    for (const question of owed.values()) question.end({ failure });
    owed.clear();
  }

  function giveUp(failure: string): void {
    endedFiles.add(digest);
    close(failure);
  }

  /** Gives the module up once it has said nothing for too long. */
  async function watch(): Promise<void> {
    if (isWatching) return;
    isWatching = true;
    silentMs = 0;
    for (let [first] = owed.values(); first; [first] = owed.values()) {
      if (silentMs >= first.limitMs) return giveUp(`no answer within ${first.limitMs} ms`);
      const startMs = performance.now();
      await pause(STEP_MS);
      silentMs += Math.min(performance.now() - startMs, LONGEST_STEP_MS);
    }
    isWatching = false;
  }

  async function hear(id: number, limitMs: number): Promise<unknown> {
    const coming = new Promise<Parameters<OpenQuestion['end']>[0]>((end) => owed.set(id, { limitMs, end }));
    void watch();
    const { answer, failure } = await coming;
    if (failure !== undefined) throw new Error(failure);
    return answer;
  }

  port.onmessage = ({ data }: MessageEvent<ModuleMessage>) => {
    if (data.hasEnded) return giveUp('the module has ended');
    owed.get(data.id)?.end(data);
    owed.delete(data.id);
    silentMs = 0;
  };
  const methods = await hear(0, START_LIMIT_MS).catch((error) => {
    close(String(error));
    throw error;
  });
  return {
    methods: methods as string[],
    async call(...calls) {
      if (!isOpen) throw new Error('the module has ended');
      port.postMessage({ id: ++lastId, calls });
      const isStart = calls.at(-1)?.[0] === START_FUNCTION;
      return hear(lastId, isStart ? START_LIMIT_MS : ANSWER_LIMIT_MS);
    },
    isOpen: () => isOpen,
    stop: () => close('the module was stopped'),
    giveUp,
  };
}
