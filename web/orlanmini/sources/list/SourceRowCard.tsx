import { type MouseEvent, memo, type ReactNode } from 'react';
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
  /** The types of connectors whose sources can look selected. */
  supportSelectedInterfaceType?: readonly InterfaceType[];
}

export interface SourceRowCardProps extends SourceCardOptions {
  signal: SignalRecord;
  groupId: number;
  variant: 'input' | 'crop';
  type?: SourceViewMode;
  dragForbidden?: boolean;
  isShowSignalMenu?: boolean;
  moreActionNode?: ReactNode;
  onClick?(event: MouseEvent): void;
}

/** A source or a crop in a list, as large as a finger needs it. */
export const SourceRowCard = memo(function SourceRowCard(props: SourceRowCardProps) {
  const { signal, groupId, variant, type = SourceViewMode.preview, dragForbidden = false } = props;
  const { supportSelectedInterfaceType, isShowSignalMenu = true } = props;
  const isActive = useIsSourceActive(signal, groupId, supportSelectedInterfaceType);
  return (
    <div
      className={joinClasses(
        'source-row-card',
        `source-row-card--${variant}`,
        `source-row-card--${type === SourceViewMode.list ? 'list' : 'preview'}`,
        isActive && 'source-row-card--active',
        dragForbidden && 'source-row-card--drag-forbidden',
      )}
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
        selectedSignalKey={isActive ? signalTreeKey(groupId, signal) : ''}
        isShowSignalMenu={isShowSignalMenu}
        moreActionNode={props.moreActionNode}
        onClick={props.onClick}
      />
    </div>
  );
});
