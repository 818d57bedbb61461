import { setTimeout } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { startLiveSwitching } from '../../../tests/support/liveSwitching';
import { A } from '../../../tests/support/showBench';
import { useEditorStore } from '../layers/layerEditorStore';
import { syncTakeEffectTime } from './syncTakeEffectTime';

test('a device keeps the newest effect, however late it answers to the one before', async () => {
  const { service } = await startLiveSwitching();
  const tell = (time: number) => {
    const { switchEffect } = useEditorStore.getState();
    useEditorStore.setState({ switchEffect: { ...switchEffect, time } });
    return syncTakeEffectTime();
  };
  service.faults.add({ kind: 'delay', endpoint: 'PUT screen/global/switch-effect', delayMs: 100, times: 1 });
  const first = tell(700);
  // The first request has left by now.
  await setTimeout(20);
  await Promise.all([first, tell(900)]);
  expect(service.state.devices[A]?.switchEffectInfo.time).toBe(900);
});
