import { ScreenGroupKind } from '../enums/screen';

interface ScreenGroup<Id> {
  key: ScreenGroupKind;
  list: readonly { id: Id }[];
}

/** The operator's order of the screen list, in the form in which it is stored. */
export interface ScreenGroupOrder<Id = string> {
  groupOrder: string[];
  normalOrder: Id[];
  superOrder: Id[];
}

export function buildScreenGroupOrder<Id>(groups: readonly ScreenGroup<Id>[]): ScreenGroupOrder<Id> {
  const idsOf = (kind: ScreenGroupKind) =>
    groups.filter(({ key }) => key === kind).flatMap(({ list }) => list.map(({ id }) => id));
  return {
    groupOrder: groups.map(({ key }) => `${ScreenGroupKind[key]}_screen`),
    normalOrder: idsOf(ScreenGroupKind.normal),
    superOrder: idsOf(ScreenGroupKind.super),
  };
}
