import * as v from 'valibot';
import { id, listOf } from '../../../web/veskos/api/contract/fields';
import type { Form } from '../command';
import { refuse } from '../Refusal';

const TARGETS = v.pipe(
  v.string(),
  v.parseJson(),
  listOf({ sn: v.string(), slotIds: v.optional(v.array(id)) }),
  v.nonEmpty(),
);

/** Reads an uploaded package, and the devices that it is for. */
export function readUpload(form: Form) {
  const targets = readTargets(form);
  const file = form.files.find(({ field }) => field === 'file');
  return { targets, file: file?.size ? file : refuse('the package is empty') };
}

export function readTargets({ fields }: Form) {
  const targets = v.safeParse(TARGETS, fields.deviceConfigList);
  return targets.success ? targets.output : refuse('deviceConfigList must list devices');
}
