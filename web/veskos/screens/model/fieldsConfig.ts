import { isRecord } from '../../../common/isRecord';

/** What a form offers for one field. A member that is a record holds further fields. */
export interface FieldConfig {
  /** The element of the device's description that narrows the field. Without one the field stays as it is. */
  xmlField?: string;
  isSupport?: boolean;
  min?: number;
  max?: number;
  default?: unknown;
  options?: readonly { value: unknown; label?: unknown }[];
  coefficient?: unknown;
  [member: string]: unknown;
}

export type FieldsConfig = Readonly<Record<string, FieldConfig>>;

/** Narrows the fields to what one device says of them. */
export const mergeXmlFieldsConfig = (node: unknown, config: FieldsConfig): FieldsConfig =>
  Object.fromEntries(Object.entries(config).map(([name, field]) => [name, narrow(field, node)]));

function narrow(field: FieldConfig, node: unknown): FieldConfig {
  if (!field.xmlField) return field;
  const found = isRecord(node) ? node[field.xmlField] : undefined;
  const child: Record<string, unknown> = isRecord(found) ? found : {};
  const { isSupport, min, max, default: ownDefault, options, ...rest } = field;
  const allowed: readonly unknown[] | undefined = child.Enum === undefined ? undefined : [child.Enum].flat();
  const isNumber = (bound: unknown) => typeof bound === 'number';
  return {
    ...Object.fromEntries(
      Object.entries(rest).map(([name, member]) => [name, isRecord(member) ? narrow(member, child) : member]),
    ),
    coefficient: child.Coefficient,
    default: ownDefault ?? child.Value,
    isSupport: isSupport === true || Boolean(child.Support),
    min: Math.max(Number.MIN_SAFE_INTEGER, ...[min, child.Min].filter(isNumber)),
    max: Math.min(Number.MAX_SAFE_INTEGER, ...[max, child.Max].filter(isNumber)),
    options: options
      ? options.filter(({ value }) => allowed?.includes(value) ?? true)
      : allowed?.map((value) => ({ value })),
  };
}
