/*
 * Pins down which fact wins when several compete for a device's sign. A row gives a condition, a
 * business status and the facts, then the tone and text that `describeSign` must make of them in
 * English. No store is involved, since the function takes all it needs as arguments.
 */
import { expect, test } from 'vitest';
import { DeviceBusinessState as State } from '../../../foundation/enums/device';
import { LocaleId } from '../../../foundation/messages/localeId';
import { formatterFor } from '../../../foundation/messages/lookup';
import { describeSign } from './deviceSign';

/**
 * `LOST` adds two lost sources to the same screens, so rows that differ in these facts alone show
 * what a lost source changes.
 */
const CALM = { lostSources: [], screens: ['Main', 'Side'] };
const LOST = { ...CALM, lostSources: ['Camera 1', 'Film'] };
const NO_SIGNAL = 'No signal: Camera 1, Film';

test.for([
  ['at rest', 'online', State.businessFree, CALM, 'good', ''],
  ['that takes', 'busy', State.isTake, CALM, 'good', ''],
  ['that loads a preset', 'busy', State.isScenePresets, CALM, 'good', ''],
  ['that is updated', 'busy', State.underUpgrade, CALM, 'active', 'Busy'],
  ['offline, with outputs', 'offline', State.businessFree, LOST, 'attention', 'Offline'],
  ['offline, without outputs', 'offline', State.businessFree, { ...CALM, screens: [] }, 'quiet', 'Offline'],
  ['with lost sources', 'online', State.businessFree, LOST, 'attention', NO_SIGNAL],
  ['with lost sources that takes', 'busy', State.isTake, LOST, 'attention', NO_SIGNAL],
  ['of which nothing is known', 'unknown', State.businessFree, LOST, 'quiet', ''],
] as const)('a device %s', ([, condition, status, facts, tone, text]) => {
  const device = { sn: 'A', deviceName: 'Stage left', status, subStatus: [] };
  const sign = describeSign(device, { condition, ...facts }, formatterFor(LocaleId.enUS));
  expect(sign).toMatchObject({ tone, text });
  // Only an offline device with outputs names its screens, and it does so in the title, not in the
  // short text.
  if (condition === 'offline' && facts.screens.length > 0) expect(sign.title).toContain('Main, Side');
});
