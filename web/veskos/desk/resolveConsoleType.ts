import type { RuntimeConfig } from '../foundation/config/configScript';
import { ConsoleType } from '../foundation/enums/deskConfig';
import { pageStorage } from '../foundation/storage/pageStorage';

/** The edition whose virtual desk looks like the first brand's console. */
const FIRST_BRAND_EDITION = 'tintaflux';

/** The model that the operator has chosen to lay out. */
const CHOSEN_TYPE_KEY = 'virtual-console-type-memory';
/** The model before a small console was chosen. A small console has no desk on the screen, which stays as it is. */
const LIVE_TYPE_KEY = 'virtual-console-live-type';

type Config = Pick<RuntimeConfig, 'runtime' | 'name'>;

/** Gives the model of this installation's desk. A computer has the virtual desk of its brand. */
export function resolveConsoleType({ runtime, name }: Config): ConsoleType {
  if (runtime.toLowerCase() !== ConsoleType.pc) return runtime as ConsoleType;
  return name.toLowerCase() === FIRST_BRAND_EDITION ? ConsoleType.orlan : ConsoleType.skelda;
}

const readType = (key: string) => pageStorage.getItem(key) as ConsoleType | null;

/** The model of the desk on which the show is run: the one that the operator has chosen, or else the installation's. */
export function getConsoleType(config: Config): ConsoleType {
  const chosen = readType(CHOSEN_TYPE_KEY);
  return (chosen === ConsoleType.orlanmini ? readType(LIVE_TYPE_KEY) : chosen) || resolveConsoleType(config);
}

/** The model whose configurations are laid out. It may also be the small console. */
export const getConfiguredType = (config: Config): ConsoleType => readType(CHOSEN_TYPE_KEY) || getConsoleType(config);

export function rememberConsoleType(type: ConsoleType, config: Config): void {
  pageStorage.setItem(LIVE_TYPE_KEY, getConsoleType(config));
  pageStorage.setItem(CHOSEN_TYPE_KEY, type);
}
