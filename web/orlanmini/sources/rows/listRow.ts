/** A row of a source list. Its height is known before it is drawn, so that a long list knows where each row stands. */
export interface ListRow {
  /** The key of the row, which no other row of the list has. The first number in it is that of its group. */
  rowKey: string;
  groupId: number;
  /** Whether what is inside is shown. Absent when there is nothing inside. */
  isOpen?: boolean;
  height: number;
  /** The empty space above the row, which its height does not count. */
  gapBefore: number;
}

export const totalHeightOf = ({ height, gapBefore }: ListRow): number => gapBefore + height;
