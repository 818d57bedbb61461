import { expect, test, vi } from 'vitest';
import { BizDataModel } from './businessModel';
import { CommandBase, HELD_COMMAND_LIFE_MS } from './commandBase';
import { WebWorkerFetch } from './httpClient';
import type { DeviceStatus } from './protocol';

function startModule() {
  const log: string[] = [];
  const model = new BizDataModel((message) => log.push(JSON.stringify(message)));
  const module = new CommandBase('Module', model, new WebWorkerFetch(model), 'workModeStatus');
  const run = vi.fn();
  module.commandEvents = { 1: run, 2: () => Promise.reject(new Error('broken')) };
  const replay = () => [...module.pendingCommandTask.values()].forEach(({ task }) => void task());
  return { model, module, run, replay, readLog: () => log.join() };
}

test('a key without its data is held once, and runs once, still for its own desk', () => {
  const { module, run, replay } = startModule();
  const status = { miniSn: 'small' } as DeviceStatus;
  const press = (index: number) => module.commandDispatcher({ command: 1, index }, status);
  expect([1, 1, 2].map(press)).toEqual([false, false, false]);
  expect(run).not.toHaveBeenCalled();
  replay();
  replay();
  expect(run.mock.calls.map(([{ index }, from]) => [index, from])).toEqual([
    [1, status],
    [2, status],
  ]);
});

test.for(['too long', 'for another project'])('a key that was held %s never runs', (reason) => {
  const now = vi.spyOn(performance, 'now').mockReturnValue(0);
  const { model, module, run, replay } = startModule();
  module.commandDispatcher({ command: 1 });
  if (reason === 'too long') now.mockReturnValue(HELD_COMMAND_LIFE_MS + 1);
  else model.setEngineCommonData({ identify: 'next' });
  replay();
  expect([run.mock.calls, module.pendingCommandTask.size]).toEqual([[], 0]);
});

test('an unknown code and a failing operation end in the log', async () => {
  const { model, module, readLog } = startModule();
  model.setWorkModeStatus({});
  expect([2, 3].map((command) => module.commandDispatcher({ command }))).toEqual([true, true]);
  await expect.poll(readLog).toMatch(/Module=>3指令执行失败.*2 failed: Error: broken/);
});

test('texts are Chinese without a language, and English for one without a table', () => {
  const { model, module } = startModule();
  const read = () => module.formatMessage()({ id: 'top-toolbar-lock' });
  expect(read()).toBe('锁定');
  model.setLocale('ko-KR');
  expect(read()).toBe('Lock');
});
