import { expect, test } from 'vitest';
import { readText, startHosted } from '../support/hostedConsole';
import { verbsOn } from '../support/show/verbs';

const A = 'SIM30006A';
const PANEL = '.attribute-panel';
const SECOND_CHANNEL = `${PANEL} [data-type=TX] [data-channel="2"]`;

/** A technician gives the sound of a camera to the network, under a name of its own and muted for now. */
test('an input is routed to a Dante channel, which is muted and renamed, and all three outlast a reload', async () => {
  const { openConsole } = await startHosted();
  const { simulator, page } = await openConsole();
  const { service } = simulator;
  await page.setViewport({ width: 1600, height: 1000 });
  const hands = verbsOn(page);
  const text = (selector: string) => expect.poll(() => readText(page, selector));
  const told = () => text('.audio-matrix-grid [role=status]');

  async function openMatrix(): Promise<void> {
    await text(`[data-sn=${A}] .device-activity`).toBe('Online');
    await hands.enter(A);
    await hands.goTo('/audio-matrix');
    // With both filters, one crosspoint of all is left.
    await hands.click('[data-filter=audio-matrix-from] input[type=text]');
    await page.keyboard.type('Camera 1:1');
    await hands.click('[data-filter=audio-matrix-to] input[type=text]');
    await page.keyboard.type('Dante:2');
    await hands.until('.audio-matrix-grid canvas');
  }

  await openMatrix();
  const corner = await hands.measure('.audio-matrix-grid .corner');
  await page.mouse.click(corner.x + corner.width + 10, corner.y + corner.height + 10);
  await expect.poll(() => service.state.devices[A]?.audioRoutes).toMatchObject({ '100,0,1,301,1': '0,0,0,1,1' });
  // Above the crosspoint are the switches of the channel that it leads to.
  await page.focus('.audio-matrix-grid .surface');
  for (const key of ['ArrowUp', 'ArrowUp'] as const) await page.keyboard.press(key);
  await told().toBe('CH 2: Mute, off');
  // The second event is that of a key which is held.
  for (const _ of ['press', 'repeat']) await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');
  await told().toBe('CH 2: Mute, on');

  await hands.goTo('/device');
  await hands.click('[data-interface="301"] button');
  await hands.click(`${PANEL} .panel-radio > :nth-child(3)`);
  await text(`${SECOND_CHANNEL} small`).toBe('Connect to Camera 1 · Ch 1');
  await hands.click(`${SECOND_CHANNEL} input`);
  await page.keyboard.press('End');
  await page.keyboard.type(' stream');
  await page.keyboard.press('Enter');
  const labels = () =>
    service.state.devices[A]?.interfaceList
      .find(({ interfaceId }) => interfaceId === 301)
      ?.audio?.channelInfo.map(({ channelLabel }) => channelLabel);
  await expect.poll(labels).toContain('CH 2 stream');

  await page.reload();
  await openMatrix();
  await page.focus('.audio-matrix-grid .surface');
  await page.keyboard.press('ArrowDown');
  await told().toBe('IN 1 · Camera 1 · CH 1 → DANTE · Dante(1-2) · CH 2 stream');
  for (const key of ['ArrowUp', 'ArrowUp'] as const) await page.keyboard.press(key);
  await told().toBe('CH 2 stream: Mute, on');
});
