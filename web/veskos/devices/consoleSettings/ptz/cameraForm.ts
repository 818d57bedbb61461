import { toOctets } from '../../../../common/toOctets';
import { PtzProtocolType } from '../../../foundation/enums/peripherals';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { PtzSignalRecord } from '../../../foundation/types/peripherals';
import { fillStreamTemplate, toStreamTemplate } from './rtspAddress';

export const DEFAULT_PTZ_SPEED = 7;
const NEW_STREAM_PORT = 80;

const CONTROL_PORTS: Readonly<Record<PtzProtocolType, number>> = {
  [PtzProtocolType.ONVIF]: 80,
  [PtzProtocolType.Visca]: 52381,
};

/** The content of the dialog. A number field that was emptied has no value. */
export interface CameraForm {
  /** The id of the camera, which a new one lacks. */
  signalId?: number;
  name: string;
  protocolType: PtzProtocolType;
  ip: string;
  port?: number;
  manufacturer?: number;
  portStream?: number;
  /** The address of the stream, with placeholders for the address and port of the camera. */
  addrStream: string;
  account: string;
  password: string;
}

export type CameraFlaws = Partial<Record<keyof CameraForm, MessageId>>;

export const NEW_CAMERA: CameraForm = {
  name: '',
  protocolType: PtzProtocolType.ONVIF,
  ip: '',
  port: CONTROL_PORTS[PtzProtocolType.ONVIF],
  portStream: NEW_STREAM_PORT,
  addrStream: '',
  account: '',
  password: '',
};

export function toCameraForm(camera: PtzSignalRecord): CameraForm {
  const { signalId, name, protocolType, ip, port, account, password, manufacturer, portStream, addrStream } = camera;
  // The service leaves out a port that is 0.
  const stream = { manufacturer, portStream: portStream ?? 0, addrStream: toStreamTemplate(addrStream ?? '', camera) };
  return { signalId, name, protocolType, ip, port, account: account ?? '', password: password ?? '', ...stream };
}

/**
 * Changes the protocol of a camera. A new one takes the usual port of its protocol, and one that exists keeps its own.
 */
export const withProtocol = (form: CameraForm, protocolType: PtzProtocolType): CameraForm => ({
  ...form,
  protocolType,
  port: form.signalId === undefined ? CONTROL_PORTS[protocolType] : form.port,
});

/** Finds what is wrong with a camera, field by field. Fields that the protocol hides are left out. */
export function findCameraFlaws(form: CameraForm, cameras: readonly PtzSignalRecord[]): CameraFlaws {
  const { name, ip, port, portStream, account, password } = form;
  const others = cameras.filter(({ signalId }) => signalId !== form.signalId);
  const isVisca = form.protocolType === PtzProtocolType.Visca;
  const hasStreamPort = portStream !== undefined && fillStreamTemplate(form.addrStream, form) !== undefined;

  const flaws: CameraFlaws = {
    name: !name.trim()
      ? 'ptz-signal-name-message'
      : others.some((other) => other.name === name)
        ? 'ptz-name-repeate'
        : undefined,
    ip: !ip.replaceAll('.', '')
      ? 'ptz-ip-message-empty'
      : !toOctets(ip)
        ? 'ptz-ip-error'
        : others.some((other) => other.ip === ip)
          ? 'ptz-ip-repeate'
          : undefined,
    port: port === undefined ? 'ptz-port-error' : undefined,
    portStream: isVisca && !hasStreamPort ? 'ptz-port-error' : undefined,
    account: !isVisca && !account ? 'ptz-username-error' : undefined,
    password: !isVisca && !password ? 'ptz-password-error' : undefined,
  };
  return Object.fromEntries(Object.entries(flaws).filter(([, flaw]) => flaw));
}

/** Makes the body of a request from a form without flaws. */
export function toCameraBody({ signalId: _own, port = 0, ...form }: CameraForm) {
  return { ...form, port, addrStream: fillStreamTemplate(form.addrStream, form) ?? '' };
}
