import type { ChildProcess } from 'node:child_process';
import { EventEmitter } from 'node:events';
import { vi } from 'vitest';
import type { SystemTools, ToolResult } from '../../core/systemTools';

type Answer = Partial<ToolResult> | string;

/**
 * Makes a machine whose tools answer with their typical output. A tool is found by the start of its command line. One
 * that is not in the script is not installed.
 */
export function createFakeTools(system: NodeJS.Platform, script: Record<string, Answer> = {}) {
  const ran: string[] = [];
  const tools: SystemTools = {
    system,
    async run(program, args) {
      const line = [program.split(/[\\/]/).at(-1), ...args].join(' ');
      ran.push(line);
      const answer = Object.entries(script).find(([start]) => line.startsWith(start))?.[1];
      if (answer === undefined) return { status: null, stdout: '', stderr: '', error: `spawn ${program} ENOENT` };
      return { status: 0, stdout: '', stderr: '', ...(typeof answer === 'string' ? { stdout: answer } : answer) };
    },
    spawn: vi.fn<SystemTools['spawn']>((program) => {
      const child = Object.assign(new EventEmitter(), { unref() {} });
      const answer = script[`start ${program}`];
      queueMicrotask(() => {
        if (answer === undefined) child.emit('error', new Error(`spawn ${program} ENOENT`));
        else child.emit('spawn');
      });
      return child as unknown as ChildProcess;
    }),
    exists: async () => false,
    kill: vi.fn<SystemTools['kill']>(),
  };
  return { tools, ran };
}
