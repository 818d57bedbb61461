import { ID, optional, shapeOf } from './shape';

const JUDGED = { state: 0 };

/**
 * What a device answers while the factory tests it. Each test has its own fields, and the answer does not say which
 * test it was. A missing list or state stays missing, so that an answer that says nothing passes no test.
 */
export const FACTORY_READING = shapeOf<Record<string, unknown>>({
  state: optional<number>(0),
  mode: 0,
  usedPercent: 0,
  interfaces: optional<object[]>([{ interfaceId: ID, ...JUDGED }]),
  ddr: optional<object[]>([{ slotId: 0, status: 0 }]),
  lvds: optional<object[]>([{ inputSlotId: 0, backSlotId: 0, status: 0 }]),
  sgmii: optional<object[]>([{ slotId: 0, status: 0, isBackplane: 0, channel: 0 }]),
  fans: optional<object[]>([{ index: 0, stepIndex: 0, speed: 0, standardSpeed: 0 }]),
  links: optional<object[]>([{ slotId: 0, ...JUDGED }]),
  items: optional<object[]>([{ index: 0, name: '', ...JUDGED }]),
});
