/*
 * Looks up interfaces and crops in a device's interface list and sorts interfaces by the category
 * in their connector info. The find functions give undefined when nothing matches, while
 * getInterface and getInput hand such a case to refuse, so their callers go on with a record.
 * Crops have no list of their own: they are gathered from the inputs that hold them.
 */
import { InterfaceCategory } from '../../../web/veskos/foundation/enums/interface';
import { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import type { SourceReference } from '../../../web/veskos/foundation/types/layer';
import { refuse } from '../Refusal';
import type { InterfaceSections } from './sections';

type Wired = Pick<InterfaceSections, 'interfaceList'>;

/**
 * AUX and MVR count as outputs too. An interface of the category Audio is neither input nor
 * output.
 */
const OUTPUT_CATEGORIES = [InterfaceCategory.Output, InterfaceCategory.AUX, InterfaceCategory.MVR];

export const getCategory = (record: InterfaceRecord) => record.auxiliaryInfo.connectorInfo.interfaceType;
export const isInput = (record: InterfaceRecord) => getCategory(record) === InterfaceCategory.Input;
export const isOutput = (record: InterfaceRecord) => OUTPUT_CATEGORIES.includes(getCategory(record));

export const findInterface = ({ interfaceList }: Wired, id: number) =>
  interfaceList.find(({ interfaceId }) => interfaceId === id);

export const getInterface = (device: Wired, id: number) => findInterface(device, id) ?? refuse(`no interface ${id}`);

export function getInput(device: Wired, id: number): InterfaceRecord {
  const record = getInterface(device, id);
  return isInput(record) ? record : refuse(`interface ${id} is no input`);
}

export const listCrops = ({ interfaceList }: Wired) => interfaceList.flatMap(({ crops }) => crops);

export const findCrop = (device: Wired, id: number) => listCrops(device).find(({ cropId }) => cropId === id);

/** The input that a source of the type input, internal or crop shows. */
export function findSourceInput(device: Wired, sourceType: LayerSourceType, sourceId: number) {
  // A crop leads to its input by cropIdObj.sourceId, while the other types use their id as an
  // interface id directly.
  const inputId = sourceType === LayerSourceType.crop ? findCrop(device, sourceId)?.cropIdObj.sourceId : sourceId;
  const record = inputId === undefined ? undefined : findInterface(device, inputId);
  // The type is checked as well, because a source of another type may have the same number as an
  // input.
  return isFromInput(sourceType) && record && isInput(record) ? record : undefined;
}

export const isFromInput = (sourceType: LayerSourceType) =>
  [LayerSourceType.input, LayerSourceType.internal, LayerSourceType.crop].includes(sourceType);

export const isSameSource = (a: SourceReference, b: SourceReference) =>
  a.sourceId === b.sourceId && a.sourceType === b.sourceType;

/** A group of settings that only some connectors have. */
export function getSettings<Field extends keyof InterfaceRecord>(record: InterfaceRecord, field: Field) {
  // Only null and undefined are refused, so a field that holds 0 or false is returned.
  return record[field] ?? refuse(`interface ${record.interfaceId} has no ${field}`);
}
