import { useEffect, useState } from 'react';
import { isEqual } from '../../../common/isEqual';
import { isRecord } from '../../../common/isRecord';
import { watchFields } from '../../foundation/stores/storeFields';
import { useScreenStore } from '../stores/screenStore';
import { collectMemberScreenInfos } from './memberShares';

/** Says of each field whether the devices of a screen disagree on it. A record has a map of its own. */
export interface MixedMap {
  [field: string]: boolean | MixedMap;
}

/** Compares all records with the first one. Gives nothing when there is none. */
export function buildMixedMap(records: readonly unknown[]): MixedMap | undefined {
  const [reference] = records;
  return reference === undefined
    ? undefined
    : records.map((record) => compareFields(record, reference)).reduce(joinMaps, {});
}

const fieldsOf = (value: unknown) => (isRecord(value) ? value : {});

function compareFields(record: unknown, reference: unknown): MixedMap {
  const [own, other] = [fieldsOf(record), fieldsOf(reference)];
  return Object.fromEntries(
    Object.keys({ ...own, ...other }).flatMap((name) => {
      const values = [own[name], other[name]];
      const entry = values.some(isRecord) ? buildMixedMap(values) : !isEqual(...(values as [unknown, unknown]));
      return entry === undefined ? [] : [[name, entry]];
    }),
  );
}

function joinMaps(map: MixedMap, next: MixedMap): MixedMap {
  const joined = { ...map };
  for (const [name, entry] of Object.entries(next)) {
    const known = joined[name];
    joined[name] = isRecord(known) && isRecord(entry) ? joinMaps(known, entry) : known || entry;
  }
  return joined;
}

export const hasMixedValue = (map: MixedMap | undefined): boolean =>
  Object.values(map ?? {}).some((entry) => (typeof entry === 'boolean' ? entry : hasMixedValue(entry)));

export const isAllUniform = (map: MixedMap | undefined): boolean => !hasMixedValue(map);

interface MixedOptions {
  /** The fields that are compared. Without any, it is the whole record. */
  path?: readonly string[];
  /** Says whether the devices agree again. */
  allNormalFn?(map: MixedMap | undefined): boolean;
}

/** Tells a panel, when it opens, which fields of the current screen differ between its devices, and once they agree. */
export function useMixedScreenInfo(options: MixedOptions, onMixed: (map: MixedMap) => void): void {
  const [first] = useState({ options, onMixed });
  useEffect(() => followMixedFields(first.options, first.onMixed), [first]);
}

function followMixedFields({ path, allNormalFn = isAllUniform }: MixedOptions, onMixed: (map: MixedMap) => void) {
  const { allScreen, currentScreen } = useScreenStore.getState();
  const screen = allScreen.find(({ guid }) => guid === currentScreen?.guid);
  const readMap = () => screen && buildMixedMap(collectMemberScreenInfos(useScreenStore.getState(), screen, path));
  const map = readMap();
  if (!map) return undefined;

  const stop = hasMixedValue(map)
    ? watchFields(useScreenStore, ['normalScreenList', 'superScreenList'], () => {
        const next = readMap();
        if (!allNormalFn(next)) return;
        stop?.();
        onMixed(next ?? {});
      })
    : undefined;
  onMixed(map);
  return stop;
}
