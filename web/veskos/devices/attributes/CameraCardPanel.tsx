import { useContext, useEffect, useState } from 'react';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { describeRefusal } from '../../api/changes/tellRefusal';
import { type Failure, isSuccess } from '../../api/client/serviceReply';
import { getNodeIpcCard } from '../../api/endpoints/nodeCards';
import { getSubcardDisplayName } from '../../device/cards/describedCardNames';
import { findCardAt } from '../../device/connectors/cardConnectors';
import { retryUntilDone } from '../../device/core/Retry';
import { useDeviceObstacle } from '../../device/settings/useDeviceObstacle';
import { SUBCARD_ONLINE_VALUES } from '../../foundation/enums/cards';
import { LocaleContext } from '../../foundation/instances/localeContext';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { NetworkAddress } from '../../foundation/types/deviceSettings';
import { FactList } from '../../foundation/ui/FactList';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { RetryAlert } from '../../foundation/ui/RetryAlert';
import { EMPTY_VALUE_TEXT } from '../../foundation/utils/emptyValue';
import { AttributePanel } from './AttributePanel';
import type { DeviceTreeClick } from './deviceClick';
import { NothingChosen } from './NothingChosen';

/** Where a card that decodes IP cameras is to be found in the network. Nothing of it can be set here. */
export function CameraCardPanel({ sn, slotId, ...clicked }: DeviceTreeClick['payload']) {
  const formatMessage = useFormatMessage();
  const card = findCardAt(useDeviceSection(sn, DeviceStoreKey.subcardList), { ...clicked, slotId });
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const obstacle = useDeviceObstacle(sn);
  const { locale } = useContext(LocaleContext);
  const modelId = card && SUBCARD_ONLINE_VALUES.includes(card.online) ? card.modelId : undefined;
  const [network, setNetwork] = useState<NetworkAddress>();
  const [failure, setFailure] = useState<Failure>();
  const [attempt, setAttempt] = useState(0);
  useEffect(() => {
    setFailure(undefined);
    if (slotId === undefined || modelId === undefined || obstacle) return;
    return retryUntilDone(async (isWanted) => {
      const reply = await getNodeIpcCard({ slotId, modelId }, { sn });
      if (!isWanted()) return true;
      // The address that the card had last stays, as it is wanted most when the card cannot be reached.
      if (isSuccess(reply)) setNetwork(reply.data.network);
      setFailure(isSuccess(reply) ? undefined : reply);
      return isSuccess(reply) || !reply.isUnanswered;
    });
  }, [sn, slotId, modelId, obstacle, attempt]);
  if (!card || modelId === undefined) return <NothingChosen />;

  const modeId = network?.dhcp ? 'device-info-network-dynamic' : 'device-info-network-static';
  const facts = [
    ['opt-address-mode', network && formatMessage({ id: modeId })],
    ['device-info-network-ip', network?.ip],
    ['device-info-network-mask', network?.netmask],
    ['device-info-network-gateway', network?.gateway],
  ] as const;
  return (
    <AttributePanel title={getSubcardDisplayName(card, description, locale)}>
      <div className="attribute-sections">
        <FoldingSection titleId="device-home-network">
          {failure && <RetryAlert title={describeRefusal(failure)} onRetry={() => setAttempt(attempt + 1)} />}
          {obstacle && !network ? (
            <p className="no-rows">{formatMessage({ id: obstacle })}</p>
          ) : (
            <FactList className="input-facts" facts={facts} unknown={EMPTY_VALUE_TEXT} />
          )}
        </FoldingSection>
      </div>
    </AttributePanel>
  );
}
