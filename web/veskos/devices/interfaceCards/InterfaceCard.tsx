import { isKitIconName, KitIcon } from '../../../kit/controls/iconFont';
import { StateMark } from '../../../kit/controls/smallControls';
import { CAPACITY_NAMES } from '../../device/capabilities/connectorCapacity';
import { describeSignal } from '../../device/connectors/describeSignal';
import { useOriginSignal } from '../../device/connectors/useOriginSignal';
import { getInterfaceSlotLabel } from '../../device/timing/connectorLabel';
import { LinkState, SignalState } from '../../foundation/enums/interface';
import { LayerSourceType } from '../../foundation/enums/source';
import { INTERFACE_ICON_CLASS, SIGNAL_PRESENT_STATES } from '../../foundation/tables/interfaceIcons';
import { INTERFACE_TYPE_NAME } from '../../foundation/tables/interfaceTypeNames';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { EMPTY_VALUE_TEXT } from '../../foundation/utils/emptyValue';
import { formatTiming } from '../../foundation/utils/formatTiming';
import { SourcePicture } from '../../inputs/live/SourcePicture';
import { OriginDevice } from './OriginDevice';

export enum InterfaceCardTab {
  Input = 'input',
  Output = 'output',
}

interface InterfaceCardProps {
  sn: string;
  record: InterfaceRecord;
  tab: InterfaceCardTab;
  /** The name that is printed at several connectors which form one input or output. */
  groupName?: string;
  /** The screen whose picture the output sends. */
  screenName?: string;
  /** Whether the settings of the connector are shown. */
  isActive: boolean;
  onClick(): void;
}

/** The card of a connector, with its picture, its name, what it carries and where it is. */
export function InterfaceCard({ sn, tab, groupName, screenName, isActive, onClick, ...props }: InterfaceCardProps) {
  const formatMessage = useFormatMessage();
  const record = useOriginSignal(props.record) ?? props.record;
  const { state, general, type, auxiliaryInfo } = record;
  const isInput = tab === InterfaceCardTab.Input;
  const typeName = INTERFACE_TYPE_NAME[type] ?? EMPTY_VALUE_TEXT;
  const slot = groupName || auxiliaryInfo.alias || getInterfaceSlotLabel(sn, record.interfaceId);
  const capacity = CAPACITY_NAMES[auxiliaryInfo.connectorInfo.capacity];
  const signal = describeSignal(record);
  const signalText = formatMessage({ id: signal.textId });
  const timing = isInput ? signal.timing : formatTiming(record.presetThumbTiming);
  // A signal that needs attention says so beside the rate, since nobody sees that by the colour alone.
  const trouble = isInput && signal.tone === 'attention' && ` · ${signalText}`;
  const title = isInput ? general.name || slot : record.typeString || typeName;
  return (
    <li>
      <button
        type="button"
        className="interface-card list-row"
        data-interface={record.interfaceId}
        aria-pressed={isActive}
        disabled={state === SignalState.disabled}
        onClick={onClick}
      >
        <span className="picture">
          <CardPicture sn={sn} record={record} isInput={isInput} />
          {capacity && <abbr className="tag">{capacity}</abbr>}
        </span>
        <strong className="ellipsis" title={title}>
          {title}
        </strong>
        <StateMark tone={signal.tone} title={signalText}>
          {timing || EMPTY_VALUE_TEXT}
          {trouble}
        </StateMark>
        <span className="quiet ellipsis">{isInput ? typeName : slot}</span>
        <span className="quiet ellipsis">
          {isInput ? slot : screenName || EMPTY_VALUE_TEXT}
          <OriginDevice record={props.record} />
        </span>
      </button>
    </li>
  );
}

function CardPicture({ sn, record, isInput }: { sn: string; record: InterfaceRecord; isInput: boolean }) {
  const formatMessage = useFormatMessage();
  const { state, linkState, interfaceId, general } = record;
  if (state === SignalState.disabled) return formatMessage({ id: 'device-panel-title-name-hint-state-disabled' });
  if (!isInput) return general.name;
  const isLive = SIGNAL_PRESENT_STATES.includes(state) || linkState === LinkState.superLoadLink;
  if (!isLive) {
    const glyph = INTERFACE_ICON_CLASS[record.type] ?? '';
    return isKitIconName(glyph) ? <KitIcon type={glyph} /> : glyph;
  }
  return <SourcePicture sn={sn} sourceType={LayerSourceType.input} sourceId={interfaceId} />;
}
