import type { RuntimeConfig } from '../foundation/config/configScript';
import { ConsoleType } from '../foundation/enums/deskConfig';
import { pageStorage } from '../foundation/storage/pageStorage';

/** The edition whose virtual desk looks like the first brand's console. */
const FIRST_BRAND_EDITION = 'tintaflux';

const CHOSEN_TYPE_KEY = 'virtual-console-type-memory';

/** Gives the model of this installation's desk. A computer has the virtual desk of its brand. */
export function resolveConsoleType({ runtime, name }: Pick<RuntimeConfig, 'runtime' | 'name'>): ConsoleType {
  if (runtime.toLowerCase() !== ConsoleType.pc) return runtime as ConsoleType;
  return name.toLowerCase() === FIRST_BRAND_EDITION ? ConsoleType.orlan : ConsoleType.skelda;
}

/** The model that the operator has chosen for the desk, or else that of the installation. */
export const getConsoleType = (config: Pick<RuntimeConfig, 'runtime' | 'name'>): ConsoleType =>
  (pageStorage.getItem(CHOSEN_TYPE_KEY) as ConsoleType | null) || resolveConsoleType(config);
