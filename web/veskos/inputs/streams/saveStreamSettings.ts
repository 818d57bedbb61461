import { hasPart } from '../../../common/isEqual';
import { toast } from '../../../kit/toast/toast';
import { describeRefusal, tellRefusal } from '../../api/changes/tellRefusal';
import { setInterfaceStream } from '../../api/endpoints/interfaceStreams';
import { confirmInterface } from '../../device/connectors/confirmInterface';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { findInterface } from '../../device/timing/connectorLabel';
import { formatMessage } from '../../foundation/messages/lookup';
import type { ThumbTiming } from '../../foundation/types/timing';
import type { StreamEndpoint } from './streamAddresses';

export interface StreamSettings {
  endpoints: readonly StreamEndpoint[];
  colorSpace: number;
  colorDepth: number;
}

/** The payload type of uncompressed video, for a port that names none. */
const VIDEO_PAYLOAD = 96;

/** Sends all that a device has to know of a stream, and tells how that went. True when the device has taken it. */
export async function saveStreamSettings(
  { sn, interfaceId, streamInfo }: DeviceInterface,
  { endpoints, colorSpace, colorDepth }: StreamSettings,
  { frame, width, height, interlaced, standardType }: ThumbTiming,
): Promise<boolean> {
  const { SSRC = 0, packetType = VIDEO_PAYLOAD, packetReadSchedual = 0, packetMode = 0 } = streamInfo ?? {};
  const request = setInterfaceStream(
    {
      streamInfo: [...endpoints],
      thumbTiming: { frame, width, height, interlaced, standardType },
      ...{ colorSpace, colorDepth, SSRC, packetType, packetReadSchedual, packetMode },
    },
    { sn },
  );
  const isSet = ({ interfaceId: id, destIp, port, srcIp }: StreamEndpoint) =>
    hasPart(findInterface(sn, id)?.streamInfo, { destIp, port, srcIp });
  const format = { streamInfo: { colorSpace, colorDepth }, presetThumbTiming: { frame, width, height } };
  const failure = await confirmInterface(
    { sn, id: interfaceId },
    request,
    (record) => hasPart(record, format) && endpoints.every(isSet),
  );
  if (!failure) toast.success(formatMessage({ id: 'device-attribute-video-set-success' }));
  else {
    const outcome = formatMessage({ id: 'device-attribute-video-set-fail' });
    tellRefusal(sn, failure, `${outcome} ${describeRefusal(failure)}`);
  }
  return !failure;
}
