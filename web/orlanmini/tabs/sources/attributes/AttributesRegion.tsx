import type { RegionProps } from '../regionProps';

/** What can be set of the selected layers, or else of the screen. */
export function AttributesRegion(_: RegionProps) {
  return <section className="attributes-region" />;
}
