/*
 * Runs the page server and the simulator on the ports of one claimed run and follows a keyboard
 * message from a page's request to what the keyboard has stored.
 */
import { expect, test } from 'vitest';
import { claimRun, simulate } from '../../tests/support/isolatedRun';
import { servePages } from '../../tests/support/servePages';
import { registerKeyboardService } from '../../utils/staticResourceServer/index';

test('a page reaches the keyboard through its own server, and hears when there is none', async () => {
  const run = await claimRun();
  const { origin, headers } = await servePages({ rootPath: run.folder, port: run.ports.page });
  registerKeyboardService(`http://localhost:${run.ports.keyboard}`);
  const tell = (path: string, body: object) =>
    fetch(`${origin}/keyboard/${path}`, { method: 'POST', headers, body: JSON.stringify(body) });
  // This has to come before `simulate`: nothing answers on the keyboard's port yet, so the page
  // server replies 502.
  expect((await tell('position', {})).status).toBe(502);

  const { keyboard } = await simulate(run);
  const position = { X: -120, Y: 315 };
  expect(await (await tell('position', position)).json()).toEqual({ ErrorCode: 0 });
  // `X` is a string and `Y` is missing, so the message is turned down and the earlier position
  // stays in `told`.
  expect(await (await tell('position', { X: 'left' })).json()).toEqual({ ErrorCode: 1 });
  expect(keyboard.told).toEqual({ position });
});
