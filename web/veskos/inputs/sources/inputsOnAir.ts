import { isLinked } from '../../device/connectors/inputGroups';
import { deviceManager } from '../../device/core/DeviceManager';
import { nameConnector } from '../../device/timing/connectorLabel';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import {
  readDeviceInterfaceList,
  readDeviceLayerList,
  readDeviceLiveBkgSourceList,
} from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { askOperator } from '../../foundation/ui/askOperator';
import { isInputShownIn } from './sourceUse';

type Input = Pick<InterfaceRecord, 'interfaceId' | 'crops' | 'general'> & { sn: string };

const isShownBy = (sn: string, input: Pick<InterfaceRecord, 'interfaceId' | 'crops'>): boolean =>
  isInputShownIn(
    RegionFlag.PGM,
    input,
    readDeviceLayerList(sn),
    readDeviceInterfaceList(sn),
    readDeviceLiveBkgSourceList(sn),
  );

/** Lists the records by which other devices know an input that is shared with them. */
export const listSharedCopies = ({ sn, interfaceId }: Pick<Input, 'sn' | 'interfaceId'>): Input[] =>
  deviceManager.getDeviceSNList().flatMap((other) =>
    readDeviceInterfaceList(other)
      .filter((record) => {
        const { identify, sourceId } = (isLinked(record) && record.linkInfo.sourceInfo) || {};
        return (
          sourceId === interfaceId &&
          identify !== undefined &&
          deviceManager.getDeviceStoreByKeyOfMAC(identify, DeviceStoreKey.baseInfo)?.sn === sn
        );
      })
      .map((record) => ({ ...record, sn: other })),
  );

/** The names of those inputs that the audience sees, on whatever device. */
export const listInputsOnAir = (inputs: readonly Input[]): string[] =>
  inputs
    .filter((input) => [input, ...listSharedCopies(input)].some((one) => isShownBy(one.sn, one)))
    .map(({ sn, interfaceId, general }) => general.name || nameConnector(sn, interfaceId));

/** Asks before a change that interrupts or replaces the picture of inputs. Those that nobody sees need no question. */
export async function mayReplacePicture(titleId: MessageId, inputs: readonly Input[]): Promise<boolean> {
  const names = listInputsOnAir(inputs);
  if (names.length === 0) return true;
  const question = formatMessage({ id: 'mosaic-merged-source-save-on-air' });
  return askOperator({ title: formatMessage({ id: titleId }), question, names });
}
