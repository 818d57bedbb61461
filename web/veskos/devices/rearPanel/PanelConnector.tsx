import { memo, type SyntheticEvent, useCallback, useState, useSyncExternalStore } from 'react';
import { joinClasses } from '../../../kit/controls/joinClasses';
import { describeSignal } from '../../device/connectors/describeSignal';
import { isLinked } from '../../device/connectors/inputGroups';
import { isInCapacityGroup } from '../../device/connectors/interfaceGroups';
import { DeviceTreeClickEvent, InterfaceCategory, InterfaceType } from '../../foundation/enums/interface';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import {
  currentDeviceManager,
  readDeviceBaseInfo,
  readDeviceInterfaceList,
  readDeviceSubcardList,
  readDeviceXml,
} from '../../foundation/stores/readDeviceSections';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { INTERFACE_TYPE_NAME } from '../../foundation/tables/interfaceTypeNames';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { DeviceTreeClick } from '../attributes/deviceClick';
import { drawnButton } from './drawnButton';
import { type PanelElement, toInterfaceElementId } from './layout/panelLayout';
import {
  hasOneMvrPanel,
  InteractionMode,
  isMvrSettingTarget,
  type PanelClick,
  type PanelContext,
  resolvePanelClickTarget,
} from './panelClick';
import { buildInterfaceIconKey, type PanelPicture, toIconAddress } from './panelPicture';

interface PanelConnectorProps {
  sn: string;
  element: PanelElement;
  picture: PanelPicture;
  /** The thing that was chosen last on this device. */
  click: DeviceTreeClick | undefined;
  /** Whether the name of the connector's group stands in place of its own. */
  isNamedTogether: boolean;
  onClick(click: PanelClick): void;
}

const LABEL_HEIGHT = 11;
/** The room that each connector has for its name. A longer name is drawn narrower, and does not run into the next. */
const LABEL_WIDTH = 38;
const LETTER_WIDTH = 6.5;
const LARGEST_ICON = 24;

/** A connector on the drawing, with its signal. It is drawn again only when that or its name changes. */
export const PanelConnector = memo(function PanelConnector(props: PanelConnectorProps) {
  const { sn, element, picture, click, isNamedTogether, onClick } = props;
  const { id, subType: type = InterfaceType.INVALID, position, size, supportSelect, label, rotate = 0 } = element;
  const formatMessage = useFormatMessage();
  const watch = useCallback((onChange: () => void) => picture.watch(id, onChange), [picture, id]);
  const state = useSyncExternalStore(watch, () => picture.read(id)) ?? 'noSignal';
  const record = useDeviceValue(sn, DeviceStoreKey.interfaceList, (list = []) => indexOf(list).get(id));

  const { width = 0, height = 0 } = size ?? {};
  const hasLabel = label !== undefined && !isNamedTogether;
  const isButton = Boolean(supportSelect && record);
  const press = (mode: InteractionMode) => (event: SyntheticEvent) => {
    // The end of a touch that has scrolled the panel cannot be cancelled, and chooses nothing.
    if (mode === InteractionMode.touch && !event.cancelable) return;
    resolvePanelClickTarget(record, readContext(sn, record, onClick), mode, event);
  };
  const title = [
    record?.auxiliaryInfo.alias || label,
    INTERFACE_TYPE_NAME[type as InterfaceType],
    record && record.general.name !== record.auxiliaryInfo.alias && record.general.name,
    record ? describe(record, formatMessage) : formatMessage({ id: SOCKET_TEXTS[state] ?? 'monitor-no-link' }),
  ];
  const text = title.filter(Boolean).join(' · ');
  return (
    <g
      className={joinClasses('panel-connector', element.options?.className)}
      transform={`translate(${position?.left ?? 0} ${position?.top ?? 0})`}
      data-element={id}
      data-interface={record?.interfaceId}
      data-state={state}
      aria-label={text}
      {...(isButton
        ? {
            'aria-pressed': isChosen(sn, record, click),
            onTouchEnd: press(InteractionMode.touch),
            ...drawnButton(press(InteractionMode.click)),
          }
        : { role: 'img' })}
    >
      <title>{text}</title>
      <rect className="ring" width={width} height={height} rx={3} />
      <ConnectorIcon
        type={type}
        state={state}
        turn={rotate}
        width={width}
        height={height - (label === undefined ? 0 : LABEL_HEIGHT)}
      />
      {hasLabel && (
        <text
          x={width / 2}
          y={height - 3}
          textAnchor="middle"
          textLength={label.length * LETTER_WIDTH > LABEL_WIDTH ? LABEL_WIDTH : undefined}
          lengthAdjust="spacingAndGlyphs"
        >
          {label}
        </text>
      )}
    </g>
  );
});

