import { useMemo } from 'react';
import { type SyncedList, useListViewportSync } from '../list/useListViewportSync';
import type { SourceDisplay } from '../model/records';
import type { DoubleRowListRow } from '../rows/doubleRowRows';

export interface SyncedDoubleRow
  extends Pick<SyncedList<DoubleRowListRow>, 'root' | 'scroller' | 'rows' | 'onSyncViewport'> {
  expandedGroupIds: readonly number[];
  /** The sources whose crops are open. */
  expandedUnitKeys: readonly string[];
  columns: number;
  sourceDisplay: SourceDisplay;
  leafStructureSig: string;
  /** Whether only scrolling is reported, as it is while many groups open one after another. */
  suppressExpandViewportSync?: boolean;
}

export const getRowKey = ({ rowKey }: DoubleRowListRow) => rowKey;

/** Tells the controller what of the list with two columns is on the screen. */
export function useDoubleRowViewportSync(list: SyncedDoubleRow): void {
  const { expandedGroupIds, expandedUnitKeys, columns, sourceDisplay, leafStructureSig, ...synced } = list;
  const { suppressExpandViewportSync = false, ...rest } = synced;
  const opened = useMemo(() => ({ expandedGroupIds, expandedUnitKeys }), [expandedGroupIds, expandedUnitKeys]);
  useListViewportSync({
    ...rest,
    getRowKey,
    look: { ...opened, columns, sourceDisplay },
    structureSig: `${columns}/${sourceDisplay}/${leafStructureSig}`,
    changeMark: suppressExpandViewportSync ? undefined : opened,
  });
}
