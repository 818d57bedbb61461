// A Mac can feed a wide picture into two inputs, one half each. Inputs with the same mosaic group are joined.
import { isEqual } from '../../../common/isEqual';
import { getInterfaceThumbSize } from '../../device/connectors/interfaceState';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { OnOff } from '../../foundation/enums/screen';
import type { InterfaceMosaic, InterfaceRecord } from '../../foundation/types/interface';

export enum MacMosaicPosition {
  none = 0,
  left = 1,
  right = 2,
}

export const NO_GROUP = 0;
export const MOSAIC_GROUP_COUNT = 16;
const INPUTS_PER_GROUP = 2;

export interface MacMosaicChoice {
  position: MacMosaicPosition;
  mosaicGroup: number;
}

export function toMosaicChoice(mosaic: InterfaceMosaic | undefined): MacMosaicChoice {
  if (mosaic?.enable !== OnOff.on) return { position: MacMosaicPosition.none, mosaicGroup: NO_GROUP };
  const { x, y } = mosaic.position;
  const { left, right } = MacMosaicPosition;
  return { position: x === 0 && y === 0 ? left : right, mosaicGroup: mosaic.mosaicGroup };
}

export const listGroupUsers = (interfaces: readonly InterfaceRecord[], group: number) =>
  group === NO_GROUP ? [] : interfaces.filter(({ interfaceMacMosaic }) => interfaceMacMosaic?.mosaicGroup === group);

/** A group that is full takes no further input. */
export const isGroupFull = (others: readonly InterfaceRecord[]) => others.length >= INPUTS_PER_GROUP;

const toIdentity = ({ presetTiming: { horizontal, vertical, hBlank }, auxiliaryInfo }: InterfaceRecord) => ({
  ...{ horizontal, vertical, hBlank, type: auxiliaryInfo.connectorInfo.type },
});

/** Only halves of the same kind fit together. */
export const canJoin = (a: InterfaceRecord, b: InterfaceRecord) => isEqual(toIdentity(a), toIdentity(b));

export function toMosaicRequest(record: DeviceInterface, { position, mosaicGroup }: MacMosaicChoice): InterfaceMosaic {
  const { width, height } = getInterfaceThumbSize(record);
  const isRight = position === MacMosaicPosition.right;
  return {
    ...{ interfaceId: record.interfaceId, row: 1, column: 2, index: Number(isRight) },
    enable: position === MacMosaicPosition.none ? OnOff.off : OnOff.on,
    position: { x: isRight ? width : 0, y: 0, width, height },
    mosaicGroup,
  };
}
