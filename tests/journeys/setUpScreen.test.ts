import { expect, test } from 'vitest';
import { ColorDepth, ColorSpace, DynamicRangeMode } from '../../web/veskos/foundation/enums/colour';
import { openPage } from '../support/operator';
import { listedScreen, output } from '../support/show/screenVerbs';
import { A, B, MAIN } from '../support/showBench';

const PATTERN_SWITCH = '[data-field=enable] [role=switch][aria-label="Show test pattern"]';

test('a technician sets up a screen of two devices, and both hold every value', async () => {
  const operator = await openPage('/screen', { widthPx: 1600, heightPx: 1400 });
  const { page, service, simulator, click, until, untilGone, text } = operator;
  const { desk } = simulator;
  const held = () => [A, B].map((sn) => service.state.devices[sn]?.screenList.find(({ guid }) => guid === MAIN));
  const bothHold = (values: object) => expect.poll(held).toMatchObject([values, values]);
  const openTab = (at: number) => click(`.screen-attr .panel-radio button:nth-child(${at})`);
  const apply = () => click('::-p-xpath(//*[contains(@class, "screen-attr")]//button[.="Apply" and not(@disabled)])');
  const choose = (label: string, option: string) =>
    operator.chooseOption(`.fenn-field-row:has([aria-label="${label}"]) .ant-select`, option);
  /** Answers the question before the screen, which is on air, loses its picture for a moment. */
  async function agree(): Promise<void> {
    await click('.fenn-confirm-modal .ant-btn-primary');
    await untilGone('.fenn-confirm-modal');
  }
  desk.connect();

  await click(listedScreen(MAIN));
  await openTab(3);
  await choose('Resolution', '3840 × 2160');
  await apply();
  await agree();
  await bothHold({ thumbTiming: { width: 3840, height: 2160, frame: 60 } });

  await choose('Bit depth', '12 bit');
  await text('.toast').toContain('OUT 1-1 HDMI 2.0 has exceeded the maximum bandwidth');
  await bothHold({ colorDepth: { preset: ColorDepth.bit8 } });
  await choose('Color space/sampling', 'YCbCr 4:2:2');
  await agree();
  await bothHold({ colorSpace: { preset: ColorSpace.YCbCr422 } });
  await choose('Dynamic range', 'HDR10');
  await agree();
  await bothHold({ dynamicRange: { preset: DynamicRangeMode.HDR10 } });
  await until('[role=switch][aria-label="Tone mapping"]');

  await openTab(1);
  await click('[aria-label="Whole screen: grid with name"]');
  await click(PATTERN_SWITCH);
  await bothHold({ testPattern: { enable: 1, type: 101, bright: 4 } });
  await expect.poll(() => desk.read().knobs[2]?.boundTo).toBe('bright');
  for (let turn = 0; turn < 2; turn++) desk.turnKnob(3, -1);
  await expect.poll(() => page.$eval('[data-field=bright] input', ({ value }) => value)).toBe('50');
  await apply();
  await bothHold({ testPattern: { bright: 2 } });
  await click(output(A, 101));
  await page.keyboard.press('Delete');
  await text('.toast').toContain('test pattern is enabled');
  expect(await page.$$('.output-box')).toHaveLength(2);

  await click(PATTERN_SWITCH);
  await bothHold({ testPattern: { enable: 0 } });
  await click(output(A, 101));
  await until('[data-field=width] input:not([disabled])');
  await page.locator('[data-field=width] input').click({ count: 3 });
  await page.keyboard.type('3200');
  await page.keyboard.press('Enter');
  await expect.poll(() => held().map((share) => share?.mosaic.outputs[0]?.crop.width)).toEqual([3200, 3840]);
  await bothHold({ thumbTiming: { width: 3840 }, colorSpace: { preset: ColorSpace.YCbCr422 } });

  // What was typed for one screen must not reach the next one, nor a size that no screen can have.
  await openTab(4);
  await click('[role=switch][aria-label="Virtual pixels"]');
  await bothHold({ physicalSize: { enable: 1 } });
  await page.locator('[data-field=width] input').click({ count: 3 });
  await page.keyboard.type('12.5');
  await page.keyboard.press('Enter');
  await text('[data-field=width] [role=alert]').toContain('A whole number from 64');
  await click(listedScreen(`${A}-2`));
  await openTab(4);
  await untilGone('[data-field=width] [role=alert]');
  await bothHold({ physicalSize: { enable: 1, height: 2160 } });
});
