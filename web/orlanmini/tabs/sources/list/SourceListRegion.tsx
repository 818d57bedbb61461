import type { RegionProps } from '../regionProps';

/** The sources of the switcher, in its own groups and in those of the operator. */
export function SourceListRegion(_: RegionProps) {
  return <section className="source-list-region" />;
}