/** Whether a connector is chosen. On some models the first connector of the multiviewer stands for all of them. */
function isChosen(sn: string, record: InterfaceRecord | undefined, click: DeviceTreeClick | undefined): boolean {
  const modelId = readDeviceBaseInfo(sn)?.modelId;
  if (click?.type !== DeviceTreeClickEvent.clickMvrSetting || !hasOneMvrPanel(modelId)) {
    return record !== undefined && record.interfaceId === click?.payload.interfaceId;
  }
  const connectors = readDeviceInterfaceList(sn).filter(
    ({ auxiliaryInfo }) => auxiliaryInfo.connectorInfo.interfaceType === InterfaceCategory.MVR,
  );
  return isMvrSettingTarget({ type: click.type, payload: { connectors } }, record, modelId);
}

const SOCKET_TEXTS: Readonly<Record<string, 'monitor-linked' | undefined>> = {
  haveSignal: 'monitor-linked',
  haveSignalBackup: 'monitor-linked',
};

function describe(record: InterfaceRecord, formatMessage: ReturnType<typeof useFormatMessage>): string {
  const { textId, timing } = describeSignal(record);
  return timing || formatMessage({ id: textId });
}

const indexes = new WeakMap<readonly InterfaceRecord[], ReadonlyMap<string, InterfaceRecord>>();

/**
 * The connectors of each list by their id. Every connector looks itself up whenever anything changes, so the list is
 * gone through only once.
 */
function indexOf(list: readonly InterfaceRecord[]): ReadonlyMap<string, InterfaceRecord> {
  const known = indexes.get(list);
  if (known) return known;
  // Inputs that other devices share with this one may name slots of those, and are on no panel here.
  const own = list.filter((one) => !isLinked(one));
  const index = new Map(
    own.map((one) => [toInterfaceElementId(one.slotId, one.modelId, one.interfaceIdObj.connectorId), one]),
  );
  indexes.set(list, index);
  return index;
}

function readContext(sn: string, record: InterfaceRecord | undefined, onClick: PanelContext['onClick']): PanelContext {
  const baseInfo = readDeviceBaseInfo(sn);
  const device = baseInfo && { ...baseInfo, subcards: [...readDeviceSubcardList(sn)] };
  const description = readDeviceXml(sn);
  return {
    device,
    description,
    groups: currentDeviceManager()?.getDeviceStoreByKey(sn, DeviceStoreKey.nomalInterfaceGroupList),
    hasPhysicalGroups: isInCapacityGroup(record, readDeviceInterfaceList(sn), description, device),
    onClick,
  };
}

interface ConnectorIconProps {
  type: InterfaceType;
  state: string;
  /** The turn of the icon in degrees. */
  turn: number;
  width: number;
  height: number;
}

const withoutRole = (state: string) => state.replace(/(Copy|Backup)$/, '');

/** The icon of a connector's kind. One that has none for its state shows the plain one, and an unknown kind a blank. */
export function ConnectorIcon({ type, state, turn, width, height }: ConnectorIconProps) {
  const [missing, setMissing] = useState<readonly string[]>([]);
  const spelled = state === 'superload' ? 'superLoad' : state;
  const address = [spelled, withoutRole(spelled), 'noSignal']
    .map((one) => toIconAddress(buildInterfaceIconKey(type, one, true, true)))
    .find((one) => one !== undefined && !missing.includes(one));
  const side = Math.min(width, height, LARGEST_ICON);
  const [x, y] = [(width - side) / 2, (height - side) / 2];
  if (!address) return <rect className="blank" x={x + 3} y={y + 3} width={side - 6} height={side - 6} rx={2} />;
  return (
    <image
      href={address}
      x={x}
      y={y}
      width={side}
      height={side}
      transform={turn ? `rotate(${turn} ${width / 2} ${height / 2})` : undefined}
      onError={() => setMissing((old) => [...old, address])}
    />
  );
}
