import * as v from 'valibot';
import { SwitchEffectType } from '../../../foundation/enums/presets';
import { filledText, id, onOff } from '../fields';

export const guids = v.array(filledText);

/** Serial numbers. With them only these devices of the screens are meant. */
export const ofDevices = { snList: v.optional(v.array(filledText)) };

/** A switch as 0 and 1, or as a boolean. Some callers hand on the state of a check box as it is. */
export const looseSwitch = v.union([onOff, v.boolean()]);

export const switchEffect = v.object({ type: v.enum(SwitchEffectType), time: v.pipe(v.number(), v.minValue(0)) });

/** The desk key on which something was created, and which it is to stay on. */
export const keyBinding = v.object({
  keyPosition: id,
  areaType: v.optional(v.number()),
  habitId: v.optional(v.union([v.number(), v.string()])),
  configId: v.optional(v.union([v.number(), v.string()])),
  projectId: v.optional(v.union([v.number(), v.string()])),
  bindingWay: v.optional(v.number()),
  businessObjects: v.optional(v.array(v.object({ originId: v.string() }))),
});
