import { randomUuid } from '../../veskos/foundation/ids/random';
import { askSourceId } from './consolePage';

const SUFFIX = '-mini';

let source = randomUuid() + SUFFIX;

/** The mark of this page's requests, and so of the reports that they cause. */
export const getPageSource = () => source;

/**
 * Makes the mark from the console's own, with an ending. Under the very same one the console would take this page's
 * changes for its own and skip their reports.
 */
export async function loadPageSource(): Promise<void> {
  source = (await askSourceId()) + SUFFIX;
}
