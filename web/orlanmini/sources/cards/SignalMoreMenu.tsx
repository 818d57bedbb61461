import { Dropdown, type MenuProps } from 'antd';
import type { MouseEvent } from 'react';
import { KitIcon } from '../../../kit/controls/iconFont';
import { useFormatMessage } from '../../messages/lookup';
import type { SignalRecord } from '../model/records';

export interface SignalMoreMenuProps {
  /** The entries of the menu. Without any, nothing is drawn. */
  labelItem?: MenuProps['items'];
  /** The entries that leave the menu open. */
  disabledCloseKeys?: readonly string[];
  isCropSource?: boolean;
  onItemChange?(key: string): void;
  /** Called when the button is pressed. `keep` tells that the source is selected without being folded or unfolded. */
  onSignalMoreClick?(signal: SignalRecord, event: MouseEvent, keep: boolean): void;
  signal: SignalRecord;
  /** The tree key of the source, because two sources may have one name. */
  signalKey: string;
  selectedSignalKey?: string;
  setSelectedSignalKey?(key: string): void;
  isOpen: boolean;
  setIsOpen(isOpen: boolean): void;
  isTouch?: boolean;
  isSignalMenuShow?: boolean;
}

/** The button for what else can be done with a source. Only the selected source of a list can have its menu open. */
export function SignalMoreMenu(props: SignalMoreMenuProps) {
  const { labelItem, disabledCloseKeys = [], isCropSource, signal, signalKey, selectedSignalKey } = props;
  const { isOpen, setIsOpen, isTouch, isSignalMenuShow } = props;
  const formatMessage = useFormatMessage();
  if (!labelItem?.length) return null;
  const touchClass = isTouch && (isSignalMenuShow ? 'show-signal-menu' : 'hide-signal-menu');
  return (
    <Dropdown
      open={isOpen && selectedSignalKey === signalKey}
      onOpenChange={(next) => next || setIsOpen(false)}
      trigger={['click']}
      placement="bottomLeft"
      autoFocus
      destroyOnHidden
      menu={{
        items: labelItem,
        triggerSubMenuAction: 'click',
        onClick({ key, domEvent }) {
          domEvent.stopPropagation();
          // Otherwise the Enter key would also press a button of the dialog that the entry opens.
          domEvent.preventDefault();
          props.onItemChange?.(key);
          if (!disabledCloseKeys.includes(key)) setIsOpen(false);
        },
      }}
    >
      <button
        type="button"
        className={['signal-more', isCropSource && 'signal-more-crop', touchClass].filter(Boolean).join(' ')}
        aria-label={formatMessage({ id: 'signal-more-actions' })}
        // A press on the menu must not drag the source.
        onPointerDown={(event) => event.stopPropagation()}
        onClick={(event) => {
          event.stopPropagation();
          props.setSelectedSignalKey?.(signalKey);
          props.onSignalMoreClick?.(signal, event, true);
          setIsOpen(true);
        }}
      >
        <KitIcon type="icon-more" />
      </button>
    </Dropdown>
  );
}
