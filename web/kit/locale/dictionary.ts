import { fillPlaceholders, type PlaceholderValues } from '../../common/fillPlaceholders';

/** Message id to text. */
export type Dictionary = Readonly<Record<string, string>>;

export type FormatMessage = (id: string, values?: PlaceholderValues) => string;

/** A table of texts has one row an id and one column a language; null stands where a language lacks the id. */
export function readColumn(table: Record<string, (string | null)[]>, column: number): Dictionary {
  return Object.fromEntries(
    Object.entries(table).flatMap(([id, texts]) => (typeof texts[column] === 'string' ? [[id, texts[column]]] : [])),
  );
}

/** The first dictionary that knows an id gives its text. What none knows is shown as it stands. */
export function createFormatter(...dictionaries: Dictionary[]): FormatMessage {
  return (id, values) => {
    const text = dictionaries.find((dictionary) => Object.hasOwn(dictionary, id))?.[id];
    return fillPlaceholders(text ?? id, values);
  };
}
