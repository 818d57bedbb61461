import { APP_NAMES } from '../../core/appConstants';

/** How many ports the pages of all applications have together. */
export const MAX_PORT_ATTEMPTS = 20;
const PORTS_PER_APP = 2;

const getOwner = (place: number) => Math.floor(place / PORTS_PER_APP);

/**
 * The ports that an application may serve its pages on, in the order in which it tries them: its own, those of nobody,
 * and only then those of the others. The browser keeps what pages store apart by port, so an application that had to
 * leave its own would be without its settings.
 */
export function listPagePorts(firstPort: number, appName = APP_NAMES[0]): number[] {
  const app = APP_NAMES.indexOf(appName ?? '');
  const rank = (place: number) => (getOwner(place) === app ? 0 : getOwner(place) >= APP_NAMES.length ? 1 : 2);
  const places = [...Array(MAX_PORT_ATTEMPTS).keys()].sort((a, b) => rank(a) - rank(b));
  return places.map((place) => firstPort + place);
}
