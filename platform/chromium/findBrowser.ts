/*
 * Tests candidate paths in order and takes the first that is an executable file. The candidates
 * depend on the system: program folders on Windows, applications on macOS, the folders of PATH
 * elsewhere. A path in VESKO_BROWSER replaces the whole list, so an installed browser does not
 * make up for a wrong one.
 */
import { accessSync, constants, statSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const PROGRAM_NAMES = ['chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome', 'microsoft-edge'];
const MAC_APPLICATIONS = ['Chromium', 'Google Chrome', 'Microsoft Edge'];
const WINDOWS_PROGRAMS = [
  'Chromium/Application/chrome.exe',
  'Google/Chrome/Application/chrome.exe',
  'Microsoft/Edge/Application/msedge.exe',
];

export function findBrowser(env = process.env): string | undefined {
  return (env.VESKO_BROWSER ? [env.VESKO_BROWSER] : listUsualPlaces(env)).find(isExecutable);
}

/** Gives the browser program. Where there is none, it fails with what the user can do. */
export function requireBrowser(env = process.env): string {
  const browser = findBrowser(env);
  if (browser) return browser;
  const mistake = env.VESKO_BROWSER ? `There is no program ${env.VESKO_BROWSER}. ` : '';
  const remedy = 'Please install Chromium, Google Chrome or Microsoft Edge';
  throw new Error(`${mistake}${remedy}, or name the browser program in the setting VESKO_BROWSER.`);
}

function listUsualPlaces(env: NodeJS.ProcessEnv): string[] {
  // The program is the outer loop, so its rank counts before that of the folder: with /a and /b in
  // PATH, /b/chromium comes before /a/google-chrome. Folders that are unset or empty are left out.
  const combine = (folders: (string | undefined)[], programs: string[]) =>
    programs.flatMap((program) => folders.flatMap((folder) => (folder ? [join(folder, program)] : [])));

  if (process.platform === 'win32') {
    return combine([env.ProgramFiles, env['ProgramFiles(x86)'], env.LOCALAPPDATA], WINDOWS_PROGRAMS);
  }
  if (process.platform === 'darwin') {
    const programs = MAC_APPLICATIONS.map((name) => `${name}.app/Contents/MacOS/${name}`);
    return combine(['/Applications', env.HOME && join(env.HOME, 'Applications')], programs);
  }
  return combine((env.PATH ?? '').split(delimiter), PROGRAM_NAMES);
}

function isExecutable(path: string): boolean {
  try {
    // Throws when the file is missing or may not be executed. On Windows it tests no more than
    // that the file exists.
    accessSync(path, constants.X_OK);
    // On macOS an application is a folder, which is no program yet.
    return statSync(path).isFile();
  } catch {
    return false;
  }
}
