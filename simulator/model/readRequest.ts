import * as v from 'valibot';
import type { Endpoint } from '../../web/veskos/api/contract/endpoint';
import type { Command } from './command';

/** Reads the query and body for the handler, and says where they first break the endpoint's contract. */
export function readRequest(endpoint: Endpoint, command: Command): { query: unknown; body: unknown; flaw?: string } {
  const query = readQuery(endpoint.query, command.query);
  const { body } = command;
  const flaw =
    findFlaw('query', endpoint.query, query) ??
    findFlaw('body', endpoint.body, body) ??
    findMissingPart(endpoint, command);
  return { query, body, flaw };
}

/** Reads a query, which is all text. Each value is read as the first kind that its field takes. */
function readQuery(schema: v.GenericSchema | undefined, query: URLSearchParams): Record<string, unknown> {
  const inner = schema && 'wrapped' in schema ? schema.wrapped : schema;
  const fields = (inner as { entries?: Record<string, v.GenericSchema> } | undefined)?.entries;
  return Object.fromEntries(
    [...query.keys()].map((name) => {
      const texts = query.getAll(name);
      const numbers = texts.map((text) => (text === '' ? Number.NaN : Number(text)));
      const flag = texts[0] === 'true' || (texts[0] === 'false' ? false : texts[0]);
      const readings = texts.length === 1 ? [numbers[0], texts[0], flag, numbers, texts] : [numbers, texts];
      const field = fields && Object.hasOwn(fields, name) ? fields[name] : undefined;
      return [name, (field && readings.find((reading) => v.is(field, reading))) ?? texts[0]];
    }),
  );
}

function findFlaw(part: string, schema: v.GenericSchema | undefined, value: unknown): string | undefined {
  const [issue] = (schema && v.safeParse(schema, value, { abortEarly: true }).issues) ?? [];
  if (!issue) return undefined;
  // The value itself is left out, because it may be a password.
  return `${[part, v.getDotPath(issue)].filter(Boolean).join('.')} must be ${issue.expected ?? issue.type}`;
}

function findMissingPart({ form: shape }: Endpoint, { form }: Command): string | undefined {
  const missing =
    shape?.fields?.find((name) => form?.fields[name] === undefined) ??
    shape?.files?.find((name) => !form?.files.some(({ field }) => field === name));
  return missing && `the form lacks ${missing}`;
}
