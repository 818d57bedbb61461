import { cpSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { writeSamples } from '../../simulator/writeSamples';
import { claimRun, makeFolder } from '../support/isolatedRun';
import { allowAttaching, attach, findConsolePage, findPage, startConsole } from '../support/runningConsole';
import { readShellLog } from '../support/shellInProcess';

test('any computer plays a hardware console, whose page reads the files of a plugged-in disk', async () => {
  const run = await claimRun();
  allowAttaching(run);
  startConsole(run, { env: { VESKO_RUNTIME: 'orlanpro' } });
  const browser = await attach(run);
  const page = await findConsolePage(browser);
  expect(await page.evaluate(() => window.desktopBridge?.config.runtime)).toBe('orlanpro');

  await page.locator('#settings').click();
  await page.locator('[data-menu-id$="-hideKeyboard"]').click();
  await expect.poll(() => page.evaluate(() => localStorage.getItem('AccessibilitySupport'))).toBe('1');

  const listDisks = () => page.evaluate(async () => (await window.desktopBridge?.getUDiskPathName())?.data ?? []);
  expect(await listDisks()).toEqual([]);
  const samples = makeFolder();
  await writeSamples(samples);
  const disk = join(run.folder, 'user-data/vesko-simulator/disks/Show');
  cpSync(samples, disk, { recursive: true });
  const [{ path: root } = { path: '' }] = await listDisks();

  const read = await page.evaluate(async (root) => {
    const pictures = await window.desktopBridge?.handleGalleryImport({
      path: [`${root}Picture.bmp`, `${root}Picture.png`],
    });
    const project = await window.desktopBridge?.projectImportByPath({ filePath: `${root}Project.vprj` });
    const thumbnail = new Image();
    thumbnail.src = `/shell/disk-pictures/${encodeURIComponent(`${root}Picture.png`)}`;
    await thumbnail.decode();
    const data = pictures?.code === 0 && 'data' in pictures ? (pictures.data as { fileData?: Uint8Array }[]) : [];
    return { sizes: data.map(({ fileData }) => fileData?.length ?? 0), project, width: thumbnail.width };
  }, root);
  expect(read).toMatchObject({ project: { code: 0 }, width: 320 });
  expect(read.sizes[0]).toBeGreaterThan(64 * 1024);

  // The worker thread of the built shell tests the package.
  const upgrade = page.evaluate((defaultPath) => window.desktopBridge?.upgrade({ defaultPath }), disk);
  const dialog = await findPage(browser, 'listbox', '[role=option]');
  await dialog.click('::-p-text(Firmware V9.9.9.img)', { count: 2 }).catch(() => {});
  expect(await upgrade).toMatchObject({ code: 0, data: { packInfo: { version: 'V9.9.9' } } });
  expect(readShellLog(run)).not.toMatch(/\[worker\]/);
});

test('an unknown runtime is refused with the known ones', async () => {
  const run = await claimRun();
  const running = startConsole(run, { env: { VESKO_RUNTIME: 'orlando' } });
  expect(await running.exited).toBe(1);
  expect(running.output()).toContain('skelda, skeldapro, orlan, orlanpro');
});
