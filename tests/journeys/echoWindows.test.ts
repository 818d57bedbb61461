import { buildSync } from 'esbuild';
import { expect, onTestFinished, test } from 'vitest';
import { readEcho } from '../../simulator/model/nodes/echo';
import { getEchoUrlByIp } from '../../web/veskos/device/echo/echoUrl';
import { findEchoWindow } from '../../web/veskos/device/echo/echoWindow';
import { InterfaceType, SignalState } from '../../web/veskos/foundation/enums/interface';
import { OnOff } from '../../web/veskos/foundation/enums/screen';
import { LayerSourceType } from '../../web/veskos/foundation/enums/source';
import type { ShownEcho } from '../support/echoWall';
import { claimRun, simulate } from '../support/isolatedRun';
import { launchBrowser } from '../support/launchBrowser';

const SN = 'SIM30006A';
/** An input whose left half is white and whose right half is black. */
const MATTE = 6;

async function openEchoWall() {
  const { service, httpUrl } = await simulate(await claimRun());
  const device = service.state.devices[SN] ?? expect.unreachable();
  const browser = await launchBrowser();
  onTestFinished(() => browser.close());
  const page = await browser.newPage();
  const errors: unknown[] = [];
  page.on('pageerror', (error) => errors.push(error));
  onTestFinished(() => expect(errors).toEqual([]));
  let connections = 0;
  const session = await page.createCDPSession();
  session.on('Network.webSocketCreated', () => connections++);
  await session.send('Network.enable');
  // The page is one of this computer, because no other may connect to a device.
  await page.goto(`${httpUrl}/simulator/state`);
  const { outputFiles } = buildSync({
    entryPoints: ['tests/support/echoWall.tsx'],
    bundle: true,
    write: false,
    outdir: '.',
    jsx: 'automatic',
    define: { 'process.env.NODE_ENV': '"development"' },
  });
  for (const { path, text } of outputFiles) {
    if (path.endsWith('.css')) await page.addStyleTag({ content: text });
    else await page.evaluate(text);
  }

  const streams = readEcho(device).list;
  const toEcho = (canvasId: string, inputId: number, change: Partial<ShownEcho> = {}): ShownEcho => {
    const { streamId, window } = findEchoWindow(LayerSourceType.input, inputId, streams) ?? {};
    return { canvasId, streamId, window, state: SignalState.haveSignal, ...change };
  };
  /** What a canvas shows: its text, or the colour at its upper left. */
  const read = (canvasId: string) =>
    page.$eval(`[data-echo=${canvasId}]`, (echo) => {
      const canvas = echo.querySelector('canvas');
      const [red = 0, green = 0, blue = 0, alpha] = canvas?.getContext('2d')?.getImageData(3, 3, 1, 1).data ?? [];
      if (!alpha) return echo.textContent;
      if (green > 150 && green > 2 * red) return 'green';
      return Math.min(red, green, blue) > 200 ? 'white' : Math.max(red, green, blue) < 40 ? 'dark' : 'other';
    });
  /** Gives the function that lists what the page has said since. */
  async function noteTexts(): Promise<() => Promise<string[]>> {
    const texts = await page.evaluateHandle(() => {
      const seen = new Set<string>();
      const note = () => {
        seen.add(document.querySelector('[data-echo=whole]')?.textContent ?? 'gone');
        seen.add(document.querySelector('[data-echo=half]')?.textContent ?? 'gone');
        requestAnimationFrame(note);
      };
      requestAnimationFrame(note);
      return seen;
    });
    return () => texts.evaluate((seen) => [...seen]);
  }
  return {
    service,
    toEcho,
    show: (...echoes: ShownEcho[]) => page.evaluate((sn, all) => window.showEchoes(sn, all), SN, echoes),
    play: () =>
      page.evaluate(
        (sn, urls) => window.playEchoes(sn, urls),
        SN,
        streams.map(({ url }) => getEchoUrlByIp(url, device.baseInfo) ?? ''),
      ),
    end: () => page.evaluate((sn) => window.endEchoes(sn), SN),
    expectEcho: (canvasId: string) => expect.poll(() => read(canvasId), { interval: 50 }),
    read,
    noteTexts,
    countConnections: () => connections,
  };
}

test.runIf(process.platform === 'linux')('a source is shown live, or with the reason why it is not', async () => {
  const { service, toEcho, show, play, end, expectEcho, read, noteTexts, countConnections } = await openEchoWall();
  const showsHalf = (x: number) => ({ rect: { x, y: 0, width: 960, height: 1080, sourceW: 1920, sourceH: 1080 } });
  const reasons = [
    toEcho('unknown', 999),
    toEcho('lost', 2, { state: SignalState.noSignal, type: InterfaceType.HDMI_2_0 }),
    toEcho('disabled', 2, { state: SignalState.disabled }),
    toEcho('overloaded', 2, { state: SignalState.superLoad }),
    toEcho('off', 2, { echoState: OnOff.off }),
    toEcho('virtual', 2, { isVirtualDevice: true }),
    toEcho('unsupported', 2, { isNotSupportEcho: true, type: InterfaceType.DVI_SL }),
  ];
  await show(toEcho('whole', 1), toEcho('half', MATTE, showsHalf(0)), ...reasons);
  await expectEcho('whole').toBe('Picture delayed');
  await play();
  await expectEcho('whole').toBe('green');
  await expectEcho('half').toBe('white');
  expect(await Promise.all(reasons.map(({ canvasId }) => read(canvasId)))).toEqual([
    'No live picture',
    'No Signal',
    'Disabled',
    'Bandwidth exceeded',
    'Input view turned off',
    'Virtual device',
    'DVINo live picture',
  ]);

  // The old picture stays while another part of the source is fetched, and after a lost packet.
  const listTexts = await noteTexts();
  await show(toEcho('whole', 1), toEcho('half', MATTE, showsHalf(960)));
  await expectEcho('half').toBe('dark');
  await show(toEcho('whole', 1), toEcho('half', MATTE));
  await expectEcho('half').toBe('white');
  service.faults.add({ kind: 'streamGap', sn: SN, times: 1 });
  await expect.poll(countConnections).toBe(2);
  service.cause(SN, 'signal', { interfaceId: 1, signal: 'none' });
  await expectEcho('whole').toBe('dark');
  expect(await listTexts()).toEqual(['']);

  service.faults.add({ kind: 'streamStall', sn: SN, durationMs: 6000, times: 1 });
  await expectEcho('whole').toBe('Picture delayed');
  service.cause(SN, 'signal', { interfaceId: 1, signal: 'good' });
  await expectEcho('whole').toBe('green');

  await end();
  await expectEcho('whole').toBe('Picture delayed');
  await play();
  await expectEcho('whole').toBe('green');
});
