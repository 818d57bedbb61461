import { CommandCategory } from '../../../web/veskos/foundation/enums/keyArea';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import type { KeyPositionBinding } from '../../../web/veskos/foundation/types/deskConfig';
import { getHabit } from './configs';
import type { Desk } from './sections';

/** The keys that a request is about. */
export interface KeyRange {
  habitId: number;
  projectId: string;
  areaType: CommandCategory;
}

export interface BusinessObject {
  id: string | number;
  originId?: string;
  /** The type of the source, where the object is one. */
  type?: number;
  expandField?: string;
}

const PRESET_DETAIL_TYPE = 1;

/** Which type of source lies on the keys of an area. All of these areas hold bindings of the type `input`. */
const SOURCE_TYPE_OF_AREA: Partial<Record<CommandCategory, LayerSourceType>> = {
  [CommandCategory.input]: LayerSourceType.input,
  [CommandCategory.screenPgm]: LayerSourceType.PGM,
  [CommandCategory.galleryBkg]: LayerSourceType.BKG,
  [CommandCategory.logo]: LayerSourceType.Logo,
  [CommandCategory.bkg]: LayerSourceType.bkgPicture,
};

/** The types of sources that share one tab of the desk. Every other type has a tab, and so keys, of its own. */
const INPUT_TAB_TYPES: number[] = [LayerSourceType.input, LayerSourceType.crop, LayerSourceType.IPCSplice];

/** Puts an object on one more key. Whatever lay there leaves that key. */
export function bindKey(desk: Desk, range: KeyRange, object: BusinessObject, keyPosition: number): void {
  const binding = toBinding(range, object);
  const held = desk.keyPositions.find((other) => isSameObject(other, binding))?.positions ?? [];
  if (range.areaType === CommandCategory.galleryBkg) freeOfPictures(desk, binding, keyPosition);
  storeBinding(desk, { ...binding, positions: [...new Set([...held, keyPosition])] });
}

/** Takes the pictures off a key. Only small desks have keys for the gallery, and some show logos there too. */
function freeOfPictures(desk: Desk, binding: KeyPositionBinding, keyPosition: number): void {
  desk.keyPositions = desk.keyPositions.flatMap((other) => {
    const isPicture = [LayerSourceType.BKG, LayerSourceType.Logo].includes(other.businessDetailType);
    if (!isPicture || !isInSameArea(other, binding) || other.originId !== binding.originId) return other;
    return withoutKey(other, keyPosition);
  });
}

/** The binding without one key. An object that loses its last key has no binding any more. */
function withoutKey(binding: KeyPositionBinding, keyPosition: number): KeyPositionBinding[] {
  const positions = binding.positions?.filter((position) => position !== keyPosition) ?? [];
  return positions.length > 0 ? [{ ...binding, positions }] : [];
}

/** Stores an object's binding. Other objects lose these keys, and an object without keys has no binding any more. */
export function storeBinding(desk: Desk, binding: KeyPositionBinding): void {
  getHabit(desk, binding.habitId);
  const others = desk.keyPositions.flatMap((other) => {
    if (isSameObject(other, binding)) return [];
    if (!sharesKeys(other, binding) || !other.positions?.length) return other;
    const positions = other.positions.filter((position) => !binding.positions?.includes(position));
    return positions.length > 0 ? { ...other, positions } : [];
  });
  desk.keyPositions = [...others, binding];
}

/** Frees this one key. The object keeps its others. */
export function unbindKey(desk: Desk, range: KeyRange, object: BusinessObject, keyPosition: number): void {
  getHabit(desk, range.habitId);
  const isNamed = createNameTest(range, object);
  desk.keyPositions = desk.keyPositions.flatMap((binding) =>
    isNamed(binding) ? withoutKey(binding, keyPosition) : binding,
  );
}

/** Frees every key of the object. */
export function unbindKeys(desk: Desk, range: KeyRange, object: BusinessObject): void {
  getHabit(desk, range.habitId);
  const isNamed = createNameTest(range, object);
  desk.keyPositions = desk.keyPositions.filter((binding) => !isNamed(binding));
}

/** Tells which bindings a request means. Only the ids of layers and sources repeat, so only these need their origin. */
function createNameTest(range: KeyRange, object: BusinessObject): (binding: KeyPositionBinding) => boolean {
  const named = toBinding(range, object);
  const isSource = named.businessType === CommandCategory.input;
  const needsOrigin = isSource || named.businessType === CommandCategory.layer;
  return (binding) =>
    isInSameArea(binding, named) &&
    binding.businessId === named.businessId &&
    (!needsOrigin || !named.originId || binding.originId === named.originId) &&
    (!isSource || object.type === undefined || binding.businessDetailType === object.type);
}

function toBinding({ habitId, projectId, areaType }: KeyRange, object: BusinessObject): KeyPositionBinding {
  const { id, originId = '', type, expandField = originId } = object;
  const sourceType = SOURCE_TYPE_OF_AREA[areaType];
  const kind =
    sourceType === undefined
      ? { businessType: areaType, businessDetailType: areaType === CommandCategory.preset ? PRESET_DETAIL_TYPE : 0 }
      : { businessType: CommandCategory.input, businessDetailType: type ?? sourceType };
  return { businessId: String(id), ...kind, positions: [], habitId, originId, projectId, hide: OnOff.off, expandField };
}

const isInSameArea = (a: KeyPositionBinding, b: KeyPositionBinding) =>
  a.habitId === b.habitId && a.projectId === b.projectId && a.businessType === b.businessType;

const getTab = ({ businessDetailType: type }: KeyPositionBinding) =>
  INPUT_TAB_TYPES.includes(type) ? LayerSourceType.input : type;

const sharesKeys = (a: KeyPositionBinding, b: KeyPositionBinding) =>
  isInSameArea(a, b) && a.originId === b.originId && getTab(a) === getTab(b);

const isSameObject = (a: KeyPositionBinding, b: KeyPositionBinding) =>
  sharesKeys(a, b) && a.businessId === b.businessId && a.businessDetailType === b.businessDetailType;
