import { createQueue } from '../../../../common/createQueue';
import { withoutChange } from '../../../../kit/form/withoutChange';
import { toast } from '../../../../kit/toast/toast';
import { confirmChange } from '../../../api/changes/confirmChange';
import { repeatChange } from '../../../api/changes/repeatChange';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import type { ChangeReply, Failure } from '../../../api/client/serviceReply';
import { deletePtzSignalDelete, postPtzSignalAdd, putPtzSignalModify } from '../../../api/endpoints/videoStation';
import { changeNamed, dropWhere } from '../../../device/reports/listChanges';
import { mergeReported } from '../../../device/reports/mergeReported';
import { keptCameras } from '../../../device/reports/serviceData';
import { PtzReplyCode, ReplyCode } from '../../../foundation/enums/replyCodes';
import { formatMessage, type MessageId } from '../../../foundation/messages/lookup';
import type { PtzSignalRecord } from '../../../foundation/types/peripherals';
import { type CameraForm, DEFAULT_PTZ_SPEED, toCameraBody, toCameraForm } from './cameraForm';

/** Adds a camera. The service tries it first, and reports it once it is in the list. */
async function addCamera(form: CameraForm): Promise<Failure | undefined> {
  const values = toCameraBody(form);
  const known = keptCameras.get().map(({ signalId }) => signalId);
  const isAdded = () =>
    keptCameras.get().some(({ signalId, name }) => !known.includes(signalId) && name === values.name);
  const request = postPtzSignalAdd({ ...values, speed: DEFAULT_PTZ_SPEED });
  return confirmChange(request, keptCameras.read, isAdded);
}

/** Makes one change at a time, since the next one keeps what this one has made of the camera. */
const inTurn = createQueue();

/**
 * Changes of a camera what was edited since it was opened. A request carries all of it, so the rest is read before each
 * one, also before a repetition.
 */
async function changeCamera(form: CameraForm, opened: PtzSignalRecord): Promise<Failure | undefined> {
  const { signalId } = opened;
  let values = toCameraBody(form);
  const failure = await repeatChange(async (): Promise<ChangeReply> => {
    const unread = await keptCameras.read();
    if (unread) return unread;
    const stored = keptCameras.get().find((camera) => camera.signalId === signalId) ?? opened;
    values = toCameraBody(withoutChange(toCameraForm(stored), form, toCameraForm(opened)));
    return putPtzSignalModify({ ...stored, ...values, signalId });
  });
  if (!failure) keptCameras.change((list) => changeNamed(list, 'signalId', [{ ...values, signalId }], mergeReported));
  return failure;
}

/** Saves what the dialog holds. `opened` is the camera that it changes, as it was then. */
export async function saveCamera(form: CameraForm, opened?: PtzSignalRecord): Promise<Failure | undefined> {
  const failure = await (opened ? inTurn(() => changeCamera(form, opened)) : addCamera(form));
  if (!failure) toast.success(formatMessage({ id: opened ? 'ptz-edit-signla-success' : 'ptz-create-signla-success' }));
  return failure;
}

export async function deleteCamera(id: number): Promise<Failure | undefined> {
  const isIt = ({ signalId }: PtzSignalRecord) => signalId === id;
  const request = deletePtzSignalDelete([{ signalId: id }]);
  const failure = await confirmChange(request, keptCameras.read, () => !keptCameras.get().some(isIt));
  if (!failure) keptCameras.change((list) => dropWhere(list, isIt));
  return failure;
}

const REFUSALS: Readonly<Partial<Record<number, MessageId>>> = {
  [PtzReplyCode.IP]: 'ptz-ip-repeate',
  [PtzReplyCode.NAME]: 'ptz-name-repeate',
  [PtzReplyCode.createError]: 'ptz-create-error',
  [PtzReplyCode.failOnvif]: 'ptz-signal-fail-onvif',
};

/** Says why a camera was not saved. A service that does not answer says nothing about the camera. */
export function describeCameraRefusal(failure: Failure): string {
  if (failure.code === ReplyCode.failure || failure.code === ReplyCode.cancelled) return describeRefusal(failure);
  return formatMessage({ id: REFUSALS[failure.code] ?? 'ptz-signal-fail' });
}
