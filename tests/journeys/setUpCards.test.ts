import { expect, test } from 'vitest';
import { RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { ReplyCode } from '../../web/veskos/foundation/enums/replyCodes';
import { LayerSourceType } from '../../web/veskos/foundation/enums/source';
import { readText, startHosted } from '../support/hostedConsole';
import { createOtherConsole } from '../support/otherConsole';
import { screenRow } from '../support/show/layerVerbs';
import { verbsOn } from '../support/show/verbs';

const ROOM = 'SIM30006M';
const PANEL = '.attribute-panel';

/** A technician lets other connectors of a card work, and joins two inputs into one wide source. */
test('the connectors of a card are chosen, and two inputs become one source', async () => {
  const { openConsole } = await startHosted();
  const { simulator, page } = await openConsole();
  const { service } = simulator;
  const { other } = createOtherConsole(service);
  await page.setViewport({ width: 1600, height: 1000 });
  const hands = verbsOn(page);
  const text = (selector: string) => expect.poll(() => readText(page, selector));
  const listInputs = () => service.state.devices[ROOM]?.interfaceList ?? [];
  const listWorking = (slot: number) =>
    listInputs().flatMap(({ slotId, interfaceId, auxiliaryInfo }) =>
      slotId === slot && auxiliaryInfo.connectorInfo.workMode === 0 ? interfaceId : [],
    );

  await text('[data-sn=SIM30006A] .device-activity').toBe('Online');
  await hands.chooseFromMenu('#project', 'Open project');
  await hands.tick('PRJ3');
  await hands.click('[role=dialog] .ant-btn-primary');
  await hands.untilGone('[role=dialog]');
  await text(`[data-sn=${ROOM}] .device-activity`).toBe('Online');
  await hands.enter(ROOM);

  const onAir = service.state.devices[ROOM]?.layerList.find(
    ({ layerIdObj }) => layerIdObj.sceneType === RegionFlag.PGM,
  );
  const { layerId } = onAir ?? expect.unreachable();
  const putOnAir = (sourceId: number, sourceType: LayerSourceType) =>
    other('PUT layers/source', { sn: ROOM, body: [{ layerId, source: { general: { sourceId, sourceType } } }] });
  putOnAir(31, LayerSourceType.input);

  const APPLY = `${PANEL} .ant-btn-primary:enabled`;
  await hands.click('[data-slot="3"] h3 button');
  await hands.click(`${PANEL} [data-interface="32"] .choice`);
  service.faults.add({ kind: 'refusal', endpoint: 'PUT node/subcard/mode', code: ReplyCode.badParameter, times: 1 });
  await hands.until(`${PANEL} [data-interface="31"] .programme`);
  await hands.click(APPLY);
  await text('[role=dialog]').toContain('On air now: Slides.');
  await hands.click('[role=dialog] .ant-btn-dangerous');
  await hands.until('.toast[data-kind=error]');
  expect(listWorking(3)).toEqual([31, 33]);
  await hands.untilGone('[role=dialog]');
  // The refused choice is still there, and can be applied again.
  await hands.click(APPLY);
  await hands.click('[role=dialog] .ant-btn-dangerous');
  await expect.poll(() => listWorking(3)).toEqual([32, 33]);
  await hands.untilGone(APPLY);

  await hands.click('[data-slot="4"] h3 button');
  await hands.click(`${PANEL} [role=switch]`);
  await text(PANEL).toContain('02-00-00-FF-FE-00-00-01');

  // Each channel of this card has a choice of its own.
  await hands.click('[data-slot="16"] h3 button');
  const channels = listWorking(16);
  const [SDI_4, HDMI_4] = [87, 88];
  await hands.click(`${PANEL} [aria-label="INPUT 4"] li:last-child .choice`);
  await hands.click(APPLY);
  await expect.poll(() => listWorking(16)).toEqual(channels.map((id) => (id === SDI_4 ? HDMI_4 : id)));

  await hands.click('[data-slot="6"] h3 button');
  await text(PANEL).toContain('This card has no settings.');
  await hands.click('[data-slot="4"] h3 button');
  // The panel of a card vanishes when the card is pulled out.
  service.cause(ROOM, 'card', { slotId: 4, online: 0 });
  await text(PANEL).toContain('Choose a card');

  await hands.goTo('/editor');
  await hands.click(screenRow(`${ROOM}-1`));
  await hands.click('[aria-label="Edit mosaic sources"]');
  for (const name of ['Wide left', 'Wide right']) {
    await hands.click(`.merged-source-inputs [data-name="${name}"] .grip`);
  }
  await hands.click('#merged-source-name');
  await page.keyboard.type('Panorama');
  await hands.click('.source-library [aria-label="Edit mosaic sources"]');
  await text('[role=dialog]').toContain('discard changes');
  await hands.click('[role=dialog] ::-p-text(No)');
  await hands.untilGone('[role=dialog]');
  await hands.click('.merged-source-side .ant-btn-primary:enabled');
  await hands.until('.source-library [data-name="Panorama"]');
  const merged = () => listInputs().find(({ general }) => general.name.startsWith('Panorama'));
  expect(merged()?.mosaicSourceList).toEqual(
    [53, 54].map((id, at) => ({ id, pos: { x: at * 1920, y: 0, width: 1920, height: 1080 } })),
  );
  // The show is not blocked meanwhile.
  await hands.until('.switching-place button:enabled');

  putOnAir(merged()?.interfaceId ?? expect.unreachable(), LayerSourceType.splice);
  await hands.until('.source-library [data-name="Panorama"][data-pgm=true]');
  await hands.click('#merged-source-name');
  await page.keyboard.press('End');
  await page.keyboard.type(' 2');
  await hands.click('.merged-source-side .ant-btn-primary:enabled');
  await text('[role=dialog]').toContain('It is on air.');
  await hands.click('[role=dialog] .ant-btn-primary');
  await hands.until('.source-library [data-name="Panorama 2"]');
  await hands.untilGone('[role=dialog]');

  putOnAir(32, LayerSourceType.input);
  await hands.click('.merged-source-side .ant-btn-dangerous');
  await hands.click('[role=dialog] .ant-btn-dangerous:enabled');
  await expect.poll(merged).toBeUndefined();
  await hands.untilGone('.source-library [data-name="Panorama 2"]');
});
