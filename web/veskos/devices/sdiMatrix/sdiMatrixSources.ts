// The sources that the outputs of the SDI matrix can show, as the operator chooses among them.
import { compareByPlace } from '../../device/connectors/compareByPlace';
import { canFeedSdiMatrix } from '../../device/connectors/sdiMatrix';
import { SdiMatrixSourceType as Type } from '../../foundation/enums/interface';
import { formatMessage } from '../../foundation/messages/lookup';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { SdiMatrixSource, SdiMatrixSourceGroup } from '../../foundation/types/sdiMatrix';

type Interfaces = readonly InterfaceRecord[] | undefined;
type Groups = readonly SdiMatrixSourceGroup[];

const INPUT_GROUP_ID = -1;

/** The kinds of sources whose ids are those of interfaces. The ids of the others are those of screens and pictures. */
const INTERFACE_TYPES: readonly Type[] = [Type.Input, Type.MVR, Type.Output, Type.AuxOutput, Type.USB];

/** Names a kind of source. An AUX output is called by its own name. */
export function nameSdiMatrixType(type: Type, auxName = ''): string {
  switch (type) {
    case Type.Nothing:
      return formatMessage({ id: 'sdi-matrix-setting-nothing' });
    case Type.Input:
      return formatMessage({ id: 'sdi-matrix-setting-Input' });
    case Type.Picture:
      return formatMessage({ id: 'sdi-matrix-setting-Picture' });
    case Type.Output:
      return formatMessage({ id: 'sdi-matrix-setting-Output' });
    case Type.AuxOutput:
      return formatMessage({ id: 'sdi-matrix-setting-AuxOutput' }, { auxName }).trim();
    case Type.Pvw:
    case Type.Pgm:
      return Type[type].toUpperCase();
    default:
      return Type[type] ?? String(type);
  }
}

export const nameSdiMatrixSource = ({ sourceType, sourceName }: SdiMatrixSource) =>
  sourceType === Type.AuxOutput
    ? nameSdiMatrixType(sourceType, sourceName)
    : sourceName || nameSdiMatrixType(sourceType);

/** Puts the inputs of the device first, in a group of their own. The service lists them only in part. */
export function withInputGroup(groups: Groups, interfaces: Interfaces, title: string): Groups {
  const inputs = (interfaces ?? []).filter(canFeedSdiMatrix).map(
    ({ interfaceId, general, auxiliaryInfo }): SdiMatrixSource => ({
      sourceId: Number(interfaceId),
      sourceType: Type.Input,
      sourceName: general.name || auxiliaryInfo.alias,
    }),
  );
  if (inputs.length === 0) return groups;
  const ids = new Set(inputs.map(({ sourceId }) => sourceId));
  const others = groups.map((group) =>
    group.sourceType === Type.Input
      ? { ...group, sourceInfo: group.sourceInfo.filter(({ sourceId }) => !ids.has(sourceId)) }
      : group,
  );
  return [
    { sourceId: INPUT_GROUP_ID, sourceType: Type.Input, sourceName: title, sourceInfo: inputs },
    // The service's own group of inputs is left out, also when it is empty, as it would then be taken for a source.
    ...others.filter((group, at) => group === groups[at] || group.sourceInfo.length > 0),
  ];
}

/** Sorts the sources of each group by their place on the device. Interfaces that it no longer has are left out. */
export function sortSdiMatrixSources(groups: Groups, interfaces: Interfaces): Groups {
  const places = new Map(
    (interfaces ?? []).toSorted(compareByPlace).map(({ interfaceId }, place) => [Number(interfaceId), place]),
  );
  const placeOf = ({ sourceId }: SdiMatrixSource) => places.get(sourceId) ?? 0;
  return groups.flatMap((group) => {
    if (group.sourceInfo.length === 0) return group;
    const sourceInfo = group.sourceInfo
      .filter(({ sourceId, sourceType }) => !INTERFACE_TYPES.includes(sourceType) || places.has(sourceId))
      .toSorted((a, b) => (INTERFACE_TYPES.includes(a.sourceType) ? placeOf(a) - placeOf(b) : 0));
    return sourceInfo.length > 0 ? { ...group, sourceInfo } : [];
  });
}
