/** Gives the new value, or the old one when nothing changes. */
export type Change<Value> = (value: Value) => Value;
