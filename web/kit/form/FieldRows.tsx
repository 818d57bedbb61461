import { Fragment, type ReactNode, useContext } from 'react';
import { FieldRow } from './FieldRow';
import { BindingMarksContext } from './knobBoard';
import type { Row } from './useSection';

interface FieldRowsProps {
  rows: readonly Row[];
  /** What stands right under single rows, by their unique names. */
  under?: Readonly<Record<string, ReactNode>>;
}

/** The rows of a section. A view without a header to fold draws only these. */
export function FieldRows({ rows, under }: FieldRowsProps) {
  const marks = useContext(BindingMarksContext);
  return rows.map((row) => (
    <Fragment key={row.state.unique}>
      <FieldRow {...row} badge={row.state.isBindable ? marks[row.state.unique] : undefined} />
      {under?.[row.state.unique]}
    </Fragment>
  ));
}
