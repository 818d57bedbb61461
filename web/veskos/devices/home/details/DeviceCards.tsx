/*
 * Draws the cards of one device and handles the clicks on them. `DeviceCards` reads the device's
 * sections, leaves out empty slots and linked inputs, and hands each card its own connectors in
 * the order of the print. A click on a card's name is stored in the shared `lastDeviceClickAtom`,
 * while a click on a connector goes through `chooseConnector`. The marks for the chosen card and
 * connector are read back from that atom, so the components keep no selection of their own.
 */
import { memo, useCallback, useContext, useMemo } from 'react';
import { StateMark } from '../../../../kit/controls/smallControls';
import { getSubcardDisplayName } from '../../../device/cards/describedCardNames';
import { getSortedSubcardsAndInterfaces } from '../../../device/cards/displayOrder';
import { listCardConnectors } from '../../../device/connectors/cardConnectors';
import { joinConnectorTypeNames } from '../../../device/connectors/connectorCheckItems';
import { isInputConnector } from '../../../device/connectors/connectorDirection';
import { describeSignal } from '../../../device/connectors/describeSignal';
import { isLinked } from '../../../device/connectors/inputGroups';
import { countSignalInterfaces } from '../../../device/connectors/linkStates';
import { readSilkscreenKeyOrder } from '../../../device/connectors/silkscreenKeys';
import { summarizeInterfaceSignal } from '../../../device/connectors/sourceSignal';
import { DeviceTreeClickEvent } from '../../../foundation/enums/interface';
import { LocaleContext } from '../../../foundation/instances/localeContext';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import { INTERFACE_TYPE_NAME } from '../../../foundation/tables/interfaceTypeNames';
import type { SubcardRecord } from '../../../foundation/types/device';
import type { InterfaceRecord } from '../../../foundation/types/interface';
import { InterfaceIcon } from '../../../foundation/ui/InterfaceIcon';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { formatSize } from '../../../foundation/utils/formatTiming';
import { toCardClick } from '../../attributes/cardClick';
import { chooseConnector } from '../../attributes/chooseConnector';
import { isSameClick, lastDeviceClickAtom } from '../../attributes/deviceClick';
import { describeCardFault, isEmptySlot } from '../condition/cardStates';

