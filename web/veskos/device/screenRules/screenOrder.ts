import { ScreenType } from '../../foundation/enums/screen';

export interface OrderedScreen {
  /** When the screen was created. 0 counts as not set. */
  createTime?: number;
  screenIdObj?: { id?: number; type?: ScreenType };
  screenId?: number;
  id?: number | string;
  type?: ScreenType;
}

export function screenOrderId({ screenIdObj, screenId, id }: OrderedScreen, usesIdRecord = false): number {
  const ownId = (usesIdRecord ? screenIdObj?.id : undefined) ?? screenId ?? id;
  return typeof ownId === 'number' ? ownId : Number.parseInt(ownId ?? '', 10) || 0;
}

/** The types that come after the screens that show layers. */
const LAST_TYPES = [ScreenType.null, ScreenType.LED, ScreenType.MVR];

const getType = ({ screenIdObj, type }: OrderedScreen) => screenIdObj?.type ?? type ?? ScreenType.normal;

/**
 * Sorts screens by type, those of a type by age, and screens of the same age by id. With `auxById` the AUX screens are
 * sorted by id first, which is the order of their connectors.
 */
export function compareScreens(a: OrderedScreen, b: OrderedScreen, auxById = false): number {
  const byType = LAST_TYPES.indexOf(getType(a)) - LAST_TYPES.indexOf(getType(b));
  if (byType !== 0) return byType;
  const isIdFirst = auxById && getType(a) === ScreenType.AUX;
  const byId = screenOrderId(a, isIdFirst) - screenOrderId(b, isIdFirst);
  const byAge = a.createTime && b.createTime ? a.createTime - b.createTime : 0;
  return isIdFirst ? byId || byAge : byAge || byId;
}
