import { useState } from 'react';
import { MIXED_VALUE_TEXT } from '../../locale/mixedValueText';

interface Selection<Value> {
  value?: Value;
  defaultValue?: Value;
  mixed: boolean;
  /** What is shown while the values differ. The selects take an entry wherever they take a value. */
  mixedValue: typeof MIXED_ENTRY | (typeof MIXED_ENTRY)[] | null;
}

export const MIXED_ENTRY = { value: 'Config_Mixed', key: 'Config_Mixed', label: MIXED_VALUE_TEXT };

export const isMixedEntry = (item: unknown): boolean =>
  (typeof item === 'object' && item !== null && 'value' in item ? item.value : item) === MIXED_ENTRY.value;

/** Gives what a select shows: "Mixed" until the operator chooses, else the given value, else the last choice. */
export function useMixedSelection<Value>({ value, defaultValue, mixed, mixedValue }: Selection<Value>) {
  const [own, setOwn] = useState({ given: value, chosen: value ?? defaultValue });
  if (!areBothGivenOrAbsent(own.given, value)) setOwn({ given: value, chosen: value });
  const [isAnswered, setAnswered] = useState(false);
  if (isAnswered && !mixed) setAnswered(false);

  const isMixed = mixed && !isAnswered;
  const current = value === undefined ? own.chosen : value;
  return {
    isMixed,
    shown: isMixed ? (mixedValue as Value) : current,
    /** Notes what the operator chose and returns it without the mixed entry. */
    choose(choice: Value): Value {
      const chosen = Array.isArray(choice) ? (choice.filter((item) => !isMixedEntry(item)) as Value) : choice;
      setOwn({ given: value, chosen });
      setAnswered(mixed);
      return chosen;
    },
  };
}

/** Whether no value has come or gone. Only that matters, since the last choice counts while no value is given. */
const areBothGivenOrAbsent = (one: unknown, other: unknown) => (one === undefined) === (other === undefined);
