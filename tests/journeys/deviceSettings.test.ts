import { expect, test } from 'vitest';
import { GenlockSourceKind } from '../../web/veskos/foundation/enums/synchronisation';
import { openPage } from '../support/operator';

const A = 'SIM30006A';

test('a device is locked to a beat, set up and restarted, and its presets are folded away', async () => {
  const { page, service, click, text, until, untilGone } = await openPage('/device', { widthPx: 1440, heightPx: 900 });
  const device = () => service.state.devices[A];
  await click('.panel-radio ::-p-text(Settings)');
  await text('.uniform-source-select').toBe('Internal Frame Rate');

  service.faults.add({ kind: 'refusal', code: 77, message: 'no beat', endpoint: 'PUT node/genlock', times: 1 });
  const chooseGenlock = async () => {
    await click('.uniform-source-select');
    await click(`.uniform-source-list [data-value="${GenlockSourceKind.genlock}"]`);
  };
  await chooseGenlock();
  await text('.toast').toContain('Stage left: Request refused: no beat');
  await text('.uniform-source-select').toBe('Internal Frame Rate');
  await chooseGenlock();
  await text('.uniform-source-select').toBe('Genlock');
  await text('[data-field=sync-state]').toContain('Locked · 60 Hz');
  expect(device()?.genlockInfo.genlock.type).toBe(GenlockSourceKind.genlock);

  await click('[data-command=reboot]');
  await text('[role=dialog]').toContain('These screens go dark: Main');
  await click('[role=dialog] .ant-btn-dangerous');
  await untilGone('[role=dialog]');
  await text(`[data-sn=${A}] .device-activity`).toBe('Offline');

  await click('nav [data-toggle=scense]');
  await until('.preset-list-panel');
  await click('nav [data-toggle=scense]');
  await untilGone('.preset-list-panel');
  expect(new URL(page.url()).hash || new URL(page.url()).pathname).toContain('/editor');
});
