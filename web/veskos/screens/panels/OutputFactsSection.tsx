import { useContext } from 'react';
import { getSubcardDisplayName } from '../../device/cards/describedCardNames';
import { resolveSubcardIdentity } from '../../device/cards/subcardIdentity';
import {
  getStreamAddressText,
  getThreeDFormatText,
  STREAM_CONNECTOR_TYPES,
} from '../../device/connectors/interfaceFacts';
import { getConnectorTypeName, nameConnector } from '../../device/timing/connectorLabel';
import { LocaleContext } from '../../foundation/instances/localeContext';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { TimingAxis } from '../../foundation/types/timing';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { EMPTY_VALUE_TEXT } from '../../foundation/utils/emptyValue';
import { formatTiming } from '../../foundation/utils/formatTiming';
import { useScreenStore } from '../stores/screenStore';
import { FactsSection } from './FactsSection';

const describeAxis = ({ addTime, frontPorch, sync, totalTime }: TimingAxis) =>
  totalTime ? `${addTime} + ${frontPorch} + ${sync} / ${totalTime}` : EMPTY_VALUE_TEXT;

/** What the connector of the one selected output sends, and the card that it belongs to. */
export function OutputFactsSection() {
  const formatMessage = useFormatMessage();
  const { locale } = useContext(LocaleContext);
  const selected = useScreenStore((state) => state.selectInterfaces);
  const output = selected.length === 1 ? selected[0] : undefined;
  const device = useDeviceSection(output?.sn, DeviceStoreKey.baseInfo);
  const interfaces = useDeviceSection(output?.sn, DeviceStoreKey.interfaceList);
  const cards = useDeviceSection(output?.sn, DeviceStoreKey.subcardList);
  const description = useDeviceSection(output?.sn, DeviceStoreKey.xml);
  const record = interfaces?.find(({ interfaceId }) => interfaceId === output?.interfaceId);
  if (!record || !device) return null;

  const { type, general, actualThumbTiming, actualTiming } = record;
  const identity = resolveSubcardIdentity(record, cards ?? []);
  const { connectorCard: card, processingCard } = identity ?? {};
  const hasThreeD = description?.subcard(record.modelId)?.connectorType(type)?.supports('ThreeD') ?? false;
  const isStream = STREAM_CONNECTOR_TYPES.includes(type);
  return (
    <>
      <FactsSection
        name="output-interface-base-info"
        titleId="device-attribute-outputInfoSetting"
        facts={[
          [formatMessage({ id: 'device-info-base-name' }), device.deviceName],
          [formatMessage({ id: 'device-attribute-interfaceName' }), general.name],
          [
            formatMessage({ id: 'device-attribute-interfaceType' }),
            [nameConnector(device.sn, record.interfaceId), getConnectorTypeName(type)].filter(Boolean).join(' · '),
          ],
          [formatMessage({ id: 'device-attribute-resolution' }), formatTiming(actualThumbTiming) || EMPTY_VALUE_TEXT],
          [formatMessage({ id: 'timing-horizontal' }), describeAxis(actualTiming.horizontal)],
          [formatMessage({ id: 'timing-vertical' }), describeAxis(actualTiming.vertical)],
          ...(isStream ? [[formatMessage({ id: 'stream-url' }), getStreamAddressText(record)] as const] : []),
          [formatMessage({ id: 'input-source-format-3D' }), getThreeDFormatText(record, hasThreeD, formatMessage)],
        ]}
      />
      {card && (
        <FactsSection
          name="subcard-base-info"
          titleId="project-subcard"
          facts={[
            [formatMessage({ id: 'device-interface-card-name' }), getSubcardDisplayName(card, description, locale)],
            [formatMessage({ id: 'device-info-base-sn' }), device.sn],
            ...(card.version ? [[formatMessage({ id: 'attr-card-version' }), card.version] as const] : []),
            ...(processingCard?.version
              ? [[formatMessage({ id: 'device-interface-processing-card-version' }), processingCard.version] as const]
              : []),
          ]}
        />
      )}
    </>
  );
}
