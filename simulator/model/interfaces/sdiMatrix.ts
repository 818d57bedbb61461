/*
 * Lists what the outputs of the SDI matrix can show and stores what they are set to show. The
 * choices are built anew from the interfaces and screens at each reading, and only the chosen type
 * and id are kept, by interface id. A new setting is checked against the same lists that the
 * reading gives.
 */
import type { Body } from '../../../web/veskos/api/contract/index';
import {
  InterfaceCategory,
  InterfaceType,
  SdiMatrixSourceType as Type,
} from '../../../web/veskos/foundation/enums/interface';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import type { SdiMatrixSource, SdiMatrixSourceGroup } from '../../../web/veskos/foundation/types/sdiMatrix';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import type { Asked } from './changeInterfaces';
import { getCategory } from './lookups';

/**
 * Stands in for an output that has no entry in sdiMatrix yet.
 */
const NOTHING: Pick<SdiMatrixSource, 'sourceType' | 'sourceId'> = { sourceType: Type.Nothing, sourceId: 0 };

const isOutputOfMatrix = (record: InterfaceRecord) =>
  getCategory(record) === InterfaceCategory.AUX && record.type === InterfaceType.SDI_12G;

/** All that the outputs of a device's SDI matrix can show, and what they show now. */
export function readSdiMatrix(device: DeviceState) {
  const { interfaceList, sdiMatrix } = device;
  const list = interfaceList
    .filter(isOutputOfMatrix)
    .map(({ interfaceId }) => ({ interfaceId, ...(sdiMatrix[interfaceId] ?? NOTHING) }));
  return { groups: listGroups(device), list };
}

export function setSdiMatrix({ device, body }: Asked<Body<'POST interface/output-display'>>): void {
  const { groups, list } = readSdiMatrix(device);
  // A group with entries is replaced by them, and an empty group stands for itself. Only Nothing
  // can be empty here, so the pair of Nothing and 0 can be chosen like a source.
  const sources = groups.flatMap((group) => (group.sourceInfo.length > 0 ? group.sourceInfo : group));
  for (const { interfaceId, sourceType, sourceId } of body) {
    if (!list.some((output) => output.interfaceId === interfaceId)) refuse(`${interfaceId} is no output of the matrix`);
    // Type and id must both match, because a screen is offered under the same id as Pvw and as
    // Pgm.
    const isOffered = sources.some((source) => source.sourceType === sourceType && source.sourceId === sourceId);
    if (!isOffered) refuse(`no source ${sourceId} of type ${sourceType}`);
    device.sdiMatrix[interfaceId] = { sourceType, sourceId };
  }
}

function listGroups({ interfaceList, screenList }: DeviceState): SdiMatrixSourceGroup[] {
  // Each entry takes the type of its group, so it can be compared without knowing the group it
  // came from.
  const group = (sourceType: Type, sourceInfo: Omit<SdiMatrixSource, 'sourceType'>[]): SdiMatrixSourceGroup => ({
    sourceId: 0,
    sourceType,
    sourceName: '',
    sourceInfo: sourceInfo.map((source) => ({ ...source, sourceType })),
  });
  // The matrix's own outputs are left out, so none of them can be chosen as a source for another
  // or for itself.
  const interfacesOf = (category: InterfaceCategory) =>
    interfaceList
      .filter((record) => getCategory(record) === category && !isOutputOfMatrix(record))
      .map(({ interfaceId, general }) => ({ sourceId: interfaceId, sourceName: general.name }));
  const screens = screenList.map(({ screenId, name }) => ({ sourceId: screenId, sourceName: name }));
  return [
    group(Type.Nothing, []),
    group(Type.Input, interfacesOf(InterfaceCategory.Input)),
    group(Type.Pvw, screens),
    group(Type.Pgm, screens),
    group(Type.MVR, interfacesOf(InterfaceCategory.MVR)),
    group(Type.Output, interfacesOf(InterfaceCategory.Output)),
    group(Type.AuxOutput, interfacesOf(InterfaceCategory.AUX)),
  ].filter(({ sourceType, sourceInfo }) => sourceType === Type.Nothing || sourceInfo.length > 0);
}
