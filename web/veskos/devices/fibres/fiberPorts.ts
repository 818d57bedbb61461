import { useMemo } from 'react';
import type { Description } from '../../device/utils/xml/readers';
import { ConnectorCapacity } from '../../foundation/enums/deviceData';
import { InterfaceType } from '../../foundation/enums/interface';
import { FiberState, PortWorkMode } from '../../foundation/enums/ports';
import type { DeviceRecord, FiberPort } from '../../foundation/types/device';

/**
 * What a 10G fibre port of a card can do, and how it is set. A port that the device has not told of has no settings.
 */
export interface FiberPortConf {
  type: InterfaceType;
  /** The number of the port on its card. */
  position: number | undefined;
  fiberId?: number;
  connectorId?: number;
  supportLoop: boolean;
  supportWorkMode: boolean;
  workModes: readonly PortWorkMode[];
  state?: FiberState;
  values?: Pick<FiberPort, 'loopSwitch' | 'workMode'>;
}

interface FiberPortConfigs {
  fiberConfs: readonly FiberPortConf[];
  /** Whether some ports bring pictures in while others send them out, which the card cannot do. */
  fiberMixed: boolean;
  /** Whether nothing can be set, because the device or its description is not there yet. */
  disabledSetting: boolean;
}

type Device = Partial<Pick<DeviceRecord, 'fibers' | 'subcards' | 'mode'>>;

const ANY_SLOT = -1;
const NOT_KNOWN: FiberPortConfigs = { fiberConfs: [], fiberMixed: false, disabledSetting: true };

/**
 * Joins what a card says of its fibre ports with how the device has set them. Without a slot, the first card that has
 * any. The model tells apart two cards in one slot.
 */
export function getFiberPortConfigs(
  device: Device | undefined,
  description: Description,
  slotId = ANY_SLOT,
  modelId?: number,
): FiberPortConfigs {
  const { fibers = [], subcards = [], mode } = device ?? {};
  const slot = slotId === ANY_SLOT ? fibers[0]?.fiberPortIdObj.slotId : slotId;
  const card = subcards.find((one) => one.slotId === slot && one.modelId === (modelId ?? one.modelId));
  if (!description || !card) return NOT_KNOWN;

  const modes = description.subcard(card.modelId)?.list('Connectors.DeviceMode') ?? [];
  const current = modes.find((one) => one.number('Value') === mode?.workMode) ?? modes[0];
  const connectors = current?.find('Capacitys.Capacity', ConnectorCapacity[ConnectorCapacity.SL], 'Name');
  const ports = connectors?.list('Connector').filter((one) => one.number('Type') === InterfaceType.Fiber_10G) ?? [];
  const fiberConfs = ports.map((port): FiberPortConf => {
    const position = port.number('Position');
    const record = fibers.find(
      ({ fiberPortIdObj }) =>
        fiberPortIdObj.connectorId === position && (slotId === ANY_SLOT || fiberPortIdObj.slotId === slotId),
    );
    const workModes = port.numbers('WorkMode.Enum');
    return {
      type: InterfaceType.Fiber_10G,
      position,
      supportLoop: port.supports('LoopSwitch'),
      supportWorkMode:
        port.supports('WorkMode') && [PortWorkMode.Copy, PortWorkMode.BackUp].every((one) => workModes.includes(one)),
      workModes,
      ...(record && {
        fiberId: record.fiberPortId,
        connectorId: record.fiberPortIdObj.connectorId,
        state: record.state,
        values: { loopSwitch: record.loopSwitch, workMode: record.workMode },
      }),
    };
  });
  return { fiberConfs, fiberMixed: fiberConfs.some(({ state }) => state === FiberState.mix), disabledSetting: false };
}

export const useFiberPortConfigs = (device?: Device, description?: Description, slotId = ANY_SLOT, modelId?: number) =>
  useMemo(() => getFiberPortConfigs(device, description, slotId, modelId), [device, description, slotId, modelId]);
