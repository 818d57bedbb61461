import { expect, test } from 'vitest';
import { ReplyCode } from '../../web/veskos/foundation/enums/replyCodes';
import { readText, startHosted } from '../support/hostedConsole';
import { createOtherConsole } from '../support/otherConsole';
import { screenRow, sourceTile } from '../support/show/layerVerbs';
import { verbsOn } from '../support/show/verbs';

const [A, B] = ['SIM30006A', 'SIM30006B'] as const;

/** A technician links two switchers, lets one use an input of the other, and makes both switch in step. */
test('two switchers are linked, share an input and are controlled uniformly', async () => {
  const { openConsole } = await startHosted();
  const { simulator, page } = await openConsole();
  const { service } = simulator;
  const { other } = createOtherConsole(service);
  await page.setViewport({ width: 1600, height: 900 });
  const hands = verbsOn(page);
  const text = (selector: string) => expect.poll(() => readText(page, selector), { timeout: 15_000 });
  const readLink = (sn: string) => service.state.devices[sn]?.baseInfo.linkInfo?.groupInfo.linkName;
  for (const sn of [A, B]) await text(`[data-sn=${sn}] .device-activity`).toBe('Online');
  other('PUT interface/general', { sn: A, body: [{ interfaceId: 2, general: { name: 'Crane' } }] });

  await hands.click('#group-devices');
  for (const sn of [A, B]) await hands.click(`[data-sn=${sn}] .grouping`);
  await hands.click('#finish-grouping');
  service.faults.add({ kind: 'refusal', endpoint: 'PUT node/link/group', code: ReplyCode.badParameter, times: 1 });
  await hands.answer('#link-group-name', 'Stage');
  await hands.until('[role=dialog] .ant-alert-error');
  expect(readLink(A)).toBeUndefined();
  await hands.click('[role=dialog] .ant-btn-primary');
  await hands.untilGone('[role=dialog]');
  await hands.until('.link-groups [data-group=Stage]');
  expect([A, B].map(readLink)).toEqual(['Stage', 'Stage']);

  await hands.click('.link-sources.local [data-source=Crane] button');
  await hands.until('.link-sources.shared [data-source=Crane]');

  // A card that is gone says what is in the way, and the sources with it.
  service.cause(B, 'card', { slotId: 2, online: 0 });
  await text('.link-content [role=alert]').toContain('Link card mismatch');
  expect(await page.$('.link-sources')).toBeNull();
  service.cause(B, 'card', { slotId: 2, online: 1 });
  await hands.until('.link-sources.shared [data-source=Crane]');

  await hands.chooseFromMenu('#settings', 'Uniform Control');
  const MODEL = '.uniform-item[data-models="30006"]';
  const readPrimary = () => service.state.projects[0]?.uniformControl?.advanceCtrl.find((one) => one.modelId === 30006);
  service.faults.add({ kind: 'refusal', endpoint: 'PUT vexhub/project/union-switch', code: 1, times: 1 });
  await hands.click(`${MODEL} [role=switch]`);
  await hands.until('.toast[data-kind=error]');
  await hands.until(`${MODEL} [role=switch][aria-checked=false]`);
  await hands.click(`${MODEL} [role=switch]`);
  await hands.until(`${MODEL} [role=switch][aria-checked=true]`);
  await hands.click(`${MODEL} .ant-select`);
  await hands.click('.ant-select-item-option[title^="Stage left"]');
  await expect.poll(readPrimary).toMatchObject({ enable: 1, masterDevice: A });
  service.cause(B, 'cascade', { previousSn: A });
  await text(`.relations [data-sn=${B}]`).toContain('Secondary');

  await hands.click('[data-command=back]');
  await hands.enter(B);
  await hands.goTo('/editor');
  await hands.click(screenRow(`${A}-1`));
  await hands.scrollTo('.source-library', sourceTile(B, 'Crane'));
});
