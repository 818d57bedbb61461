import type { FeatureElement } from '../../../kit/form/section';

/**
 * Completes the description of a feature that the device supports. Some devices leave out numbers that all of them have
 * in common. `defaults` holds those by their path.
 */
export function withDefaults(
  top: FeatureElement | undefined,
  defaults: Readonly<Record<string, number>>,
): FeatureElement | undefined {
  if (!top || top.number('Support') === 0) return top;
  const paths = Object.keys(defaults);

  function elementAt(place: string): FeatureElement {
    const join = (below: string) => (place ? `${place}.${below}` : below);
    return {
      child(below) {
        const path = join(below);
        const isThere = top?.child(path) !== undefined || paths.some((known) => known.startsWith(`${path}.`));
        return isThere ? elementAt(path) : undefined;
      },
      numbers: (below) => top?.numbers(join(below)) ?? [],
      number(below) {
        const path = join(below);
        const own = top?.number(path);
        // A limit of 0 would allow nothing, so it counts as missing.
        return own === undefined || (own === 0 && path.endsWith('.Max')) ? (defaults[path] ?? own) : own;
      },
    };
  }
  return elementAt('');
}
