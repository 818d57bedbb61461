import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { joinClasses } from '../../../kit/controls/joinClasses';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { getSignalColor } from '../../foundation/enums/statusColor';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { type InterfaceSelectorItem, toggleItem } from './connectorGroups';
import './connectorChoice.css';

interface SelectorItemProps {
  item: InterfaceSelectorItem;
  onChange(item: InterfaceSelectorItem): void;
  /** Why nothing can be changed now. */
  obstacle?: string;
  /** The number of an output's group, by which outputs are labelled. */
  outputNumber?: number;
  /** Whether the connector only repeats another. */
  isCopyMode?: boolean;
  isSingleChoice?: boolean;
  /** Whether the programme shows the picture of the connector. */
  isOnAir?: boolean;
  /** Whether the connector looks like those of cards that carry ST 2110. */
  isStLook?: boolean;
}

/** One connector of a card: whether it works, and whether the device takes the interlacing out of its picture. */
export function SelectorItem(props: SelectorItemProps) {
  const {
    item,
    onChange,
    obstacle,
    outputNumber,
    isCopyMode = false,
    isSingleChoice = false,
    isOnAir = false,
    isStLook = false,
  } = props;
  const { isChecked, isInterlace, hideInterlace, disableChecked, index, name, interfaceType } = item;
  const formatMessage = useFormatMessage();
  const label = outputNumber === undefined ? name : `OUT ${outputNumber}-${index + 1}`;
  const isMarkHidden = item.hideChecked && !isSingleChoice;
  return (
    <li
      className={joinClasses('selector-item', isStLook && 'st2110')}
      data-interface={item.interfaceId}
      data-dimmed={isStLook ? hideInterlace : isMarkHidden}
      data-copy={isChecked && item.workMode === ConnectorBackupRole.copy}
    >
      <button
        type="button"
        className="choice"
        aria-pressed={isChecked}
        disabled={disableChecked || isCopyMode || obstacle !== undefined}
        title={obstacle || label}
        onClick={() => onChange(toggleItem(item))}
      >
        <strong className="ellipsis">{label}</strong>
        {!isMarkHidden && <i data-single={isSingleChoice} />}
      </button>
      {isChecked && !hideInterlace && (
        <KitButton
          size="small"
          type={isInterlace ? 'primary' : 'default'}
          aria-pressed={isInterlace}
          disabled={isCopyMode || obstacle !== undefined}
          onClick={() => onChange({ ...item, isInterlace: !isInterlace })}
        >
          {formatMessage({ id: 'device-attribute-interlace' })}
        </KitButton>
      )}
      <small className="signal quiet">
        <i data-status={getSignalColor(item.connectorState)} />
        {interfaceType}
        {isOnAir && <mark className="tag programme">PGM</mark>}
      </small>
    </li>
  );
}
