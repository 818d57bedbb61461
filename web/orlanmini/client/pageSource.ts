import { randomUuid } from '../../veskos/foundation/ids/random';
import { askSourceId } from './consolePage';

const SUFFIX = '-mini';

let source = randomUuid() + SUFFIX;

/** Marks the requests of this page, and so the reports that they cause. */
export const getPageSource = () => source;

/**
 * Takes the console's own mark, with an ending. Under the very same one the console would take this page's changes for
 * its own and skip their reports.
 */
export async function loadPageSource(): Promise<void> {
  source = (await askSourceId()) + SUFFIX;
}
