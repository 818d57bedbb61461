import { ModelDisplayName as ConsoleDisplayNames } from '../../veskos/foundation/enums/device';
import { ModelId } from './enums';

type Unbordered = 'Zarn6' | 'Gusk' | 'OrlanMini';
const UNBORDERED: readonly string[] = ['Zarn6', 'Gusk', 'OrlanMini'] satisfies Unbordered[];

/** The models whose border styles the page knows, by name. All the others are offered no border. */
export const ModelName = Object.fromEntries(
  Object.entries(ModelId).filter(([name, id]) => typeof id === 'number' && !UNBORDERED.includes(name)),
) as Omit<typeof ModelId, Unbordered>;

const { OrlanMini: _, ...switcherNames } = ConsoleDisplayNames;

/** What the operator reads for a model. The small desk itself is not among them: this page is about nothing else. */
export const ModelDisplayName: Readonly<Partial<Record<keyof typeof ModelId, string>>> = switcherNames;
