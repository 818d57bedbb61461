import { APP_NAMES } from '../core/appConstants';
import { getValue } from '../core/tool/commandLine';

/**
 * The last "APP=" argument, else the variable APP, else the configuration. The name becomes a folder that is emptied
 * at every start, so only the known names pass.
 */
export function chooseAppName(argv: readonly string[], configAppName: string | undefined): string {
  const argument = getValue(argv, 'APP');
  // Other tools use so common a variable too; one that names no application is not meant for us.
  const variable = APP_NAMES.find((name) => name === process.env.APP);
  const name = (typeof argument === 'string' ? argument : undefined) ?? variable ?? configAppName ?? '';
  if (!APP_NAMES.includes(name)) throw new Error(`"${name}" is no application; choose one of ${APP_NAMES.join(', ')}.`);
  return name;
}
