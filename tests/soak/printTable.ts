/** Prints a table. The first column stands to the left, and the others to the right. */
export function printTable(rows: readonly (string | number)[][]): void {
  const texts = rows.map((row) =>
    row.map((cell) => (typeof cell === 'number' && !Number.isInteger(cell) ? cell.toFixed(1) : String(cell))),
  );
  const widthOf = (column: number) => Math.max(...texts.map((row) => row[column]?.length ?? 0));
  const lines = texts.map((row) =>
    row.map((text, column) => (column === 0 ? text.padEnd(widthOf(0)) : text.padStart(widthOf(column)))).join('  '),
  );
  console.log(`\n${lines.join('\n')}`);
}
