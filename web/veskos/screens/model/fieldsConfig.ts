import { isRecord } from '../../../common/isRecord';

/** What a form offers for one field. */
export interface FieldConfig {
  /** The element of the device's description that narrows the field. Without one the field stays as it is. */
  xmlField?: string;
  isSupport?: boolean;
  min?: number;
  max?: number;
  options?: readonly { value: unknown; label?: unknown }[];
}

export type FieldsConfig = Readonly<Record<string, FieldConfig>>;

/** Narrows the fields to what one device says of them. */
export const mergeXmlFieldsConfig = (node: unknown, config: FieldsConfig): FieldsConfig =>
  Object.fromEntries(Object.entries(config).map(([name, field]) => [name, narrow(field, node)]));

function narrow(field: FieldConfig, node: unknown): FieldConfig {
  if (!field.xmlField) return field;
  const found = isRecord(node) ? node[field.xmlField] : undefined;
  const { Support, Min, Max, Enum }: Record<string, unknown> = isRecord(found) ? found : {};
  const { isSupport, min, max, options } = field;
  const allowed: readonly unknown[] | undefined = Enum === undefined ? undefined : [Enum].flat();
  const isNumber = (bound: unknown) => typeof bound === 'number';
  return {
    ...field,
    isSupport: isSupport === true || Boolean(Support),
    min: Math.max(Number.MIN_SAFE_INTEGER, ...[min, Min].filter(isNumber)),
    max: Math.min(Number.MAX_SAFE_INTEGER, ...[max, Max].filter(isNumber)),
    options: options
      ? options.filter(({ value }) => allowed?.includes(value) ?? true)
      : allowed?.map((value) => ({ value })),
  };
}
