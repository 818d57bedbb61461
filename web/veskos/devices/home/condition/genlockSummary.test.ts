/*
 * Checks that a genlock summary appears only for a device that locks as a whole. The feature
 * description is built by hand, so the kind of support and the reported setting can vary apart
 * from each other.
 */
import { expect, test } from 'vitest';
import { DeviceXmlConsumeReader } from '../../../device/utils/xml/readers';
import type { DeviceState } from '../../../foundation/stores/deviceSections';
import { getGenlockSummary } from './genlockSummary';

/**
 * The `screen` row has this setting too and still expects null, so the kind decides there.
 */
const genlock = { type: 3 };

test.for([
  ['system', { genlock }, { genlock, genlockStatus: 0 }],
  ['systemAndScreen', {}, null],
  ['screen', { genlock }, null],
] as const)('genlock of the kind %s with %o', ([SupportType, genlockInfo, summary]) => {
  const xml = new DeviceXmlConsumeReader({
    'deviceconfig/device/feature.xml': { Device: { Features: { Genlock: { Support: 1, SupportType } } } },
  });
  expect(getGenlockSummary({ xml, genlockInfo, genlockStatusInfo: { genlockStatus: 0 } } as DeviceState)).toEqual(
    summary,
  );
});
