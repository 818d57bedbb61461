// A Mac can feed a wide picture into two inputs, one half each. Inputs with the same mosaic group are joined.
import { isEqual } from '../../../common/isEqual';
import type { DraftSection } from '../../../kit/form/useDraft';
import { toast } from '../../../kit/toast/toast';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { postInterfaceMosaic } from '../../api/endpoints/interfaceSources';
import { getPlaceOnCard } from '../../device/connectors/cardConnectors';
import { confirmInterface } from '../../device/connectors/confirmInterface';
import { getInterfaceThumbSize } from '../../device/connectors/interfaceState';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { nameConnector } from '../../device/timing/connectorLabel';
import { OnOff } from '../../foundation/enums/screen';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { InterfaceMosaic, InterfaceRecord } from '../../foundation/types/interface';
import { mayReplacePicture } from '../sources/inputsOnAir';

export enum MacMosaicPosition {
  none = 0,
  left = 1,
  right = 2,
}

export const NO_GROUP = 0;
const MOSAIC_GROUP_COUNT = 16;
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

const listGroupUsers = (interfaces: readonly InterfaceRecord[], group: number) =>
  group === NO_GROUP ? [] : interfaces.filter(({ interfaceMacMosaic }) => interfaceMacMosaic?.mosaicGroup === group);

/** Names an input as it is printed on its device, or by its place where the device does not tell. */
export function inputDisplayName(
  sn: string,
  { interfaceId, interfaceIdObj, modelId }: Pick<InterfaceRecord, 'interfaceId' | 'interfaceIdObj' | 'modelId'>,
): string {
  const { slotId, connectorId } = interfaceIdObj;
  return nameConnector(sn, interfaceId).trim() || `IN ${slotId + 1}-${getPlaceOnCard(connectorId, modelId)}`;
}

/** Whether a group has all of its inputs, and takes no further one. */
const isGroupFull = (others: readonly InterfaceRecord[]) => others.length >= INPUTS_PER_GROUP;

const toIdentity = ({ presetTiming: { horizontal, vertical, hBlank }, auxiliaryInfo }: InterfaceRecord) => ({
  horizontal,
  vertical,
  hBlank,
  type: auxiliaryInfo.connectorInfo.type,
});

/** Whether two inputs can be joined. Only halves of the same kind fit together. */
const canJoin = (a: InterfaceRecord, b: InterfaceRecord) => isEqual(toIdentity(a), toIdentity(b));

function toMosaicRequest(record: DeviceInterface, { position, mosaicGroup }: MacMosaicChoice): InterfaceMosaic {
  const { width, height } = getInterfaceThumbSize(record);
  const isRight = position === MacMosaicPosition.right;
  return {
    interfaceId: record.interfaceId,
    row: 1,
    column: 2,
    index: Number(isRight),
    enable: position === MacMosaicPosition.none ? OnOff.off : OnOff.on,
    position: { x: isRight ? width : 0, y: 0, width, height },
    mosaicGroup,
  };
}

const POSITIONS = [
  { value: MacMosaicPosition.none, labelId: 'edid-Mac-mosaic-option-none' },
  { value: MacMosaicPosition.left, labelId: 'edid-Mac-mosaic-option-left' },
  { value: MacMosaicPosition.right, labelId: 'edid-Mac-mosaic-option-right' },
] as const satisfies readonly { value: number; labelId: MessageId }[];

