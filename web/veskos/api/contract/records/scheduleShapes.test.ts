/*
 * Reads plans and log entries through their shapes and checks which missing zero gets filled in.
 * Other fields of the same record decide that: the adjust mode for a brightness, and the origin,
 * result and plan for a log entry.
 */
import { expect, test } from 'vitest';
import { BrightnessAdjustMode, PlanChangeOrigin, PlanFailureReason } from '../../../foundation/enums/schedule';
import type { SchedulePlan } from '../../../foundation/types/schedule';
import { PLAN, PLAN_LOG_RECORD } from './scheduleShapes';
import { makeWhole } from './shape';

const plan = { id: 1, sn: 'A', startDate: '2030-01-01' };
const { specifiedLight, lightProbe } = BrightnessAdjustMode;

// An empty strategy has no mode to compare, so its brightness stays missing like that of a light
// probe.
test.each([
  [{ adjustMode: specifiedLight }, 0],
  [{ adjustMode: specifiedLight, brightness: 40 }, 40],
  [{ adjustMode: lightProbe }, undefined],
  [{}, undefined],
])('the brightness strategy %j sets the brightness %s', (brightnessStrategy, brightness) => {
  const whole = makeWhole(PLAN, { ...plan, brightnessStrategy }) as SchedulePlan;
  expect(whole.brightnessStrategy?.brightness).toBe(brightness);
});

const origin = PlanChangeOrigin.userOperate;
const result = PlanFailureReason.lightProbeInvalid;
test.each([
  ['added plan', { plan, origin }, { operation: 0 }],
  ['darkened wall', { plan: { ...plan, brightnessStrategy: {} } }, { targetBrightness: 0 }],
  ['channel that went off', { plan: { ...plan, relayStrategy: {} } }, { channelAction: 0 }],
  ['run without an aim', { plan, result }, {}],
])('the log entry of a %s says what is missing in it', (_, entry, told) => {
  // The three values are picked out so that a zero filled into the wrong one fails too.
  const { operation, targetBrightness, channelAction } = makeWhole(PLAN_LOG_RECORD, entry) as Record<string, unknown>;
  expect({ operation, targetBrightness, channelAction }).toEqual(told);
});
