import { ModelDisplayName as ConsoleDisplayNames } from '../../veskos/foundation/enums/device';
import { ModelId } from './enums';

type Unbordered = 'Zarn6' | 'Gusk' | 'OrlanMini';
const UNBORDERED: readonly string[] = ['Zarn6', 'Gusk', 'OrlanMini'] satisfies Unbordered[];

/** The models whose border styles the page knows, by name. All the others are offered no border. */
export const ModelName = Object.fromEntries(
  Object.entries(ModelId).filter(([name, id]) => typeof id === 'number' && !UNBORDERED.includes(name)),
) as Omit<typeof ModelId, Unbordered>;

const { OrlanMini: _, ...switcherNames } = ConsoleDisplayNames;

/** The names that the operator reads for models, without the small desk, which this page is about anyway. */
export const ModelDisplayName: Readonly<Partial<Record<keyof typeof ModelId, string>>> = switcherNames;
