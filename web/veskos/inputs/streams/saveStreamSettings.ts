import { hasPart } from '../../../common/isEqual';
import { withoutChange } from '../../../kit/form/withoutChange';
import { toast } from '../../../kit/toast/toast';
import { describeRefusal, tellRefusal } from '../../api/changes/tellRefusal';
import { setInterfaceStream } from '../../api/endpoints/interfaceStreams';
import { lastingDevice } from '../../api/stores/terms';
import { confirmInterface } from '../../device/connectors/confirmInterface';
import { readMissed } from '../../device/reread/rereadSection';
import { tellWait } from '../../device/settings/deviceRules';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { findInterface } from '../../device/timing/connectorLabel';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { ThumbTiming } from '../../foundation/types/timing';
import { readEndpoint, type StreamEndpoint } from './streamAddresses';

export interface StreamSettings {
  endpoints: readonly StreamEndpoint[];
  colorSpace: number;
  colorDepth: number;
  /** The name of the file that describes the stream, if one does. */
  fileName?: string;
}

/** The payload type of uncompressed video, for a port that names none. */
const VIDEO_PAYLOAD = 96;

const toBody = ({ frame, width, height, interlaced, standardType }: ThumbTiming) => ({
  frame,
  width,
  height,
  interlaced,
  standardType,
});

/**
 * Sends all that a device has to know of a stream, and tells how that went. The records of its ports are those that the
 * operator saw when applying it: what was not edited in them goes as the device has it by now. True when the device has
 * taken it.
 */
export async function saveStreamSettings(
  record: DeviceInterface,
  settings: StreamSettings,
  timing: ThumbTiming,
  backup?: DeviceInterface,
): Promise<boolean> {
  const { sn, interfaceId } = record;
  // By their places, so that the fields of each can be compared.
  const byPlace = (endpoints: readonly StreamEndpoint[]) => Object.fromEntries(endpoints.entries());
  const wanted = { ...settings, endpoints: byPlace(settings.endpoints), thumbTiming: toBody(timing) };
  function read(find: (id: number) => InterfaceRecord | undefined): typeof wanted {
    const { streamInfo: { colorSpace = 0, colorDepth = 0 } = {}, presetThumbTiming } = find(interfaceId) ?? record;
    const ports = settings.endpoints.map((one) => readEndpoint(find(one.interfaceId) ?? record, one.role));
    return { endpoints: byPlace(ports), colorSpace, colorDepth, thumbTiming: toBody(presetThumbTiming) };
  }
  const opened = read((id) => (id === backup?.interfaceId ? backup : record));
  const device = lastingDevice(sn);
  if ((await readMissed(sn, DeviceStoreKey.interfaceList)) === false) {
    tellWait([record], true);
    return false;
  }
  const { thumbTiming, colorSpace, colorDepth, ...ports } = withoutChange(
    read((id) => findInterface(sn, id)),
    wanted,
    opened,
  );
  const endpoints = Object.values(ports.endpoints);
  const { streamInfo } = findInterface(sn, interfaceId) ?? record;
  const { SSRC = 0, packetType = VIDEO_PAYLOAD, packetReadSchedual = 0, packetMode = 0 } = streamInfo ?? {};
  const request = setInterfaceStream(
    { streamInfo: endpoints, thumbTiming, colorSpace, colorDepth, SSRC, packetType, packetReadSchedual, packetMode },
    device,
  );
  const isSet = ({ interfaceId: id, destIp, port, srcIp }: StreamEndpoint) =>
    hasPart(findInterface(sn, id)?.streamInfo, { destIp, port, srcIp });
  const { frame, width, height } = thumbTiming;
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
