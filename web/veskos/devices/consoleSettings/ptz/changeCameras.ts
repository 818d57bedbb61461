import { toast } from '../../../../kit/toast/toast';
import { askBehindReports } from '../../../api/changes/askBehindReports';
import { confirmChange } from '../../../api/changes/confirmChange';
import { repeatChange } from '../../../api/changes/repeatChange';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { type Failure, isSuccess } from '../../../api/client/serviceReply';
import {
  deletePtzSignalDelete,
  getPtzListDetail,
  postPtzSignalAdd,
  putPtzSignalModify,
} from '../../../api/endpoints/videoStation';
import { PtzReplyCode, ReplyCode } from '../../../foundation/enums/replyCodes';
import { formatMessage, type MessageId } from '../../../foundation/messages/lookup';
import { ptzSignalListState } from '../../../foundation/stores/consoleAtoms';
import { type CameraForm, DEFAULT_PTZ_SPEED, toCameraBody } from './cameraForm';

export async function readCameras(): Promise<Failure | undefined> {
  const reply = await askBehindReports(getPtzListDetail, ptzSignalListState.get);
  if (!isSuccess(reply)) return reply;
  ptzSignalListState.set(reply.data.list);
  return undefined;
}

/** Adds a camera or changes one. The service tries a new camera first, and reports it once it is in the list. */
export async function saveCamera(form: CameraForm): Promise<Failure | undefined> {
  const { signalId } = form;
  const values = toCameraBody(form);
  if (signalId === undefined) {
    const known = ptzSignalListState.get().map((camera) => camera.signalId);
    const isAdded = () =>
      ptzSignalListState.get().some(({ signalId: id, name }) => !known.includes(id) && name === values.name);
    const request = postPtzSignalAdd({ ...values, speed: DEFAULT_PTZ_SPEED });
    const refusal = await confirmChange(request, readCameras, isAdded);
    if (refusal) return refusal;
    toast.success(formatMessage({ id: 'ptz-create-signla-success' }));
    return undefined;
  }

  const stored = ptzSignalListState.get().find((camera) => camera.signalId === signalId);
  const failure = await repeatChange(() => putPtzSignalModify({ ...stored, ...values, signalId }));
  if (failure) return failure;
  // The state of the camera may have changed since.
  ptzSignalListState.set(
    ptzSignalListState.get().map((camera) => (camera.signalId === signalId ? { ...camera, ...values } : camera)),
  );
  toast.success(formatMessage({ id: 'ptz-edit-signla-success' }));
  return undefined;
}

export async function deleteCamera(id: number): Promise<Failure | undefined> {
  const isGone = () => ptzSignalListState.get().every(({ signalId }) => signalId !== id);
  const failure = await confirmChange(deletePtzSignalDelete([{ signalId: id }]), readCameras, isGone);
  if (failure) return failure;
  ptzSignalListState.set(ptzSignalListState.get().filter(({ signalId }) => signalId !== id));
  return undefined;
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
