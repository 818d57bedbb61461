import type { FeatureElement } from '../../../kit/form/section';
import type { DeviceXmlReader } from '../utils/xml/readers';

/** The description of a feature that a thing does not have. */
export const UNSUPPORTED: FeatureElement = {
  child: () => undefined,
  number: (name) => (name === 'Support' ? 0 : undefined),
  numbers: () => [],
};

/**
 * Gives the first element at a path. Without a flag of its own it has the flag of the elements around it. What a
 * description leaves out is not supported, while nothing is known of a device without a description.
 */
export function findFeature(description: DeviceXmlReader | null | undefined, path: string): FeatureElement | undefined {
  if (!description) return undefined;
  const element = description.list(path)[0];
  if (!element) return UNSUPPORTED;
  const names = path.split('.');
  const around = names.map((_, count) => names.slice(0, count).join('.') || undefined).reverse();
  return {
    child: (below) => element.child(below),
    numbers: (below) => element.numbers(below),
    number(name) {
      const own = element.number(name);
      if (own !== undefined || name !== 'Support') return own;
      return around.map((place) => description.child(place)?.number('Support')).find((flag) => flag !== undefined);
    },
  };
}
