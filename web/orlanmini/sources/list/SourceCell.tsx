import { memo, type ReactNode, useCallback, useMemo } from 'react';
import { SourceViewMode } from '../../model/enums';
import type { SignalRecord } from '../model/records';
import { markSourceDisabled, type SignalMenuSlot, signalMenuOptions } from '../model/signalRecords';
import { isCropSignal, joinSourceKey } from '../model/sourceKeys';
import { type SourceCardOptions, SourceRowCard } from './SourceRowCard';
import { selectSource } from './sourceSelection';

/** What every list hands on to the cells of its sources. */
export interface SourceCellOptions extends SourceCardOptions {
  /** Makes the menu of a source. Without it no source has one. */
  signalMenuSlot?: SignalMenuSlot<ReactNode>;
  inputSourceListDisabled?: boolean;
  /** Called with a source that the operator has chosen. Its function stays the same too. */
  onSignalSelect?(signal: SignalRecord): void;
  /** Follows a press on a source that can be dragged. Its function stays the same, or all rows are drawn anew. */
  onSignalPress?(press: PointerEvent, signal: SignalRecord): void;
}

export interface SourceCellProps extends SourceCellOptions {
  className?: string;
  signal: SignalRecord;
  groupId: number;
  isListDisplay: boolean;
  /** Whether the source stays in this list, while others can be dragged out of it. */
  dragForbidden?: boolean;
}

/** The card of a source or crop in a list, with all that the operator can do with it there. */
export const SourceCell = memo(function SourceCell(props: SourceCellProps) {
  const { className, signal: given, groupId, isListDisplay, ...options } = props;
  const { inputSourceListDisabled, onSignalSelect, onSignalPress, signalMenuSlot, ...card } = options;
  const signal = useMemo(() => markSourceDisabled(given, inputSourceListDisabled), [given, inputSourceListDisabled]);

  const choose = useCallback(() => {
    if (signal.sourceDisabled) return;
    selectSource(signal, groupId);
    onSignalSelect?.(signal);
  }, [signal, groupId, onSignalSelect]);

  const isCrop = isCropSignal(signal);
  const sourceKey = isCrop ? undefined : joinSourceKey(signal.interfaceId, signal.sourceType);
  return (
    <div
      className={className}
      data-islg-group-id={groupId}
      data-islg-source-key={sourceKey}
      onPointerDown={({ currentTarget, target, nativeEvent }) => {
        // React also reports here what happens on the menu of the source, elsewhere in the page.
        const isOwn = target instanceof Node && currentTarget.contains(target);
        if (isOwn && !signal.sourceDisabled && !props.dragForbidden) onSignalPress?.(nativeEvent, signal);
      }}
    >
      <SourceRowCard
        {...card}
        {...signalMenuOptions(isCrop, signalMenuSlot, signal, groupId)}
        signal={signal}
        groupId={groupId}
        variant={isCrop ? 'crop' : 'input'}
        type={isListDisplay ? SourceViewMode.list : SourceViewMode.preview}
        onClick={choose}
      />
    </div>
  );
});