/** The cards of a device by slot, each with its connectors and their signal. */
export function DeviceCards({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  // The value is dropped on purpose: the sorted cards below are fetched by a plain call, which
  // subscribes to nothing. Without this line a change of the card list alone would not draw the
  // cards again.
  useDeviceSection(sn, DeviceStoreKey.subcardList);
  // Inputs that other devices share with this one name slots of those.
  const interfaces = (useDeviceSection(sn, DeviceStoreKey.interfaceList) ?? []).filter((one) => !isLinked(one));
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  // The order depends on the description alone, so it is not read again each time a signal
  // changes.
  const keys = useMemo(() => readSilkscreenKeyOrder(description), [description]);
  const { locale } = useContext(LocaleContext);
  const cards = getSortedSubcardsAndInterfaces(sn).subcards.filter((card) => !isEmptySlot(card));
  // Stands after all the hooks, since React needs the same hooks to run on every render, with or
  // without cards.
  if (cards.length === 0) return null;

  /**
   * Gives the place of a connector as it is printed on the device. Connectors without a print come last, by their
   * number.
   */
  const placeOf = ({ interfaceIdObj: { slotId, connectorId } }: InterfaceRecord) => {
    const place = keys.findIndex(({ slot, connector }) => slot === slotId && connector === connectorId);
    // Adding the length puts unprinted connectors behind all printed ones. With 12 keys, the third
    // printed connector gets 2, and an unprinted one with the number 3 gets 15.
    return place < 0 ? keys.length + connectorId : place;
  };
  // The heading counts inputs only, so outputs change neither the live number nor the total. A
  // device without inputs shows no count.
  const inputs = interfaces.filter(isInputConnector);

  // The key joins slot and model because two cards can share a slot, and the slot alone would then
  // give React the same key twice.
  return (
    <section>
      <h2 className="group-title">
        {formatMessage({ id: 'device-home-cards' })}
        {inputs.length > 0 && (
          <span>
            {formatMessage(
              { id: 'device-home-inputs-live' },
              { count: countSignalInterfaces(inputs), total: inputs.length },
            )}
          </span>
        )}
      </h2>
      <ul className="cards">
        {cards.map((card) => (
          <Card
            key={`${card.slotId} ${card.modelId}`}
            sn={sn}
            card={card}
            name={getSubcardDisplayName(card, description, locale)}
            connectors={listCardConnectors(interfaces, card).sort((a, b) => placeOf(a) - placeOf(b))}
          />
        ))}
      </ul>
    </section>
  );
}

/** Sums up what is plugged into a card, in a few words. */
function summarizeConnectors(connectors: InterfaceRecord[]): string {
  // Connectors without a timing leave both measures undefined. Empty parts are filtered out before
  // joining, so the names `HDMI，DP` with an empty size give `HDMI · DP`, without a dot at the end.
  const { horizontal, vertical } = summarizeInterfaceSignal(connectors).actualTiming ?? {};
  const size = formatSize({ width: horizontal?.addTime, height: vertical?.addTime });
  // The names come with a Chinese comma between them, whatever the language.
  return [...joinConnectorTypeNames(connectors).split('，'), size].filter(Boolean).join(' · ');
}

interface CardProps {
  sn: string;
  card: SubcardRecord;
  name: string;
  /**
   * Holds this card's connectors only, already sorted. It may be empty, and the card then has no
   * list.
   */
  connectors: InterfaceRecord[];
}

/**
 * Draws one card with its fault or normal state. Its name works as a toggle that shows whether
 * this card was the last thing clicked, on whichever page that click was made.
 */
function Card({ sn, card, name, connectors }: CardProps) {
  const formatMessage = useFormatMessage();
  // One value drives both the colour and the words of the mark, so they cannot disagree.
  const fault = describeCardFault(card);
  // Every card follows the same atom, so one click renders them all again. That is why the
  // connectors below are memoized.
  const clicked = useAtomValue(lastDeviceClickAtom);
  // Keeps the same function between renders while `sn` stays. A new one each time would defeat the
  // `memo` around `Connector`.
  const pickConnector = useCallback(
    (payload: InterfaceRecord) => chooseConnector(sn, { type: DeviceTreeClickEvent.clickInterface, payload }),
    [sn],
  );
  // The click is built anew on each render, so it is compared with the stored one by `isSameClick`
  // and not by identity.
  const click = toCardClick(sn, card, useDeviceSection(sn, DeviceStoreKey.xml));
  // A connector is marked only if both the device and the interface id match, because an id by
  // itself does not say which device was clicked.
  return (
    <li className="tile" data-slot={card.slotId}>
      <header>
        <h3 className="ellipsis" title={name}>
          <button
            type="button"
            aria-pressed={isSameClick(clicked, click)}
            onClick={() => lastDeviceClickAtom.set(click)}
          >
            {name}
          </button>
          <small className="quiet">{summarizeConnectors(connectors)}</small>
        </h3>
        <StateMark tone={fault ? 'error' : 'good'}>{formatMessage({ id: fault ?? 'normal-load' })}</StateMark>
      </header>
      {connectors.length > 0 && (
        <ul>
          {connectors.map((connector) => (
            <Connector
              key={connector.interfaceId}
              connector={connector}
              isActive={clicked?.payload.sn === sn && clicked.payload.interfaceId === connector.interfaceId}
              onClick={pickConnector}
            />
          ))}
        </ul>
      )}
    </li>
  );
}

/**
 * Takes a plain boolean and not the click itself, so a new click changes the props only of rows
 * that gain or lose the mark.
 */
interface ConnectorProps {
  connector: InterfaceRecord;
  /** Whether the settings of the connector are shown. */
  isActive: boolean;
  /**
   * Gets the connector handed back, which lets one shared function serve all the rows.
   */
  onClick(connector: InterfaceRecord): void;
}

/**
 * Skips rendering while its three props stay the same, which matters because a click anywhere
 * renders every card.
 */
const Connector = memo(function Connector({ connector, isActive, onClick }: ConnectorProps) {
  const formatMessage = useFormatMessage();
  const { alias, connectorInfo } = connector.auxiliaryInfo;
  const { name } = connector.general;
  // The timing, where there is one, takes the place of the words in the mark. The words then
  // remain in the tooltip.
  const { tone, textId, timing } = describeSignal(connector);
  const text = formatMessage({ id: textId });
  // The types without a text are called by their standard in every language.
  const typeName = INTERFACE_TYPE_NAME[connectorInfo.type];
  const type = typeName === 'Audio' ? formatMessage({ id: 'device-home-audio' }) : typeName;
  // The name is written only where it differs from the alias. An input `IN1` still named `IN1`
  // shows just its type on the button, while one renamed `Camera` shows `Camera` and the type.
  return (
    <li data-interface={connector.interfaceId}>
      <span className="quiet ellipsis">{alias}</span>
      <InterfaceIcon type={connectorInfo.type} state={connector.state} />
      <button
        type="button"
        className="ellipsis"
        title={name}
        aria-pressed={isActive}
        onClick={() => onClick(connector)}
      >
        {name !== alias && `${name} `}
        <small className="quiet">{type}</small>
      </button>
      <StateMark tone={tone} title={text}>
        {timing || text}
      </StateMark>
    </li>
  );
});
