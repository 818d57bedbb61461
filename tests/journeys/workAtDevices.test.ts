import { expect, test } from 'vitest';
import type { SimulatedService } from '../../simulator/SimulatedService';
import { SubcardOnlineState } from '../../web/veskos/foundation/enums/cards';
import { ReplyCode } from '../../web/veskos/foundation/enums/replyCodes';
import { GenlockSourceKind } from '../../web/veskos/foundation/enums/synchronisation';
import { startHosted } from '../support/hostedConsole';
import { operate } from '../support/operator';
import { createOtherConsole } from '../support/otherConsole';
import { screenRow, sourceTile } from '../support/show/layerVerbs';

type Operator = ReturnType<typeof operate>;

const [A, B] = ['SIM30006A', 'SIM30006B'] as const;
const [LENDER, BORROWER, LINK_CARD] = [8, 6, 2];
/** The cards of outputs are counted from here. */
const FIRST_OUTPUT_SLOT = 6;
const DROPDOWN = '.ant-select-dropdown:not(.ant-select-dropdown-hidden)';

/**
 * A technician opens an input from the rear panel and lends a card's resources. Then two switchers are linked, and one
 * uses an input of the other.
 */
test('a technician works at the rear panel, and links two switchers', async () => {
  const { openConsole } = await startHosted();
  const { simulator, page } = await openConsole();
  await page.setViewport({ width: 1600, height: 1000 });
  const operator = operate(page);
  for (const sn of [A, B]) await operator.text(`[data-sn=${sn}] .device-activity`).toBe('Online');
  await workAtRearPanel(operator, simulator.service);
  await linkSwitchers(operator, simulator.service);
  await controlUniformly(operator, simulator.service);
});

async function workAtRearPanel(operator: Operator, service: SimulatedService): Promise<void> {
  const { page, click, text, enter, untilGone } = operator;
  await enter(A);

  await click('[data-tester--id=device-home-rear-panel]');
  await click('.rear-panel [data-interface="3"]');
  await text('.attribute-panel h2').toContain('Presenter laptop');
  await page.waitForSelector('.rear-panel [data-interface="3"][data-state=haveSignal]');
  service.cause(A, 'signal', { interfaceId: 3, signal: 'none' });
  await page.waitForSelector('.rear-panel [data-interface="3"][data-state=noSignal]');
  // The arrow keys lead from connector to connector.
  await page.keyboard.press('ArrowRight');
  await page.keyboard.press('Enter');
  await text('.attribute-panel h2').toContain('Camera 3');

  await click('[data-tester--id=vpu-title]');
  const choose = async (field: string, slot: number) => {
    await click(`.ant-select:has(#${field})`);
    await click(`${DROPDOWN} .ant-select-item-option[title^="OUT ${slot - FIRST_OUTPUT_SLOT + 1} "]`);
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
}

async function linkSwitchers(operator: Operator, service: SimulatedService): Promise<void> {
  const { page, click, text, until, untilGone, answer, goTo } = operator;
  const readLink = (sn: string) => service.state.devices[sn]?.baseInfo.linkInfo?.groupInfo.linkName;
  createOtherConsole(service).other('PUT interface/general', {
    sn: A,
    body: [{ interfaceId: 2, general: { name: 'Crane' } }],
  });

  await goTo('/device');
  await click('#group-devices');
  for (const sn of [A, B]) await click(`[data-sn=${sn}] .grouping`);
  await click('#finish-grouping');
  service.faults.add({ kind: 'refusal', endpoint: 'PUT node/link/group', code: ReplyCode.badParameter, times: 1 });
  await answer('#link-group-name', 'Stage');
  await until('[role=dialog] .ant-alert-error');
  expect(readLink(A)).toBeUndefined();
  await click('[role=dialog] .ant-btn-primary');
  await untilGone('[role=dialog]');
  await until('.link-groups [data-group=Stage]');
  expect([A, B].map(readLink)).toEqual(['Stage', 'Stage']);

  await click('.link-sources.local [data-source=Crane] button');
  await until('.link-sources.shared [data-source=Crane]');

  // When the card is gone, the list says so, and shows no sources.
  service.cause(B, 'card', { slotId: LINK_CARD, online: 0 });
  await text('.link-content [role=alert]').toContain('Link card mismatch');
  expect(await page.$('.link-sources')).toBeNull();
  service.cause(B, 'card', { slotId: LINK_CARD, online: 1 });
  await until('.link-sources.shared [data-source=Crane]');
}

async function controlUniformly(operator: Operator, service: SimulatedService): Promise<void> {
  const { click, text, until, enter, goTo, scrollTo, chooseFromMenu } = operator;
  await chooseFromMenu('#settings', 'Uniform Control');
  const MODEL = '.uniform-item[data-models="30006"]';
  const readPrimary = () => service.state.projects[0]?.uniformControl?.advanceCtrl.find((one) => one.modelId === 30006);
  // The page itself sends the setting once when it opens, which must not meet the refusal.
  await expect.poll(() => service.state.projects[0]?.uniformControl).toBeDefined();
  service.faults.add({ kind: 'refusal', endpoint: 'PUT vexhub/project/union-switch', code: 1, times: 1 });
  await click(`${MODEL} [role=switch]`);
  await until('.toast[data-kind=error]');
  await until(`${MODEL} [role=switch][aria-checked=false]`);
  await click(`${MODEL} [role=switch]`);
  await until(`${MODEL} [role=switch][aria-checked=true]`);
  await click(`${MODEL} .ant-select`);
  await click('.ant-select-item-option[title^="Stage left"]');
  await expect.poll(readPrimary).toMatchObject({ enable: 1, masterDevice: A });
  service.cause(B, 'cascade', { previousSn: A });
  await text(`.relations [data-sn=${B}]`).toContain('Secondary');

  await click(`${MODEL} [data-field=sync-source] button`);
  await click('.uniform-source-list [title="Genlock"]');
  await expect.poll(() => service.state.devices[A]?.genlockInfo.genlock.type).toBe(GenlockSourceKind.genlock);
  await text(`${MODEL} [data-field=sync-source] button`).toBe('Genlock');

  await click('[data-command=back]');
  await until('.link-content');
  await goTo('/device');
  await enter(B);
  await goTo('/editor');
  await click(screenRow(`${A}-1`));
  await scrollTo('.source-library', sourceTile(B, 'Crane'));
}
