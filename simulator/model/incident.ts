import * as v from 'valibot';
import { refuse } from './Refusal';
import type { DeviceState } from './state';
import type { Step } from './transact';

/** Something that happens to a device without the console asking. */
export type Incident<Details> = (step: Step, device: DeviceState, details: Details) => void;

/** Makes an incident. Its details are checked, since they may come from a person at a terminal. */
export function incident<Schema extends v.GenericSchema>(
  schema: Schema,
  happen: Incident<v.InferOutput<Schema>>,
): Incident<v.InferInput<Schema>> {
  return (step, device, details) => {
    const result = v.safeParse(schema, details);
    if (!result.success) refuse(v.summarize(result.issues));
    happen(step, device, result.output);
  };
}
