/**
 * Makes the query of an address, with its question mark, or an empty text. A list repeats its name, a record travels as
 * JSON, and gaps are left out.
 */
export function toQueryString(query: unknown): string {
  if (!query) return '';
  const parameters = new URLSearchParams();
  for (const [name, values] of Object.entries(query)) {
    for (const value of [values].flat()) {
      if (value === undefined || value === null) continue;
      parameters.append(name, typeof value === 'object' ? JSON.stringify(value) : String(value));
    }
  }
  return parameters.size > 0 ? `?${parameters}` : '';
}
