import { expect, test } from 'vitest';
import { startHosted } from '../support/hostedConsole';
import { operate } from '../support/operator';
import { viewWindow } from '../support/show/layerVerbs';

const ROOM = 'SIM30006M';
const SCREEN = `${ROOM}-1`;
const PLAYER = 56;

test('a layer that shows a USB drive says what plays, and steps through the files', async () => {
  const { openConsole } = await startHosted();
  const { simulator, page } = await openConsole();
  const { service } = simulator;
  await page.setViewport({ width: 1600, height: 1000 });
  const { click, text, tick, untilGone, until, enter, goTo, chooseFromMenu, ...hands } = operate(page);
  const { chooseScreens, dropSource, pointAt } = hands;
  await text('[data-sn=SIM30006A] .device-activity').toBe('Online');
  await chooseFromMenu('#project', 'Open project');
  await tick('PRJ3');
  await click('[role=dialog] .ant-btn-primary');
  await untilGone('[role=dialog]');
  await text(`[data-sn=${ROOM}] .device-activity`).toBe('Online');
  await enter(ROOM);
  await goTo('/editor');

  await chooseScreens(SCREEN);
  await dropSource(ROOM, 'USB player', await pointAt(viewWindow(SCREEN, 'PVW')));
  await until('.layer-player');
  await text('.layer-player').toContain('Stopped');
  await click('.layer-player button:enabled[aria-label$="Next file"]');
  await text('.layer-player').toContain('Sponsors.mp4');
  const files = service.state.devices[ROOM]?.interfaceList.find(({ interfaceId }) => interfaceId === PLAYER)?.fileList;
  expect(files?.map(({ playState }) => playState)).toEqual([0, 1, 0]);
});
