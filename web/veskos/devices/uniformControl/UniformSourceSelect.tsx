import { Popover } from 'antd';
import { useRef, useState } from 'react';
import { KitIcon } from '../../../kit/controls/iconFont';
import { joinClasses } from '../../../kit/controls/joinClasses';
import { StateMark } from '../../../kit/controls/smallControls';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { CONSOLE_RUNTIMES, isRuntimeIn } from '../../foundation/config/runtimeGroups';
import { SignalState } from '../../foundation/enums/interface';
import { GenlockSourceKind } from '../../foundation/enums/synchronisation';
import { colon } from '../../foundation/messages/colon';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { type GenlockSourceOption, SIGNAL_GROUP_NAME, withoutGroupMark } from './genlockSourceOptions';
import './uniformSourceSelect.css';

const ONLINE_STATES = [SignalState.haveSignal, SignalState.haveSignalCopy];

interface UniformSourceSelectProps {
  sourceValue: string | undefined;
  /** The facts that are shown about the chosen source. */
  sourceInfo: Pick<GenlockSourceOption, 'name' | 'type' | 'groupName'> | undefined;
  sourceOptionList: readonly GenlockSourceOption[];
  /** The inputs among the options, by the name of their group. */
  groupedSourceOptions: ReadonlyMap<string, readonly GenlockSourceOption[]>;
  overlayClassName?: string;
  onChangeSource(value: string): void;
  disabled?: boolean;
  label: string;
  /** Why the choice is disabled. */
  title?: string;
}

/** The choice of what a device takes its beat from. */
export function UniformSourceSelect(props: UniformSourceSelectProps) {
  const { sourceValue, sourceInfo, sourceOptionList, groupedSourceOptions, disabled = false, label, title } = props;
  const formatMessage = useFormatMessage();
  const [isOpen, setOpen] = useState(false);
  const button = useRef<HTMLButtonElement>(null);
  const list = useRef<HTMLDivElement>(null);
  const isOnConsole = isRuntimeIn(CONSOLE_RUNTIMES, ConfigManage.getCfg()?.runtime);

  /** A name that is no message id is shown as it is. */
  const translate = (name: string) => formatMessage({ id: name as MessageId }) || name;
  const nameOf = (option: Pick<GenlockSourceOption, 'name' | 'groupName'>) =>
    translate(option.groupName === SIGNAL_GROUP_NAME ? withoutGroupMark(option.name) : option.name);

  function close(): void {
    setOpen(false);
    button.current?.focus();
  }

  function choose({ value, disabled: isBarred }: GenlockSourceOption): void {
    if (disabled || isBarred) return;
    close();
    props.onChangeSource(value);
  }

  const toItem = (option: GenlockSourceOption) => (
    <li key={option.value}>
      <button
        type="button"
        className="source list-row"
        data-value={option.value}
        title={nameOf(option)}
        aria-pressed={option.value === sourceValue}
        aria-disabled={option.disabled}
        onClick={() => choose(option)}
      >
        {option.status !== undefined && (
          <StateMark tone={ONLINE_STATES.includes(option.status) ? 'good' : 'quiet'}>{''}</StateMark>
        )}
        {option.status === SignalState.superLoad && <KitIcon type="icon-Warning1" />}
        {option.groupName === SIGNAL_GROUP_NAME && option.name !== nameOf(option) && <b className="tag shared">G</b>}
        <span className="ellipsis">{nameOf(option)}</span>
        {option.slotName !== option.name && <span className="quiet">{option.slotName}</span>}
        {option.value === sourceValue && <KitIcon type="icon-check-line" />}
      </button>
    </li>
  );

  return (
    <Popover
      trigger="click"
      placement="topRight"
      arrow={false}
      destroyOnHidden
      open={isOpen && !disabled}
      onOpenChange={setOpen}
      afterOpenChange={(opened) => {
        if (opened) list.current?.querySelector<HTMLElement>('[aria-pressed=true], button')?.focus();
      }}
      content={
        <div
          ref={list}
          className={joinClasses('uniform-source-list', props.overlayClassName)}
          data-grouped={groupedSourceOptions.size > 0}
          data-console={isOnConsole}
          role="dialog"
          aria-label={label}
          onKeyDown={({ key }) => key === 'Escape' && close()}
        >
          <ul>{sourceOptionList.filter(({ type }) => type !== GenlockSourceKind.interface).map(toItem)}</ul>
          <div className="groups">
            {[...groupedSourceOptions].map(([name, options]) => (
              <details key={name} open>
                <summary>{name === SIGNAL_GROUP_NAME ? translate(name) : name.replace('Input', 'IN')}</summary>
                <ul>{options.map(toItem)}</ul>
              </details>
            ))}
          </div>
        </div>
      }
    >
      <button
        ref={button}
        type="button"
        className="uniform-source-select"
        disabled={disabled}
        aria-label={[label, sourceInfo && nameOf(sourceInfo)].filter(Boolean).join(colon())}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        title={title}
      >
        {sourceInfo?.groupName === SIGNAL_GROUP_NAME && <b className="tag shared">G</b>}
        <span className="ellipsis">{sourceInfo && nameOf(sourceInfo)}</span>
        <KitIcon type={isOpen ? 'icon-arrow-up-s-line' : 'icon-arrow-down-s-line'} />
      </button>
    </Popover>
  );
}
