import { ScreenType } from '../../foundation/enums/screen';

export interface OrderedScreen {
  /** 0 counts as not set. */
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

/**
 * Sorts screens by age, and screens of the same age by id. With `auxById` the AUX screens are sorted by id first, which
 * is the order of their connectors.
 */
export function compareScreens(a: OrderedScreen, b: OrderedScreen, auxById = false): number {
  const isIdFirst = auxById && (a.screenIdObj?.type ?? a.type) === ScreenType.AUX;
  const byId = screenOrderId(a, isIdFirst) - screenOrderId(b, isIdFirst);
  const byAge = a.createTime && b.createTime ? a.createTime - b.createTime : 0;
  return isIdFirst ? byId || byAge : byAge || byId;
}
