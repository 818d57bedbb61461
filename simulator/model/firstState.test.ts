import { expect, test } from 'vitest';
import { KeptFiles } from '../KeptFiles';
import { createSeed } from './createSeed';
import { readFirstState } from './firstState';

test.each(['127.0.7', '127.0.8'])(
  'each service of a process begins like a new one, in its own network %s',
  (network) => {
    const files = new KeptFiles();
    const state = readFirstState(network, files);
    expect(state).toEqual(createSeed(network, new KeptFiles()));
    const paths = new Set(JSON.stringify(state).match(/files\/[0-9a-f]{32}\.\w+/g));
    expect(paths.size).toBeGreaterThan(0);
    expect([...paths].filter((path) => !files.read(path))).toEqual([]);
  },
);
