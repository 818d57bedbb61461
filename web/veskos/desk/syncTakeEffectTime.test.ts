import { expect, onTestFinished, test, vi } from 'vitest';
import { A } from '../../../tests/support/showBench';
import { startVirtualPage } from '../../../tests/support/virtual/virtualPage';
import { pass, runOut } from '../../../tests/support/virtual/virtualTime';
import { closeProject } from '../device/project/projectActions';
import { useEditorStore } from '../layers/layerEditorStore';
import { syncTakeEffectTime } from './syncTakeEffectTime';

vi.mock('../foundation/logging/logger');

const ENDPOINT = 'PUT screen/global/switch-effect';

async function start() {
  const page = await startVirtualPage();
  onTestFinished(page.stop);
  return page;
}

test('a device keeps the newest effect, however late it answers to the one before', async () => {
  const { service } = await start();
  const tell = (time: number) => {
    const { switchEffect } = useEditorStore.getState();
    useEditorStore.setState({ switchEffect: { ...switchEffect, time } });
    return syncTakeEffectTime();
  };
  service.faults.add({ kind: 'delay', endpoint: ENDPOINT, delayMs: 100, times: 1 });
  const first = tell(700);
  // The first request has left by now.
  await pass(20);
  await runOut(Promise.all([first, tell(900)]));
  expect(service.state.devices[A]?.switchEffectInfo.time).toBe(900);
});

test('an effect that a device has refused is told no more once the project is closed', async () => {
  const { service, onSend } = await start();
  service.faults.add({ kind: 'refusal', code: 77, endpoint: ENDPOINT });
  const sent: string[] = [];
  onSend((name) => void sent.push(name));
  void syncTakeEffectTime();
  await pass(100);
  expect(sent).toContain(ENDPOINT);
  closeProject();
  sent.length = 0;
  await pass(10_000);
  expect(sent).not.toContain(ENDPOINT);
});
