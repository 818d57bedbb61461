import { memo, useContext, useMemo } from 'react';
import { StateMark } from '../../../../kit/controls/smallControls';
import { getSubcardDisplayName } from '../../../device/cards/cardNames';
import { describeSignal } from '../../../device/connectors/describeSignal';
import { countSignalInterfaces } from '../../../device/connectors/linkStates';
import { readSilkscreenKeyOrder } from '../../../device/connectors/silkscreenKeys';
import { InterfaceCategory } from '../../../foundation/enums/interface';
import { LocaleContext } from '../../../foundation/instances/localeContext';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import { INTERFACE_TYPE_NAME } from '../../../foundation/tables/interfaceTypeNames';
import type { SubcardRecord } from '../../../foundation/types/device';
import type { InterfaceRecord } from '../../../foundation/types/interface';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { describeCardFault, isEmptySlot } from '../condition/cardStates';

/** The cards by slot, each with its connectors and their signal. */
export function DeviceCards({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const cards = (useDeviceSection(sn, DeviceStoreKey.subcardList) ?? []).filter((card) => !isEmptySlot(card));
  const interfaces = useDeviceSection(sn, DeviceStoreKey.interfaceList) ?? [];
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const keys = useMemo(() => readSilkscreenKeyOrder(description), [description]);
  const { locale } = useContext(LocaleContext);
  if (cards.length === 0) return null;
  const bySlot = cards.toSorted((a, b) => a.slotId - b.slotId);

  /** As printed on the device. Connectors without a print come last, by their number. */
  const placeOf = ({ interfaceIdObj: { slotId, connectorId } }: InterfaceRecord) => {
    const place = keys.findIndex(({ slot, connector }) => slot === slotId && connector === connectorId);
    return place < 0 ? keys.length + connectorId : place;
  };
  const inputs = interfaces.filter(
    ({ auxiliaryInfo }) => auxiliaryInfo.connectorInfo.interfaceType === InterfaceCategory.Input,
  );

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
        {bySlot.map((card) => (
          <Card
            key={card.slotId}
            card={card}
            name={getSubcardDisplayName(card, description, locale)}
            connectors={interfaces
              .filter(({ interfaceIdObj }) => interfaceIdObj.slotId === card.slotId)
              .sort((a, b) => placeOf(a) - placeOf(b))}
          />
        ))}
      </ul>
    </section>
  );
}

function Card({ card, name, connectors }: { card: SubcardRecord; name: string; connectors: InterfaceRecord[] }) {
  const formatMessage = useFormatMessage();
  const fault = describeCardFault(card);
  return (
    <li className="tile" data-slot={card.slotId}>
      <header>
        <h3 className="ellipsis" title={name}>
          {name}
        </h3>
        <StateMark tone={fault ? 'error' : 'good'}>{formatMessage({ id: fault ?? 'normal-load' })}</StateMark>
      </header>
      {connectors.length > 0 && (
        <ul>
          {connectors.map((connector) => (
            <Connector key={connector.interfaceId} connector={connector} />
          ))}
        </ul>
      )}
    </li>
  );
}

const Connector = memo(function Connector({ connector }: { connector: InterfaceRecord }) {
  const formatMessage = useFormatMessage();
  const { alias, connectorInfo } = connector.auxiliaryInfo;
  const { name } = connector.general;
  const { tone, textId, timing } = describeSignal(connector);
  const text = formatMessage({ id: textId });
  // The other types are called by their standard in every language.
  const typeName = INTERFACE_TYPE_NAME[connectorInfo.type];
  const type = typeName === 'Audio' ? formatMessage({ id: 'device-home-audio' }) : typeName;
  return (
    <li data-interface={connector.interfaceId}>
      <span className="quiet ellipsis">{alias}</span>
      <span className="ellipsis" title={name}>
        {name !== alias && `${name} `}
        <small className="quiet">{type}</small>
      </span>
      <StateMark tone={tone} title={text}>
        {timing ?? text}
      </StateMark>
    </li>
  );
});
