export type Setters<Fields, Key extends keyof Fields & string> = {
  [Field in Key as `set${Capitalize<Field>}`]: (value: Fields[Field]) => void;
};

/** Makes a function such as `setName` for each of these names. */
export const createSetters = <Fields, Key extends keyof Fields & string>(
  set: (fields: Partial<Fields>) => void,
  keys: readonly Key[],
) =>
  Object.fromEntries(
    keys.map((key) => [
      `set${key.charAt(0).toUpperCase()}${key.slice(1)}`,
      (value: unknown) => set({ [key]: value } as Partial<Fields>),
    ]),
  ) as Setters<Fields, Key>;
