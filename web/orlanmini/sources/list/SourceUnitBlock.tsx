import { memo, type RefObject, useState } from 'react';
import { KitIcon } from '../../../kit/controls/iconFont';
import { joinClasses } from '../../../kit/controls/joinClasses';
import { useFormatMessage } from '../../messages/lookup';
import type { SignalDragHandlers } from '../drag/SignalDragBridge';
import { type SignalRecord, SourceDisplay } from '../model/records';
import type { SourceUnit } from '../model/signalRecords';
import { SourceCell, type SourceCellOptions } from './SourceCell';
import './sourceUnitBlock.css';

export interface SourceUnitBlockProps extends SourceCellOptions {
  groupId: number;
  unit: SourceUnit;
  sourceDisplay?: SourceDisplay;
  onSignalSelect?(signal: SignalRecord): void;
  getSignalDragHandlers?(signal: SignalRecord): SignalDragHandlers;
  /** Whether a finger is pulling a source out of the list. */
  touchDraggingRef?: RefObject<boolean>;
  /** Whether the crops are shown. Without this the block itself decides. */
  cropsExpanded?: boolean;
  onCropsExpandedChange?(isExpanded: boolean): void;
}

const NEVER: RefObject<boolean> = { current: false };

/** The properties for which the block is drawn anew. All others are callbacks. */
const DRAWN = [
  'cropsExpanded',
  'unit',
  'groupId',
  'sourceDisplay',
  'selectedSignalKey',
  'inputSourceListDisabled',
  'showBackup',
  'isNotSupportEcho',
  'supportSelectedInterfaceType',
  'disabledCloseKeys',
  'signalMenuSlot',
  'inputEchoParams',
] as const satisfies (keyof SourceUnitBlockProps)[];

/** A source in the list with two columns. Its crops fold out below it. */
export const SourceUnitBlock = memo(
  function SourceUnitBlock(props: SourceUnitBlockProps) {
    const { unit, sourceDisplay = SourceDisplay.card, cropsExpanded, onCropsExpandedChange, ...others } = props;
    const { onSignalSelect, getSignalDragHandlers, touchDraggingRef = NEVER, ...options } = others;
    const formatMessage = useFormatMessage();
    const [isOwnExpanded, setOwnExpanded] = useState(false);
    const isExpanded = cropsExpanded ?? isOwnExpanded;

    function toggle(): void {
      onCropsExpandedChange?.(!isExpanded);
      if (cropsExpanded === undefined) setOwnExpanded(!isExpanded);
    }

    const toCell = (signal: SignalRecord) => ({
      ...options,
      signal,
      isListDisplay: sourceDisplay === SourceDisplay.list,
      signalDragHandlers: getSignalDragHandlers?.(signal),
      touchDraggingRef,
      onSelect: onSignalSelect,
    });
    return (
      <div className={`source-unit-block source-unit-block--${sourceDisplay}`}>
        {unit.crops.length > 0 && (
          <button
            type="button"
            className={joinClasses(
              'source-unit-block__chevron',
              !isExpanded && 'source-unit-block__chevron--collapsed',
            )}
            aria-label={formatMessage({ id: isExpanded ? 'source-crops-collapse' : 'source-crops-expand' })}
            aria-expanded={isExpanded}
            onClick={(event) => {
              event.stopPropagation();
              toggle();
            }}
          >
            <KitIcon type="icon-arrow-down-s-line" />
          </button>
        )}
        <SourceCell {...toCell(unit.main)} className="source-unit-block__main" />
        {isExpanded && unit.crops.length > 0 && (
          <div className="source-unit-block__crops">
            <i className="source-unit-block__line-down" aria-hidden="true" />
            {unit.crops.map((crop) => (
              <div key={crop.cropId ?? crop.general.name} className="source-unit-block__crop-row">
                <i className="source-unit-block__line-across" aria-hidden="true" />
                <SourceCell {...toCell(crop)} />
              </div>
            ))}
          </div>
        )}
      </div>
    );
  },
  (old, next) => DRAWN.every((name) => old[name] === next[name]),
);
