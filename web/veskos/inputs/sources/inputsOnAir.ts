import { askOperator } from '../../api/changes/askOperator';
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
import { isSeen } from '../../screens/air/isScreenOnAir';
import { useScreenStore } from '../../screens/stores/screenStore';
import { isInputShownIn } from './sourceUse';

type Input = Pick<InterfaceRecord, 'interfaceId' | 'crops' | 'general'> & { sn: string };

/** Whether a device has an input on air, on any screen or on this one. */
const isShownBy = (sn: string, input: Pick<InterfaceRecord, 'interfaceId' | 'crops'>, guid?: string): boolean =>
  isInputShownIn(
    RegionFlag.PGM,
    input,
    readDeviceLayerList(sn).filter(({ layerIdObj }) => !guid || layerIdObj.screenGuid === guid),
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

const nameInput = ({ sn, interfaceId, general }: Input) => general.name || nameConnector(sn, interfaceId);

/** The names of those inputs that the audience sees, on whatever device. */
export const listInputsOnAir = (inputs: readonly Input[]): string[] =>
  inputs.filter((input) => [input, ...listSharedCopies(input)].some((one) => isShownBy(one.sn, one))).map(nameInput);

/** The names of those inputs that other devices have on air, each with the screens where the audience sees it. */
export const listSharedOnAir = (inputs: readonly Input[]): string[] =>
  inputs.flatMap((input) => {
    const copies = listSharedCopies(input);
    const screens = copies.length > 0 ? useScreenStore.getState().allScreen.filter(isSeen) : [];
    const showing = screens.filter(({ guid }) => copies.some((copy) => isShownBy(copy.sn, copy, guid)));
    return showing.length > 0 ? `${nameInput(input)} (${showing.map(({ name }) => name).join(', ')})` : [];
  });

/** Asks before a change that interrupts or replaces the picture of inputs. Those that nobody sees need no question. */
export async function mayReplacePicture(titleId: MessageId, inputs: readonly Input[]): Promise<boolean> {
  const names = listInputsOnAir(inputs);
  if (names.length === 0) return true;
  const question = formatMessage({ id: 'mosaic-merged-source-save-on-air' });
  return askOperator({ title: formatMessage({ id: titleId }), question, names });
}
