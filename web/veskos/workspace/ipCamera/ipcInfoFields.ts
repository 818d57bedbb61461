// The rows of the window about an IP camera, and their texts.
import type { Description } from '../../device/utils/xml/readers';
import {
  IpcDecoderError,
  IpcDetailTab,
  IpcEncodeType,
  IpcPackageFormat,
  IpcStreamType,
  IpcTransportProtocol,
} from '../../foundation/enums/ipCamera';
import { memberName } from '../../foundation/enums/memberName';
import type { FormatMessage, MessageId } from '../../foundation/messages/lookup';
import type { IpcDecodeState, IpcFetchState } from '../../foundation/types/ipCamera';
import { formatSize } from '../../foundation/utils/formatTiming';

export const UNKNOWN = '-';

export interface IpcInfoFieldConfig<Key extends string = string> {
  type: 'normal' | 'progress';
  key: Key;
  title: MessageId;
}

type DecodeField = keyof IpcDecodeState;
type FetchField = keyof IpcFetchState;
type CardField = 'decodeSubcardSlotId' | 'decodeCapacity' | 'progressValue';

const normal = <Key extends string>(key: Key, title: MessageId): IpcInfoFieldConfig<Key> => ({
  type: 'normal',
  key,
  title,
});

const DECODE_FIELDS: readonly IpcInfoFieldConfig<DecodeField>[] = [
  normal('layerName', 'ipc-layer-name'),
  normal('linkState', 'ipc-link-state'),
  normal('decodeState', 'ipc-decode-state'),
  normal('imageResolution', 'ipc-image-resolution'),
  normal('videoFrame', 'ipc-video-frame'),
  normal('audioSamplingRate', 'ipc-audio-sampling-rate'),
  normal('streamTransmissionRate', 'ipc-stream-transmission-rate'),
  normal('encodeType', 'ipc-encode-type'),
  normal('packageFormat', 'ipc-package-format'),
  normal('decodeVideoFrame', 'ipc-decoded-video-frame'),
];

const FETCH_FIELDS: readonly IpcInfoFieldConfig<FetchField>[] = [
  normal('domain', 'ipc-domain'),
  normal('port', 'ipc-port'),
  normal('transportProtocol', 'ipc-transport-protocol'),
  normal('streamType', 'ipc-stream-type'),
  normal('areaName', 'ipc-area-name'),
  normal('firm', 'ipc-firm'),
  normal('streamMediaIp', 'ipc-stream-media-ip'),
  normal('streamMediaPort', 'ipc-stream-media-port'),
];

const CARD_FIELDS: readonly IpcInfoFieldConfig<CardField>[] = [
  normal('decodeSubcardSlotId', 'ipc-decode-subcard-slot-id'),
  normal('decodeCapacity', 'ipc-decode-capacity'),
  { type: 'progress', key: 'progressValue', title: 'ipc-progress-value' },
];

/** The rows of the tabs that show one thing each. */
export const getIpcInfoFieldConfigs = () => ({
  [IpcDetailTab.decodeStatus]: DECODE_FIELDS,
  [IpcDetailTab.flowState]: FETCH_FIELDS,
  [IpcDetailTab.decodeDetails]: CARD_FIELDS,
});

const CODES = Object.values(IpcDecoderError).filter((code) => typeof code === 'number');

/** The texts of the states, by their code. Those of `SUFFIXED` differ for the connection and for the decoding. */
export const ipcDecodeStateMessageIds: Readonly<Record<number, string>> = Object.fromEntries(
  CODES.map((code) => [code, `ipc-decode-state-${code}`]),
);

const SUFFIXED: readonly IpcDecoderError[] = [
  IpcDecoderError.EN_NO_ERROR,
  IpcDecoderError.CONNECTION_STATE,
  IpcDecoderError.DECODE_STATE,
];

function getStateMessageId(code: IpcDecoderError, kind: 'decode' | 'link'): MessageId {
  const id = ipcDecodeStateMessageIds[code];
  if (!id) return 'ipc-decode-state-unknown';
  return (SUFFIXED.includes(code) ? `${id}-${kind}` : id) as MessageId;
}

const STREAM_NAMES: Readonly<Partial<Record<IpcStreamType, MessageId>>> = {
  [IpcStreamType.Main]: 'ipc-main-stream',
  [IpcStreamType.Sub]: 'ipc-auxiliary-stream',
};

/** Gives the name of a camera's maker, or nothing for one that the device does not list. */
function nameFirm(firm: number, description: Description, formatMessage: FormatMessage): string | undefined {
  const key = description?.feature()?.find('IPC.FirmURLRule.Firms.Firm', firm)?.text('NameKey');
  return key && (formatMessage({ id: `ipc-firm-${key}` as MessageId }) || key);
}

const orUnknown = (value: string | number | undefined) => (value ? String(value) : UNKNOWN);

export function showDecodeField(state: IpcDecodeState, key: DecodeField, formatMessage: FormatMessage): string {
  switch (key) {
    case 'linkState':
      return formatMessage({ id: getStateMessageId(state.linkState, 'link') });
    case 'decodeState':
      return formatMessage({ id: getStateMessageId(state.decodeState, 'decode') });
    case 'imageResolution': {
      const { imageWidth, imageHeight } = state.imageResolution;
      return formatSize({ width: imageWidth, height: imageHeight }) || UNKNOWN;
    }
    case 'encodeType':
      return orUnknown(memberName(IpcEncodeType, state.encodeType));
    case 'packageFormat':
      return orUnknown(memberName(IpcPackageFormat, state.packageFormat));
    case 'decodeVideoFrame':
      return String(state.decodeVideoFrame ?? UNKNOWN);
    default:
      return orUnknown(state[key]);
  }
}

export function showFetchField(
  state: IpcFetchState,
  key: FetchField,
  formatMessage: FormatMessage,
  description: Description,
): string {
  switch (key) {
    case 'transportProtocol':
      return orUnknown(memberName(IpcTransportProtocol, state.transportProtocol));
    case 'streamType': {
      const id = STREAM_NAMES[state.streamType];
      return id ? formatMessage({ id }) : UNKNOWN;
    }
    case 'firm':
      return orUnknown(nameFirm(state.firm, description, formatMessage));
    default:
      return orUnknown(state[key]);
  }
}

/** Says how many cameras of which size a card decodes. */
export const nameDecodeMode = (decodeCapacity: number, formatMessage: FormatMessage) =>
  orUnknown(formatMessage({ id: `ipc-decode-mode${decodeCapacity}` as MessageId }));
