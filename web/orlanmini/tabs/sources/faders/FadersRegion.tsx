import type { RegionProps } from '../regionProps';

/** The faders that move what the operator has bound to them. */
export function FadersRegion(_: RegionProps) {
  return <section className="faders-region" />;
}
