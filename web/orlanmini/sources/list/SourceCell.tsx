import { memo, type ReactNode, type RefObject, useCallback, useMemo } from 'react';
import { SourceViewMode } from '../../model/enums';
import type { SignalDragHandlers } from '../drag/SignalDragBridge';
import type { SignalRecord } from '../model/records';
import { markSourceDisabled, type SignalMenuSlot, signalMenuOptions } from '../model/signalRecords';
import { isCropSignal, joinSourceKey } from '../model/sourceKeys';
import { type SourceCardOptions, SourceRowCard, type SourceRowCardProps } from './SourceRowCard';
import { selectSource } from './sourceSelection';

/** What every list hands on to the cells of its sources. */
export interface SourceCellOptions extends SourceCardOptions {
  /** Makes the menu of a source. Without it no source has one. */
  signalMenuSlot?: SignalMenuSlot<ReactNode>;
  inputSourceListDisabled?: boolean;
}

export interface SourceCellProps extends SourceCellOptions {
  className?: string;
  signal: SignalRecord;
  groupId: number;
  isListDisplay: boolean;
  signalDragHandlers?: SignalDragHandlers;
  /** Whether the source stays in this list, while others can be dragged out of it. */
  dragForbidden?: boolean;
  /** Whether a finger is pulling a source out of the list, and not scrolling it. */
  touchDraggingRef: RefObject<boolean>;
}

/** The card of a source or crop in a list, with all that the operator can do with it there. */
export const SourceCell = memo(function SourceCell(props: SourceCellProps) {
  const { className, signal: given, groupId, isListDisplay, ...options } = props;
  const { inputSourceListDisabled, signalDragHandlers, touchDraggingRef, signalMenuSlot, ...card } = options;
  const signal = useMemo(() => markSourceDisabled(given, inputSourceListDisabled), [given, inputSourceListDisabled]);

  const presses = useMemo(
    (): Pick<SourceRowCardProps, 'onMouseDown' | 'onTouchStart' | 'onTouchMove' | 'onTouchEnd'> =>
      signalDragHandlers
        ? {
            ...signalDragHandlers,
            onTouchMove: (event) => signalDragHandlers.onTouchMove(event, touchDraggingRef.current),
            onTouchEnd: (event) => signalDragHandlers.onTouchEnd(event, touchDraggingRef.current),
          }
        : {},
    [signalDragHandlers, touchDraggingRef],
  );
  const choose = useCallback(() => {
    if (!signal.sourceDisabled) selectSource(signal, groupId);
  }, [signal, groupId]);

  const isCrop = isCropSignal(signal);
  const sourceKey = isCrop ? undefined : joinSourceKey(signal.interfaceId, signal.sourceType);
  return (
    <div className={className} data-islg-group-id={groupId} data-islg-source-key={sourceKey} {...presses}>
      <SourceRowCard
        {...card}
        {...signalMenuOptions(isCrop, signalMenuSlot, signal, groupId)}
        signal={signal}
        groupId={groupId}
        variant={isCrop ? 'crop' : 'input'}
        type={isListDisplay ? SourceViewMode.list : SourceViewMode.preview}
        {...presses}
        onClick={choose}
      />
    </div>
  );
});
