import { build, importTool } from './build.mjs';
import { ensureDependencies } from './dependencies.mjs';
import { giveUp, inProject } from './project.mjs';

/** Takes a fresh or stale checkout to one that can run: packages, build and, where asked for, a browser. */
export async function prepare({ needsBrowser = true } = {}) {
  process.chdir(inProject());
  ensureDependencies();
  try {
    await build();
    if (needsBrowser) (await importTool('ensureBrowser')).ensureBrowser();
  } catch (error) {
    giveUp(error.message);
  }
}
