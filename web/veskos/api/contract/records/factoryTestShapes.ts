import { ID, optional, type Shape, shapeOf } from './shape';

const JUDGED = { state: 0 };

/**
 * What a device answers while the factory tests it. Each test has its own fields, and the answer does not say which
 * test it was. A missing list or state stays missing, so that an answer that says nothing passes no test.
 */
export const FACTORY_READING: Shape<Record<string, unknown>> = shapeOf({
  state: optional(0),
  mode: 0,
  usedPercent: 0,
  interfaces: optional([{ interfaceId: ID, ...JUDGED }]),
  ddr: optional([{ slotId: 0, status: 0 }]),
  lvds: optional([{ inputSlotId: 0, backSlotId: 0, status: 0 }]),
  sgmii: optional([{ slotId: 0, status: 0, isBackplane: 0, channel: 0 }]),
  fans: optional([{ index: 0, stepIndex: 0, speed: 0, standardSpeed: 0 }]),
  links: optional([{ slotId: 0, ...JUDGED }]),
  items: optional([{ index: 0, name: '', ...JUDGED }]),
});
