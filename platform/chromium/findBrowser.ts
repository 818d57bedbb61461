import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

export const NO_BROWSER =
  'Please install Chromium, Google Chrome or Microsoft Edge, or name the browser program in the setting VESKO_BROWSER.';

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

function listUsualPlaces(env: NodeJS.ProcessEnv): string[] {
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
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
