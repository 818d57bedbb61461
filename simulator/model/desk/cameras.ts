/*
 * Looks up cameras in the state of the service and decides whether the settings of one can be
 * accepted. The check compares a camera with all others and then looks at what its protocol needs.
 * It changes nothing and gives the camera back, so a caller can store the result at once.
 */
import { PtzProtocolType } from '../../../web/veskos/foundation/enums/peripherals';
import { PtzReplyCode } from '../../../web/veskos/foundation/enums/replyCodes';
import type { PtzSignalRecord } from '../../../web/veskos/foundation/types/peripherals';
import { refuse } from '../Refusal';
import { requireFreeName } from '../requireFreeName';
import type { ServiceState } from '../state';

export const VISCA_PORT = 52381;
const ONVIF_PORT = 80;

export const getDefaultPort = (protocol: PtzProtocolType) =>
  protocol === PtzProtocolType.Visca ? VISCA_PORT : ONVIF_PORT;

export const getCamera = ({ cameras }: ServiceState, signalId: number): PtzSignalRecord =>
  cameras.find((camera) => camera.signalId === signalId) ?? refuse(`no camera ${signalId}`);

/** Refuses a camera whose name or address is taken, or which ONVIF would not reach with these settings. */
export function requireUsableCamera({ cameras }: ServiceState, camera: PtzSignalRecord): PtzSignalRecord {
  // The camera itself is left out, or saving it again under its own name and address would be
  // refused.
  const others = cameras.filter(({ signalId }) => signalId !== camera.signalId);
  if (others.some(({ ip }) => ip === camera.ip)) refuse(`address ${camera.ip} already exist`, PtzReplyCode.IP);
  const takenNames = others.map(({ name }) => name);
  requireFreeName(camera.name, takenNames, PtzReplyCode.NAME);
  if (camera.protocolType === PtzProtocolType.ONVIF) {
    // A camera on the VISCA port cannot answer ONVIF, so this is refused before the login is
    // looked at.
    if (camera.port === VISCA_PORT) refuse('the protocol does not match', PtzReplyCode.failOnvif);
    if (!camera.account || !camera.password) refuse('wrong user name or password', PtzReplyCode.createError);
  }
  return camera;
}
