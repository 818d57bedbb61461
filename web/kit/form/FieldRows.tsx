import { useContext } from 'react';
import { FieldRow } from './FieldRow';
import { BindingMarksContext } from './knobBoard';
import type { Row } from './useSection';

/** The rows of a section. A view without a header to fold draws only these. */
export function FieldRows({ rows }: { rows: readonly Row[] }) {
  const marks = useContext(BindingMarksContext);
  return rows.map((row) => (
    <FieldRow key={row.state.unique} {...row} badge={row.state.isBindable ? marks[row.state.unique] : undefined} />
  ));
}
