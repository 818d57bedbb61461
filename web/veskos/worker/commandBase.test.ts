/*
 * Checks that the dispatcher accepts both a code without an operation and an operation that
 * rejects, and reports them through the log alone.
 */
import { expect, test } from 'vitest';
import { BizDataModel } from './businessModel';
import { CommandBase } from './commandBase';
import { WebWorkerFetch } from './httpClient';

function startModule() {
  const log: string[] = [];
  const model = new BizDataModel((message) => log.push(JSON.stringify(message)));
  const module = new CommandBase('Module', model, new WebWorkerFetch(model));
  module.commandEvents = { 2: () => Promise.reject(new Error('broken')) };
  return { model, module, readLog: () => log.join() };
}

test('an unknown code and a failing operation end in the log', async () => {
  const { module, readLog } = startModule();
  expect([2, 3].map((command) => module.commandDispatcher({ command }))).toEqual([true, true]);
  // Code 3 is logged during the call, code 2 only once its promise has rejected, hence the
  // reversed order.
  await expect.poll(readLog).toMatch(/Module=>3指令执行失败.*2 failed: Error: broken/);
});
