import { APP_NAMES } from '../core/appConstants';
import { getValue } from '../core/tool/commandLine';

/**
 * The application that this process runs: the last "APP=" argument, else the configuration's. The name becomes a folder
 * that is emptied at every start, so only the known names pass.
 */
export function chooseAppName(argv: readonly string[], configAppName: string | undefined): string {
  const argument = getValue(argv, 'APP');
  const name = (typeof argument === 'string' ? argument : undefined) ?? configAppName ?? '';
  if (!APP_NAMES.includes(name)) throw new Error(`"${name}" is no application; choose one of ${APP_NAMES.join(', ')}.`);
  return name;
}
