import { FieldRow } from './FieldRow';
import type { Section } from './section';
import { useSection } from './useSection';

interface SectionRowsProps<Thing, Value> {
  section: Section<Thing, Value>;
  things: readonly Thing[];
}

/** The rows of a section without its header, for a section that stands inside another one. */
export function SectionRows<Thing, Value>({ section, things }: SectionRowsProps<Thing, Value>) {
  return useSection(section, things).rows.map((row) => <FieldRow key={row.state.unique} {...row} />);
}
