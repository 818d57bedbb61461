export type PlaceholderValues = Readonly<Record<string, string | number | undefined>>;

/**
 * Replaces every `{name}` that has a value, in one pass over the text. So a name that an operator has typed with braces
 * or dollar signs stays as typed.
 */
export function fillPlaceholders(text: string, values?: PlaceholderValues): string {
  if (!values) return text;
  return text.replace(/\{(\w+)\}/g, (placeholder, name: string) =>
    Object.hasOwn(values, name) ? String(values[name] ?? placeholder) : placeholder,
  );
}
