import { expect, test } from 'vitest';
import { SubcardOnlineState } from '../../web/veskos/foundation/enums/cards';
import { startHosted } from '../support/hostedConsole';
import { operate } from '../support/operator';

const A = 'SIM30006A';
const [LENDER, BORROWER] = [8, 6];
const DROPDOWN = '.ant-select-dropdown:not(.ant-select-dropdown-hidden)';

test('a technician works at the rear panel and lends the resources of a card', async () => {
  const { openConsole } = await startHosted();
  const { simulator, page } = await openConsole();
  const { service } = simulator;
  await page.setViewport({ width: 1600, height: 1000 });
  const { click, text, enter, untilGone } = operate(page);
  await text(`[data-sn=${A}] .device-activity`).toBe('Online');
  await enter(A);

  await click('[data-tester--id=device-home-rear-panel]');
  await click('.rear-panel [data-interface="3"]');
  await text('.attribute-panel h2').toContain('Presenter laptop');
  await page.waitForSelector('.rear-panel [data-interface="3"][data-state=haveSignal]');
  service.cause(A, 'signal', { interfaceId: 3, signal: 'none' });
  await page.waitForSelector('.rear-panel [data-interface="3"][data-state=noSignal]');
  // The arrows lead from connector to connector.
  await page.keyboard.press('ArrowRight');
  await page.keyboard.press('Enter');
  await text('.attribute-panel h2').toContain('Camera 3');

  await click('[data-tester--id=vpu-title]');
  const choose = async (field: string, slot: number) => {
    await click(`.ant-select:has(#${field})`);
    await click(`${DROPDOWN} .ant-select-item-option[title^="OUT ${slot + 1} "]`);
    await untilGone(DROPDOWN);
  };
  await choose('vpu-lender', LENDER);
  await choose('vpu-borrower', BORROWER);
  await click('.vpu-settings .ant-btn-primary:enabled');
  await text(`[data-lender="${LENDER}"] .state`).toBe('Normal');

  await click('[data-tester--id=device-home-rear-panel]');
  await text(`.rear-panel [data-slot="${LENDER}"] .lending`).toBe('Lends resources');
  service.cause(A, 'card', { slotId: LENDER, online: SubcardOnlineState.pullOut });
  await page.waitForSelector(`.rear-panel [data-slot="${LENDER}"][data-state=pulled-out]`);
  await text(`[data-note="${LENDER}"]`).toContain('This card is offline');
  await text('#alerts').toContain('VPU borrowing relationship is abnormal');
  expect(service.state.devices[A]?.vpu.relations).toHaveLength(2);
});
