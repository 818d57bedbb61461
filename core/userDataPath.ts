import { join } from 'node:path';
import { APP_NAMES } from './appConstants';

/** Where an application keeps its settings and page data. The folder also names its instance lock. */
export const getUserDataPath = (appDataFolder: string, appName: string) => join(appDataFolder, appName);

/**
 * The applications that are running now, but for one. An application is running while somebody holds its instance lock;
 * the holder does not notice the question.
 */
export async function findOtherApplications(
  appDataFolder: string,
  ownName: string,
  isInstanceRunning: (userDataPath: string) => Promise<boolean>,
): Promise<string[]> {
  const others = APP_NAMES.filter((name) => name !== ownName);
  const areRunning = await Promise.all(others.map((name) => isInstanceRunning(getUserDataPath(appDataFolder, name))));
  return others.filter((_, index) => areRunning[index]);
}
