import { test, vi } from 'vitest';
import { playShow } from '../../support/virtual/playShow';
import { readKnownShows, readShow } from '../../support/virtual/showText';

vi.mock('../../../web/veskos/foundation/logging/logger');

test('tell the stories of shows', async () => {
  await playShow([]);
  for (const show of readKnownShows(process.env.SOAK_SHOW ?? '')) {
    const { fault, detail, trace } = await playShow(readShow(show.line));
    console.log([...trace, '', fault ?? 'Nothing is wrong.', detail ? JSON.stringify(detail, null, 1) : ''].join('\n'));
    if (fault && fault === show.fault) console.log(`Found again: ${show.line} ! ${fault}`);
  }
}, 0);
