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

/** What a device says of one field. */
interface DescribedField {
  Support?: unknown;
  Min?: unknown;
  Max?: unknown;
  Value?: unknown;
  Enum?: unknown;
  Coefficient?: unknown;
}

/** Narrows the fields to what one device says of them. */
export const mergeXmlFieldsConfig = (node: unknown, config: FieldsConfig): FieldsConfig =>
  Object.fromEntries(Object.entries(config).map(([name, field]) => [name, narrow(field, node)]));

function narrow(field: FieldConfig, node: unknown): FieldConfig {
  if (!field.xmlField) return field;
  const found = isRecord(node) ? node[field.xmlField] : undefined;
  const child: DescribedField = isRecord(found) ? found : {};
  const { isSupport, min, max, default: ownDefault, options, ...rest } = field;
  const listed = child.Enum;
  const allowed: readonly unknown[] | undefined = listed === undefined || Array.isArray(listed) ? listed : [listed];
  const bounds = (own: number | undefined, name: 'Min' | 'Max') =>
    [own, child[name]].filter((bound) => typeof bound === 'number');
  const lower = bounds(min, 'Min');
  const upper = bounds(max, 'Max');
  return {
    ...Object.fromEntries(
      Object.entries(rest).map(([name, member]) => [name, isRecord(member) ? narrow(member, child) : member]),
    ),
    coefficient: child.Coefficient,
    default: ownDefault ?? child.Value,
    isSupport: isSupport === true || Boolean(child.Support),
    min: lower.length > 0 ? Math.max(...lower) : Number.MIN_SAFE_INTEGER,
    max: upper.length > 0 ? Math.min(...upper) : Number.MAX_SAFE_INTEGER,
    options: options
      ? options.filter(({ value }) => allowed?.includes(value) ?? true)
      : allowed?.map((value) => ({ value })),
  };
}
