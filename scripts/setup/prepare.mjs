import { build, importTool, wasBuilt } from './build.mjs';
import { installDependencies } from './dependencies.mjs';
import { giveUp, inProject } from './project.mjs';
import { NotRenewed } from './renew.mjs';

/**
 * Makes a fresh or stale checkout ready to run: packages, build and, where asked for, a browser. What may be old stays as
 * it is while a console runs from it, when it belongs to another user, or when new packages cannot be fetched.
 */
export async function prepare({ needsBrowser = () => true, mayBeOld = false } = {}) {
  // The tool that builds the pages takes this sign for the end of a path.
  if (inProject().includes('#')) giveUp('Please move the project to a folder without "#" in its path.');
  process.chdir(inProject());
  try {
    await installDependencies();
    await build();
    if (await needsBrowser()) {
      await (await importTool('ensureBrowser')).ensureBrowser();
      await (await importTool('ensureChineseFont')).ensureChineseFont();
    }
  } catch (error) {
    if (!(mayBeOld && error instanceof NotRenewed && wasBuilt())) giveUp(error.message);
    console.log(error.notice);
  }
}
