import { type MenuProps, Tooltip } from 'antd';
import { type MouseEvent, type ReactNode, useState } from 'react';
import { KitIcon } from '../../../kit/controls/iconFont';
import { SourceType, SourceViewMode } from '../../model/enums';
import type { SignalRecord } from '../model/records';
import { isCropSignal, signalTreeKey } from '../model/sourceKeys';
import { findSignalIcon, formatConnector, formatLinkWidth, formatSourceTiming, getSignalLook } from './describeSignal';
import { SignalMoreMenu } from './SignalMoreMenu';
import { SignalThumb, type SignalThumbProps } from './SignalThumb';
import './signalNode.css';

export interface SignalNodeProps extends SignalThumbProps {
  /** The group that shows the source. The same source in another group is another node. */
  groupId: number;
  /** How the source is shown: as a row of text, or as a card with a picture. */
  type?: SourceViewMode;
  /** Whether the source has its menu, which `moreActionNode` replaces. */
  isShowSignalMenu?: boolean;
  menuItems?: MenuProps['items'];
  /** The entries that leave the menu open. */
  disabledCloseKeys?: readonly string[];
  /** The tree key of the list's selected source. Without it the node keeps its own selection. */
  selectedSignalKey?: string;
  setSelectedSignalKey?(key: string): void;
  onSignalMenuItemClick?(key: string, signal: SignalRecord): void;
  onSignalMoreClick?(signal: SignalRecord): void;
  onClick?(event: MouseEvent): void;
  onDblClick?(event: MouseEvent): void;
  /** The crops of the source, which fold out below it. */
  children?: ReactNode;
  /** Whether there is room for the arrow that says whether crops are shown. */
  isShowCropList?: boolean;
  showArrow?: boolean;
  /** Whether the connector is also named for a crop. It is that of the crop's input. */
  showCropInterfaceInfo?: boolean;
}

/** A source in a list, with its menu and its crops. */
export function SignalNode(props: SignalNodeProps) {
  const { signal, groupId, type = SourceViewMode.preview, isShowSignalMenu = true, children } = props;
  const { isShowCropList, showArrow = false, showCropInterfaceInfo = false } = props;
  const [isUnfolded, setUnfolded] = useState(false);
  const [isMenuOpen, setMenuOpen] = useState(false);
  const [ownSelection, setOwnSelection] = useState<string>();

  const signalKey = signalTreeKey(groupId, signal);
  const selectedKey = props.selectedSignalKey ?? ownSelection;
  const isList = type === SourceViewMode.list;
  const isCrop = isCropSignal(signal);

  function select(keep = false): void {
    setOwnSelection(signalKey);
    props.setSelectedSignalKey?.(signalKey);
    if (!keep && children) setUnfolded(!isUnfolded);
  }

  const menu = isShowSignalMenu
    ? (props.moreActionNode ?? (
        <SignalMoreMenu
          labelItem={props.menuItems}
          disabledCloseKeys={props.disabledCloseKeys}
          isCropSource={isCrop}
          signal={signal}
          signalKey={signalKey}
          selectedSignalKey={selectedKey}
          isOpen={isMenuOpen}
          setIsOpen={setMenuOpen}
          onItemChange={(key) => props.onSignalMenuItemClick?.(key, signal)}
          onSignalMoreClick={(_, event, keep) => {
            props.onSignalMoreClick?.(signal);
            select(keep);
            props.onClick?.(event);
          }}
        />
      ))
    : undefined;

  return (
    <div
      className="signal-node"
      data-list={isList}
      data-crop={isCrop}
      data-active={isList && selectedKey === signalKey}
      data-disabled={signal.sourceDisabled ?? false}
    >
      {/* biome-ignore lint/a11y/useSemanticElements: it holds the button of the menu */}
      <div
        className="item"
        role="button"
        tabIndex={0}
        aria-label={signal.general.name}
        onKeyDown={(event) => {
          if (event.target !== event.currentTarget || (event.key !== 'Enter' && event.key !== ' ')) return;
          event.preventDefault();
          event.currentTarget.click();
        }}
        onClick={(event) => {
          event.stopPropagation();
          // React also reports here what happens on the menu of the node, elsewhere in the page.
          if (!(event.target instanceof Node && event.currentTarget.contains(event.target))) return;
          select();
          setMenuOpen(false);
          props.onClick?.(event);
        }}
        onDoubleClick={props.onDblClick}
      >
        {isShowCropList && (
          <span className="arrow" data-unfolded={isUnfolded}>
            {showArrow && <KitIcon type="icon-arrow-right-s-line" />}
          </span>
        )}
        {isList ? (
          <SignalRow signal={signal} menu={menu} showConnector={!isCrop || showCropInterfaceInfo} />
        ) : (
          <SignalThumb
            signal={signal}
            showBackup={props.showBackup}
            inputEchoParams={props.inputEchoParams}
            isNotSupportEcho={props.isNotSupportEcho}
            moreActionNode={menu}
          />
        )}
      </div>
      {isCrop && (
        <>
          <i className="relation-down" />
          <i className="relation-across" />
        </>
      )}
      {isUnfolded && children && (
        // biome-ignore lint/a11y/useKeyWithClickEvents lint/a11y/noStaticElementInteractions: it only keeps clicks from the node
        <div
          className="sub-items"
          onClick={(event) => {
            event.stopPropagation();
            setMenuOpen(false);
          }}
        >
          {children}
        </div>
      )}
    </div>
  );
}

function SignalRow({ signal, menu, showConnector }: { signal: SignalRecord; menu: ReactNode; showConnector: boolean }) {
  const icon = findSignalIcon(signal);
  const connector = showConnector ? `${formatConnector(signal)}\u00a0${formatLinkWidth(signal)}` : '';
  const description = [formatSourceTiming(signal), connector].filter(Boolean).join(' ');
  const { name } = signal.general;
  const address = signal.sourceType === SourceType.IPC ? signal.sourceIp : undefined;
  return (
    <Tooltip title={`${name ?? ''} ${address ?? description}`} mouseLeaveDelay={0}>
      <div className="signal-row">
        <span className="icon" data-look={getSignalLook(signal.state)}>
          {icon && <KitIcon type={icon} />}
        </span>
        <span className="name">
          <span>{name}</span>
          {menu}
        </span>
        <small aria-hidden>{description}</small>
      </div>
    </Tooltip>
  );
}
