import { build, importTool } from './build.mjs';
import { ensureDependencies } from './dependencies.mjs';
import { giveUp, inProject } from './project.mjs';

/** Makes a fresh or stale checkout ready to run: packages, build and, where asked for, a browser. */
export async function prepare({ needsBrowser = () => true } = {}) {
  process.chdir(inProject());
  await ensureDependencies();
  try {
    await build();
    if (await needsBrowser()) {
      await (await importTool('ensureBrowser')).ensureBrowser();
      await (await importTool('ensureChineseFont')).ensureChineseFont();
    }
  } catch (error) {
    giveUp(error.message);
  }
}
