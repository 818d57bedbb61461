import { getLinkedInterfaces } from '../../device/connectors/deviceInputs';
import { withOriginSignal } from '../../device/connectors/withOriginSignal';
import type { ModelId } from '../../foundation/enums/device';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { InterfaceCategory, InterfaceType, type SignalState } from '../../foundation/enums/interface';
import { GenlockSourceKind } from '../../foundation/enums/synchronisation';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { ModelList } from '../../foundation/tables/modelLists';
import type { GenlockInfo } from '../../foundation/types/deviceSettings';
import type { InputSlot } from '../../inputs/sources/inputSlotList';

/** An entry of the choice of a sync source. */
export interface GenlockSourceOption {
  /** A message id, or a text that is none. */
  name: string;
  /** The frame rate of the source, or 0. */
  refresh: number;
  value: string;
  type: GenlockSourceKind;
  disabled: boolean;
  /** The name of the group that an input is in. This and the next fields are only for inputs. */
  groupName?: string;
  status?: SignalState;
  /** The short name of the slot of an input, as it is printed on the device. */
  slotName?: string;
}

interface Question {
  genlockConfig: { optionList: readonly { name: string; val: GenlockSourceKind }[] };
  deviceInfo: { sn: string; modelId: ModelId; genlockInfo?: GenlockInfo };
  /** Whether the device does not let its inputs and its external sources be chosen now. */
  interfaceDisabled?: boolean;
  sourceList: readonly InputSlot[];
}

/** The message id of the heading over the inputs that other devices share with this one. */
export const SIGNAL_GROUP_NAME = 'device.source.global';
/** The mark before the names of those inputs. */
const SIGNAL_GROUP_MARK = '[G] ';
const INTERFACE_PREFIX = 'interface-';

export const withoutGroupMark = (name: string) => name.replace(/^\[G\]\s*/, '');

/** The rates to which a device can lock, in hundredths of a hertz. */
export const SYNC_FRAME_RATES = [2398, 2400, 2500, 2997, 3000, 4795, 4800, 5000, 5994, 6000] as const;
const HIGHEST_SYNC_RATE = Math.max(...SYNC_FRAME_RATES);

const MODELS_WITHOUT_GENLOCK_INPUT: ModelList = [];

/** Whether an input has no beat of its own, because the device makes its picture itself. */
const isExcludedSyncInput = ({ auxiliaryInfo }: InputSlot) =>
  [InterfaceType.InterSource, InterfaceType.MosaicSource].includes(auxiliaryInfo.connectorInfo.type);

/** Lists the inputs that other devices share with this one. */
const getSignalGroupSources = (sn: string) =>
  readDeviceXml(sn)?.supports('Features.Link') ? getLinkedInterfaces(sn).map(withOriginSignal) : [];

export const toInterfaceValue = (interfaceId: number) => `${INTERFACE_PREFIX}${interfaceId}`;

/** Reads the chosen value back. */
export function fromSourceValue(value: string): { type: GenlockSourceKind; interfaceId?: number } {
  return value.startsWith(INTERFACE_PREFIX)
    ? { type: GenlockSourceKind.interface, interfaceId: Number(value.slice(INTERFACE_PREFIX.length)) }
    : { type: Number(value) };
}

/** Lists what a device can take its beat from, in the order of its model's table. */
export function buildGenlockSourceOptions(question: Question): GenlockSourceOption[] {
  const { genlockConfig, deviceInfo, interfaceDisabled = false, sourceList } = question;
  const { genlockInfo, modelId, sn } = deviceInfo;
  const { genlock, interface: input, internalFrame } = GenlockSourceKind;

  const toOption = (record: Pick<InputSlot, 'interfaceId' | 'state' | 'actualThumbTiming'>) => ({
    refresh: record.actualThumbTiming?.frame ?? 0,
    value: toInterfaceValue(record.interfaceId),
    type: input,
    status: record.state,
    disabled: interfaceDisabled,
  });

  return genlockConfig.optionList.flatMap(({ name, val }): GenlockSourceOption[] => {
    if (val === input) {
      const shared = getSignalGroupSources(sn).map((source) => ({
        ...toOption(source),
        name: `${SIGNAL_GROUP_MARK}${source.general.name}`,
        groupName: SIGNAL_GROUP_NAME,
      }));
      const own = sourceList
        .filter(({ auxiliaryInfo: { connectorInfo } }) => {
          const { interfaceType, workMode } = connectorInfo;
          return interfaceType === InterfaceCategory.Input && workMode === ConnectorBackupRole.main;
        })
        .filter((slot) => !isExcludedSyncInput(slot))
        .map((slot) => ({
          ...toOption(slot),
          name: slot.general.name,
          groupName: slot.sourceGroupName,
          slotName: slot.slotName,
          disabled: interfaceDisabled || Boolean(slot.sourceDisabled),
        }));
      return [...shared, ...own];
    }
    if (val === genlock && MODELS_WITHOUT_GENLOCK_INPUT.includes(modelId)) return [];
    const isTooFast = (genlockInfo?.genlock.frame ?? 0) > HIGHEST_SYNC_RATE;
    return [
      {
        name,
        refresh: genlockInfo?.extGenlock.frame ?? 0,
        value: String(val),
        type: val,
        disabled: val === internalFrame ? isTooFast : interfaceDisabled,
      },
    ];
  });
}

/** Sorts the inputs among the options by the name of their group. */
export function groupSourceOptions(options: readonly GenlockSourceOption[]): Map<string, GenlockSourceOption[]> {
  const groups = new Map<string, GenlockSourceOption[]>();
  for (const option of options) {
    if (option.groupName === undefined) continue;
    groups.set(option.groupName, [...(groups.get(option.groupName) ?? []), option]);
  }
  return groups;
}
