import { type DragEvent, type MouseEvent, memo, type ReactNode } from 'react';
import { KitIcon } from '../../../kit/controls/iconFont';
import { joinClasses } from '../../../kit/controls/joinClasses';
import { type InterfaceType, SourceViewMode } from '../../model/enums';
import { findSourceEchoParams, type InputEchoParams } from '../cards/describeSignal';
import { SignalNode } from '../cards/SignalNode';
import type { SignalRecord } from '../model/records';
import { signalTreeKey } from '../model/sourceKeys';
import { useIsSourceActive } from './sourceSelection';
import './sourceRowCard.css';

/** What a list hands on to all of its sources. */
export interface SourceCardOptions {
  showBackup?: boolean;
  /** The live pictures of all devices. Each card takes those of its own device. */
  inputEchoParams?: readonly InputEchoParams[];
  isNotSupportEcho?: boolean;
  /** The types of connectors whose sources can look selected. */
  supportSelectedInterfaceType?: readonly InterfaceType[];
  /** The entries that leave the menu of a source open. */
  disabledCloseKeys?: readonly string[];
}

export interface SourceRowCardProps extends SourceCardOptions {
  signal: SignalRecord;
  groupId: number;
  variant: 'input' | 'crop';
  type?: SourceViewMode;
  /** Whether the card looks selected, in place of the page's own selection. */
  active?: boolean;
  /** Whether the browser can drag the card. */
  draggable?: boolean;
  dragForbidden?: boolean;
  isShowSignalMenu?: boolean;
  moreActionNode?: ReactNode;
  onClick?(event: MouseEvent): void;
  onDragStart?(event: DragEvent): void;
  onDrag?(event: DragEvent): void;
  onDragEnd?(event: DragEvent): void;
}

/** A source or a crop in a list, as large as a finger needs it. */
export const SourceRowCard = memo(function SourceRowCard(props: SourceRowCardProps) {
  const { signal, groupId, variant, type = SourceViewMode.preview, draggable = false, dragForbidden = false } = props;
  const { supportSelectedInterfaceType, isShowSignalMenu = true } = props;
  const isSelected = useIsSourceActive(signal, groupId, supportSelectedInterfaceType);
  const isActive = props.active ?? isSelected;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only lets the whole card be dragged
    <div
      className={joinClasses(
        'source-row-card',
        `source-row-card--${variant}`,
        `source-row-card--${type === SourceViewMode.list ? 'list' : 'preview'}`,
        isActive && 'source-row-card--active',
        draggable && 'source-row-card--draggable',
        dragForbidden && 'source-row-card--drag-forbidden',
      )}
      draggable={draggable}
      onDragStart={props.onDragStart}
      onDrag={props.onDrag}
      onDragEnd={props.onDragEnd}
    >
      {dragForbidden && (
        <span className="source-row-card__drag-forbidden" aria-hidden="true">
          <KitIcon type="icon-suoding" />
        </span>
      )}
      <SignalNode
        signal={signal}
        groupId={groupId}
        type={type}
        showBackup={props.showBackup}
        inputEchoParams={findSourceEchoParams(signal, props.inputEchoParams)}
        isNotSupportEcho={props.isNotSupportEcho}
        selectedSignalKey={isActive ? signalTreeKey(groupId, signal) : ''}
        isShowSignalMenu={isShowSignalMenu}
        moreActionNode={props.moreActionNode}
        disabledCloseKeys={props.disabledCloseKeys}
        onClick={props.onClick}
      />
    </div>
  );
});