export function createMosaicSection(
  { sn, interfaceId }: Pick<DeviceInterface, 'sn' | 'interfaceId'>,
  obstacle: MessageId | undefined,
): DraftSection<MacMosaicChoice> {
  const listOthers = (group: number) =>
    listGroupUsers(readDeviceInterfaceList(sn), group).filter((one) => one.interfaceId !== interfaceId);
  const toOption = (group: number) => {
    const users = listGroupUsers(readDeviceInterfaceList(sn), group).map((one) => inputDisplayName(sn, one));
    return { value: group, labelId: [group, users.join('、')].filter(Boolean).join(' · ') };
  };
  return {
    titleId: 'edid-Mac-mosaic',
    fields: [
      {
        kind: 'select',
        path: 'position',
        labelId: 'edid-Mac-mosaic',
        findObstacle: () => obstacle,
        options: () => POSITIONS,
        complete: (next) => (next.position === MacMosaicPosition.none ? { ...next, mosaicGroup: NO_GROUP } : next),
      },
      {
        kind: 'select',
        path: 'mosaicGroup',
        labelId: 'edid-Mac-mosaic-group',
        findObstacle: ({ position }) =>
          obstacle ?? (position === MacMosaicPosition.none ? 'edid-Mac-mosaic-tips' : undefined),
        options: () => [
          { value: NO_GROUP, labelId: 'edid-Mac-mosaic-option-none' },
          ...Array.from({ length: MOSAIC_GROUP_COUNT }, (_, at) => toOption(at + 1)),
        ],
        complete(next, { value: before }) {
          if (next.mosaicGroup === NO_GROUP) return { ...next, position: MacMosaicPosition.none };
          const others = listOthers(next.mosaicGroup);
          if (!isGroupFull(others)) return next;
          tellGroupFull(sn, next.mosaicGroup, others);
          return before;
        },
      },
    ],
  };
}

function tellGroupFull(sn: string, group: number, others: readonly InterfaceRecord[]): void {
  const [inputNameA = '', inputNameB = ''] = others.map((one) => inputDisplayName(sn, one));
  toast.error(formatMessage({ id: 'mac-mosaic-fail' }, { mosaicValue: group, inputNameA, inputNameB }));
}

/** Lists the inputs whose pictures change with this one: those of the group that it leaves, and of the one it joins. */
function listAffected(record: DeviceInterface, { mosaicGroup }: MacMosaicChoice): DeviceInterface[] {
  const { sn, interfaceId, interfaceMacMosaic } = record;
  const groups = new Set([toMosaicChoice(interfaceMacMosaic).mosaicGroup, mosaicGroup]);
  const interfaces = readDeviceInterfaceList(sn);
  const partners = [...groups].flatMap((group) => listGroupUsers(interfaces, group));
  return [record, ...partners.filter((one) => one.interfaceId !== interfaceId).map((one) => ({ ...one, sn }))];
}

/** Whether an input can join a group. If not, the operator is told why. */
function fitsGroup(record: DeviceInterface, { mosaicGroup }: MacMosaicChoice): boolean {
  const { sn, interfaceId } = record;
  const others = listGroupUsers(readDeviceInterfaceList(sn), mosaicGroup).filter(
    (one) => one.interfaceId !== interfaceId,
  );
  if (isGroupFull(others)) {
    tellGroupFull(sn, mosaicGroup, others);
    return false;
  }
  const misfit = others.find((other) => !canJoin(record, other));
  if (misfit) toast.error(formatMessage({ id: 'mac-mosaic-apply-fail' }, { inputName: inputDisplayName(sn, misfit) }));
  return !misfit;
}

/** Sends the choice, after a question if the audience sees the change. True when the device has taken it. */
export async function applyMosaic(record: DeviceInterface, choice: MacMosaicChoice): Promise<boolean> {
  const { sn, interfaceId } = record;
  if (!fitsGroup(record, choice)) return false;
  if (!(await mayReplacePicture('edid-Mac-mosaic', listAffected(record, choice)))) return false;
  // Someone else may have taken the last place while the question was open.
  if (!fitsGroup(record, choice)) return false;
  const request = postInterfaceMosaic(toMosaicRequest(record, choice) as never, { sn });
  const failure = await confirmInterface({ sn, id: interfaceId }, request, ({ interfaceMacMosaic }) =>
    isEqual(toMosaicChoice(interfaceMacMosaic), choice),
  );
  if (failure) tellRefusal(sn, failure);
  return !failure;
}
