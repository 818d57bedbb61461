/** The object behind a numeric enumeration: members to numbers, and numbers back to member names. */
type NumericEnum = Readonly<Record<number, string>>;

/**
 * Gives the name of the member with this number. Unlike `Enum[value]` it gives nothing for unlisted numbers, which
 * devices may report, and never mistakes a text for a number.
 */
export function memberName<Enum extends NumericEnum>(enumeration: Enum, value: unknown) {
  return (typeof value === 'number' ? enumeration[value] : undefined) as Extract<keyof Enum, string> | undefined;
}

export function isMember<Enum extends NumericEnum>(
  enumeration: Enum,
  value: unknown,
): value is Enum[Extract<keyof Enum, string>] {
  return memberName(enumeration, value) !== undefined;
}
