import { Dropdown, type MenuProps } from 'antd';
import type { MouseEvent, SyntheticEvent } from 'react';
import { KitIcon } from '../../../kit/controls/iconFont';
import { useFormatMessage } from '../../messages/lookup';
import type { SignalRecord } from '../model/records';

export interface SignalMoreMenuProps {
  /** Without entries nothing is drawn. */
  labelItem?: MenuProps['items'];
  /** These entries leave the menu open. */
  disabledCloseKeys?: readonly string[];
  isCropSource?: boolean;
  onItemChange?(key: string): void;
  /** `keep` tells that the source is selected without being folded or unfolded. */
  onSignalMoreClick?(signal: SignalRecord, event: MouseEvent, keep: boolean): void;
  signal: SignalRecord;
  /** By its tree key, as two sources may have one name. */
  signalKey: string;
  selectedSignalKey?: string;
  setSelectedSignalKey?(key: string): void;
  isOpen: boolean;
  setIsOpen(isOpen: boolean): void;
  isTouch?: boolean;
  isSignalMenuShow?: boolean;
}

const keepInMenu = (event: SyntheticEvent) => event.stopPropagation();
/** Neither a press nor a touch here drags the source. */
const OWN_PRESSES = {
  onMouseDown: keepInMenu,
  onTouchStart: keepInMenu,
  onTouchMove: keepInMenu,
  onTouchEnd: keepInMenu,
};

/** The button for what else can be done with a source. One menu of a list is open at most: that of the selected source. */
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
      destroyOnHidden
      menu={{
        items: labelItem,
        triggerSubMenuAction: 'click',
        onClick({ key, domEvent }) {
          domEvent.stopPropagation();
          props.onItemChange?.(key);
          if (!disabledCloseKeys.includes(key)) setIsOpen(false);
        },
      }}
    >
      <button
        type="button"
        className={['signal-more', isCropSource && 'signal-more-crop', touchClass].filter(Boolean).join(' ')}
        aria-label={formatMessage({ id: 'signal-more-actions' })}
        {...OWN_PRESSES}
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
