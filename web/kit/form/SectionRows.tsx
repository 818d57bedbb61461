import { FieldRows } from './FieldRows';
import type { Section } from './section';
import { useSection } from './useSection';

interface SectionRowsProps<Thing, Value> {
  section: Section<Thing, Value>;
  things: readonly Thing[];
}

/** The rows of a section without its header, for use inside another section. */
export const SectionRows = <Thing, Value>({ section, things }: SectionRowsProps<Thing, Value>) => (
  <FieldRows rows={useSection(section, things).rows} />
);
