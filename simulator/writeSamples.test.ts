import { statSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { makeFolder } from '../tests/support/isolatedRun';
import { connectBridge, startFakeShell } from '../tests/support/shellInProcess';
import { writeSamples } from './writeSamples';

test('the console accepts every sample', async () => {
  const folder = makeFolder();
  const names = await writeSamples(folder);
  for (const name of names) expect(statSync(join(folder, name)).size, name).toBeGreaterThan(0);

  const { main, platform } = await startFakeShell();
  const bridge = connectBridge(main);
  const choose = (ending: string) => {
    const found = names.filter((name) => name.endsWith(ending)).map((name) => join(folder, name));
    vi.spyOn(platform.dialogs, 'showOpenDialog').mockResolvedValue(found);
    return found;
  };
  const cfg = { runtime: 'orlan' };
  const requests: [ending: string, ask: (path: string[]) => Promise<{ code: number }>][] = [
    ['.img', () => bridge.upgrade()],
    ['.vplg', () => bridge.plugInUpgrade()],
    ['update.zip', () => bridge.handleUpdate()],
    ['.vprj', () => bridge.projectImport()],
    ['.cube', () => bridge.handleThreeDLUTImport()],
    ['Profile', (path) => bridge.handleCustomKeyImport({ path })],
    ['.PC', (path) => bridge.handleCustomKeyImport({ path })],
    ['.png', (path) => bridge.handleGalleryImport({ path })],
    ['.jpg', (path) => bridge.handleGalleryImport({ path })],
    ['.bmp', (path) => bridge.handleGalleryImport({ path })],
    ['.pdf', (pathList) => bridge.handlePdfFileValidate({ cfg, pathList })],
    ['.txt', (pathList) => bridge.handlePdfFileValidate({ cfg, pathList })],
    ['.docx', (pathList) => bridge.handlePdfFileValidate({ cfg, pathList })],
  ];
  for (const [ending, ask] of requests) {
    const paths = choose(ending);
    if (paths.length > 0) expect((await ask(paths)).code, ending).toBe(0);
  }
  expect(names.filter((name) => /Profile$|\.PC$/.test(name))).toHaveLength(1);
});
