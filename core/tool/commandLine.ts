export type ArgumentRecord = Record<string, string | true>;

/** Reads arguments of the form key=value. A key without a value is true, and a later one replaces an earlier one. */
export function getValue(args?: readonly string[]): ArgumentRecord;
export function getValue(args: readonly string[], key: string): string | true | undefined;
export function getValue(args: readonly string[] = [], key?: string) {
  const values = new Map(
    args.filter(Boolean).map((text): [string, string | true] => {
      const [name = '', value] = text.split('=');
      return [name, value || true];
    }),
  );
  return key === undefined ? Object.fromEntries(values) : values.get(key);
}
