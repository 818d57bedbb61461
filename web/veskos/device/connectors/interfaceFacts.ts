import { ThreeDSourceFormat } from '../../foundation/enums/colour';
import { InterfaceCategory, InterfaceType } from '../../foundation/enums/interface';
import type { FormatMessage, MessageId } from '../../foundation/messages/lookup';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { EMPTY_VALUE_TEXT } from '../../foundation/utils/emptyValue';

/** The types of connectors that carry an IP stream. */
export const STREAM_CONNECTOR_TYPES: readonly InterfaceType[] = [
  InterfaceType.ETH,
  InterfaceType.Fiber_10G,
  InterfaceType.Fiber_25G,
  InterfaceType.Fiber_100G,
];

/** Where the stream of a connector goes, such as "239.0.20.1:5004". */
export function getStreamAddressText({ type, streamInfo }: Pick<InterfaceRecord, 'type' | 'streamInfo'>): string {
  const { destIp = '', port = 0 } = streamInfo ?? {};
  return STREAM_CONNECTOR_TYPES.includes(type) && destIp && port >= 0 ? `${destIp}:${port}` : EMPTY_VALUE_TEXT;
}

export const THREE_D_FORMAT_MESSAGES: Readonly<Partial<Record<ThreeDSourceFormat, MessageId>>> = {
  [ThreeDSourceFormat.sideBySide]: 'led-screen-video-source-format-left-right',
  [ThreeDSourceFormat.topBottom]: 'led-screen-video-source-format-up-down',
  [ThreeDSourceFormat.framePacking]: 'led-screen-video-source-format-before-backend',
};

/** Gives the 3D format that a connector has now. One that follows the input is not known here. */
export function getThreeDFormatText(
  { threeD }: Pick<InterfaceRecord, 'threeD'>,
  isSupported: boolean,
  formatMessage: FormatMessage,
): string {
  const format = threeD?.actualSource.sourceFormat;
  if (!isSupported || format === undefined || format === ThreeDSourceFormat.FromInput) return EMPTY_VALUE_TEXT;
  if (format === ThreeDSourceFormat.none) return formatMessage({ id: 'led-screen-attr-2d' });
  const name = THREE_D_FORMAT_MESSAGES[format];
  return `${formatMessage({ id: 'led-screen-attr-3d' })} ${name ? formatMessage({ id: name }) : EMPTY_VALUE_TEXT}`;
}

/** Gives the 3D format of an input's source, such as "3D (Side-by-side)". */
export function formatThreeDSourceLabel(
  { threeD }: Pick<InterfaceRecord, 'threeD'>,
  isSupported: boolean,
  formatMessage: FormatMessage,
): string {
  const format = threeD?.actualSource.sourceFormat;
  if (!isSupported || format === undefined) return EMPTY_VALUE_TEXT;
  if (format === ThreeDSourceFormat.none) return formatMessage({ id: 'led-screen-attr-2d' });
  const name = THREE_D_FORMAT_MESSAGES[format];
  return name ? `${formatMessage({ id: 'led-screen-attr-3d' })} (${formatMessage({ id: name })})` : EMPTY_VALUE_TEXT;
}

/** On how many connectors a device can take the interlacing out of the picture at the same time. */
export const DEINTERLACED_LIMIT = 4;

type Categorised = Pick<InterfaceRecord, 'interfaceId' | 'auxiliaryInfo'>;

/** Whether a connector shows a multiviewer. The list may know it better than an older record of it. */
export const isMvrInterface = (record: Categorised, interfaces: readonly Categorised[]): boolean =>
  [record, ...interfaces.filter(({ interfaceId }) => interfaceId === record.interfaceId)].some(
    ({ auxiliaryInfo }) => auxiliaryInfo.connectorInfo.interfaceType === InterfaceCategory.MVR,
  );
