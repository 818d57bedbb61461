/*
 * Checks an upload and hands it to `startTransfer` as a draft of the picture. The description is
 * judged first, then the kind of a picture to replace. The file itself is kept and decoded only
 * when the transfer calls back, after its own checks of the device and the room.
 */
import * as v from 'valibot';
import { pictureDescription } from '../../../web/veskos/api/contract/pictures';
import type { Form } from '../command';
import { keepPicture } from '../desk/keepPicture';
import type { Files } from '../machine';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { getPicture } from './gallery';
import { decodePng } from './imaging/codecs';
import { IMPORT, startTransfer } from './transfers';

const DESCRIPTION = v.pipe(v.string(), v.parseJson(), pictureDescription);

export function importPicture(step: Step, device: DeviceState, form: Form): void {
  const description = v.safeParse(DESCRIPTION, form.fields.description);
  if (!description.success) refuse(`bad description: ${v.summarize(description.issues)}`);
  const { pictureId, pictureObj, general } = description.output;
  if (pictureId !== undefined && getPicture(device, pictureId).pictureObj.type !== pictureObj.type) {
    refuse(`picture ${pictureId} is of another kind`);
  }
  // With 4 as the last id, a new picture becomes 5. A replacement keeps its id.
  const draft = { pictureId: pictureId ?? device.lastPictureId + 1, pictureObj, general };
  startTransfer(step, device, IMPORT, draft, () => keepUpload(step.machine.files, form));
}

function keepUpload(files: Files, form: Form): string {
  // A form that lacks the `pictureFile` field gets this same refusal.
  const bytes = form.files.find(({ field }) => field === 'pictureFile')?.bytes ?? refuse('the file is too large');
  const file = keepPicture(files, bytes);
  if (file.endsWith('.gif')) refuse('a gallery takes PNG, JPEG and BMP files');
  // This refuses a damaged file now, and not only at its export.
  if (file.endsWith('.png')) decodePng(bytes);
  return file;
}
