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

/** A package and the devices that it is for. */
export function readUpload({ fields, files }: Form) {
  const targets = v.safeParse(TARGETS, fields.deviceConfigList);
  if (!targets.success) refuse('deviceConfigList must list devices');
  const file = files.find(({ field }) => field === 'file');
  return { targets: targets.output, file: file?.size ? file : refuse('the package is empty') };
}
