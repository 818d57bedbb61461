/*
 * Draws the card of one source and, while it is expanded, a card for each of its crops below.
 * Whether it is expanded is the caller's state: the chevron only reports a key through
 * `onToggleCrops`, and the change comes back as `isExpanded`. The memo compares props with
 * `isEqual` instead of React's shallow check, so that comparison decides when the block is drawn
 * again.
 */
import { memo } from 'react';
import { isEqual } from '../../../common/isEqual';
import { KitIcon } from '../../../kit/controls/iconFont';
import { joinClasses } from '../../../kit/controls/joinClasses';
import { useFormatMessage } from '../../messages/lookup';
import { type SignalRecord, SourceDisplay } from '../model/records';
import type { SourceUnit } from '../model/signalRecords';
import { unitKeyOf } from '../rows/doubleRowRows';
import { SourceCell, type SourceCellOptions } from './SourceCell';
import './sourceUnitBlock.css';

export interface SourceUnitBlockProps extends SourceCellOptions {
  groupId: number;
  unit: SourceUnit;
  sourceDisplay: SourceDisplay;
  /** Whether the crops are shown. */
  isExpanded: boolean;
  onToggleCrops(unitKey: string): void;
}

/** A source in the list with two columns. Its crops fold out below it. */
export const SourceUnitBlock = memo(function SourceUnitBlock(props: SourceUnitBlockProps) {
  // `groupId` stays in `options`, because the cells need it as well as the key below. What is
  // named here does not reach `SourceCell`.
  const { unit, sourceDisplay, isExpanded, onToggleCrops, ...options } = props;
  const formatMessage = useFormatMessage();
  // The main card and the crops get the same options and differ only in their signal, so a new
  // cell option reaches both.
  const toCell = (signal: SignalRecord) => ({
    ...options,
    signal,
    isListDisplay: sourceDisplay === SourceDisplay.list,
  });
  return (
    <div className={`source-unit-block source-unit-block--${sourceDisplay}`}>
      {unit.crops.length > 0 && (
        <button
          type="button"
          className={joinClasses('source-unit-block__chevron', !isExpanded && 'source-unit-block__chevron--collapsed')}
          aria-label={formatMessage({ id: isExpanded ? 'source-crops-collapse' : 'source-crops-expand' })}
          aria-expanded={isExpanded}
          onClick={(event) => {
            // Keeps the press on the chevron from also counting as a click on whatever surrounds
            // the block.
            event.stopPropagation();
            onToggleCrops(unitKeyOf(options.groupId, unit));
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
}, isEqual);
