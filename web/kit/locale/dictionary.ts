import { fillPlaceholders, type PlaceholderValues } from '../../common/fillPlaceholders';

/** The texts of one language, by message id. */
export type Dictionary = Readonly<Record<string, string>>;

export type FormatMessage = (id: string, values?: PlaceholderValues) => string;

/** The mark of a fixed text in the tables: others rely on its exact wording. Only those who edit the tables see it. */
const FIXED = '🔒';

/**
 * Reads one language from tables of texts. They have a row for each id, and null where a language lacks the text. Where
 * several tables have an id, the last one counts.
 */
export function readColumn(column: number, ...tables: readonly Record<string, (string | null)[]>[]): Dictionary {
  const dictionary: Record<string, string> = Object.create(null);
  for (const table of tables) {
    for (const [id, texts] of Object.entries(table)) {
      const text = texts[column];
      if (typeof text === 'string') dictionary[id] = text.startsWith(FIXED) ? text.slice(FIXED.length) : text;
    }
  }
  return Object.freeze(dictionary);
}

/** Makes the function that finds texts, in the first dictionary that has the id. An unknown id is shown as it is. */
export function createFormatter(...dictionaries: Dictionary[]): FormatMessage {
  return (id, values) => {
    const text = dictionaries.find((dictionary) => Object.hasOwn(dictionary, id))?.[id];
    return fillPlaceholders(text ?? id, values);
  };
}
