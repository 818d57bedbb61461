import { Alert } from 'antd';
import { isLinked } from '../../device/connectors/inputGroups';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { listSharedOnAir } from '../../inputs/sources/inputsOnAir';

interface SharedOnAirProps {
  /** The devices of the Link group. */
  snList: readonly string[];
  /** The inputs in question, by their device. Without these all are. */
  chosen?: Readonly<Record<string, readonly number[]>>;
}

/** Warns of what the audience loses when inputs are no longer shared, and on which screens. */
export function SharedOnAir({ snList, chosen }: SharedOnAirProps) {
  const formatMessage = useFormatMessage();
  const [lists] = useDeviceStoresByKey(snList, DeviceStoreKey.interfaceList);
  useDeviceStoresByKey(snList, DeviceStoreKey.layerList);
  const inputs = lists.flatMap(({ sn, data = [] }) =>
    data
      .filter((input) => !isLinked(input) && (chosen?.[sn]?.includes(input.interfaceId) ?? !chosen))
      .map((input) => ({ ...input, sn })),
  );
  const names = listSharedOnAir(inputs).join(', ');
  return names && <Alert type="error" showIcon title={formatMessage({ id: 'device-connector-on-air' }, { names })} />;
}
