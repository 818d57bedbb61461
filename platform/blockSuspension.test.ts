import type { ChildProcess, spawn } from 'node:child_process';
import { EventEmitter } from 'node:events';
import { expect, test, vi } from 'vitest';
import { blockSuspension } from './blockSuspension';

test.for([
  ['linux', /^systemd-inhibit .* tail --pid=\d+/],
  ['darwin', /^caffeinate -i -w \d+$/],
  ['win32', /^powershell.exe .* Wait-Process -Id \d+$/],
] as const)(
  'on %s the keeper ends with its release or the console, and an earlier end is told',
  ([system, command]) => {
    const keepers: (EventEmitter & { kill(): void })[] = [];
    const start = vi.fn((_program: string, _args: readonly string[]) => {
      const keeper = Object.assign(new EventEmitter(), { unref() {}, kill: () => void keeper.emit('exit', null) });
      keepers.push(keeper);
      return keeper as unknown as ChildProcess;
    });
    const onFailure = vi.fn();
    const release = blockSuspension(onFailure, system, start as unknown as typeof spawn);
    expect([start.mock.calls[0]?.[0], ...(start.mock.calls[0]?.[1] ?? [])].join(' ')).toMatch(command);
    release();
    expect(onFailure).not.toHaveBeenCalled();

    blockSuspension(onFailure, system, start as unknown as typeof spawn);
    keepers[1]?.emit('exit', 1);
    expect(onFailure).toHaveBeenCalledOnce();
  },
);
