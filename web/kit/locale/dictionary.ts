import { fillPlaceholders, type PlaceholderValues } from '../../common/fillPlaceholders';

/** The texts of one language, by message id. */
export type Dictionary = Readonly<Record<string, string>>;

export type FormatMessage = (id: string, values?: PlaceholderValues) => string;

/** Reads one language from a table of texts. It has a row for each id, and null where a language lacks the text. */
export function readColumn(table: Record<string, (string | null)[]>, column: number): Dictionary {
  return Object.fromEntries(
    Object.entries(table).flatMap(([id, texts]) => (typeof texts[column] === 'string' ? [[id, texts[column]]] : [])),
  );
}

/** Makes the function that finds texts, in the first dictionary that has the id. An unknown id is shown as it is. */
export function createFormatter(...dictionaries: Dictionary[]): FormatMessage {
  return (id, values) => {
    const text = dictionaries.find((dictionary) => Object.hasOwn(dictionary, id))?.[id];
    return fillPlaceholders(text ?? id, values);
  };
}
