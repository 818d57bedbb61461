import { test, vi } from 'vitest';
import { playShow } from '../../support/virtual/playShow';
import { readKnownShows, readShow } from '../../support/virtual/showText';

vi.mock('../../../web/veskos/foundation/logging/logger');

test('tell the story of one show', async () => {
  const [show] = readKnownShows(process.env.SOAK_SHOW ?? '');
  await playShow([]);
  const { fault, detail, trace } = await playShow(readShow(show?.line ?? ''));
  console.log([...trace, '', fault ?? 'Nothing is wrong.', detail ? JSON.stringify(detail, null, 1) : ''].join('\n'));
}, 0);
