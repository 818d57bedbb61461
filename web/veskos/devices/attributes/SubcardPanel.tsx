import { type ReactNode, useContext, useEffect, useMemo, useState } from 'react';
import { getSubcardDisplayName } from '../../device/cards/describedCardNames';
import { findCardAt, listCardConnectors } from '../../device/connectors/cardConnectors';
import { DEINTERLACED_LIMIT } from '../../device/connectors/interfaceFacts';
import { type CardPanelFlags, readCardPanelFlags } from '../../device/featureFiles/cardFeatures';
import { useDeviceObstacle } from '../../device/settings/useDeviceObstacle';
import { SUBCARD_ONLINE_VALUES, SubcardType } from '../../foundation/enums/cards';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { InterfaceType } from '../../foundation/enums/interface';
import { LocaleContext } from '../../foundation/instances/localeContext';
import { logger } from '../../foundation/logging/logger';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { SubcardRecord } from '../../foundation/types/device';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { listInputsOnAir } from '../../inputs/sources/inputsOnAir';
import { isInputShownIn } from '../../inputs/sources/sourceUse';
import { MvrCardSection } from '../../screens/multiviewer/MvrCardSection';
import { ConnectorChoiceSection } from '../connectorChoice/ConnectorChoiceSection';
import { applyConnectorChoice, changePtp, PTP_DOMAINS } from '../connectorChoice/cardCommands';
import { buildConnectorGroups, buildFirstGroup, supportsConnectorSelect } from '../connectorChoice/connectorGroups';
import { StInterlacedDistributionPanel } from '../connectorChoice/InterlaceSection';
import { PtpSection } from '../connectorChoice/PtpSection';
import { FiberPortsSection } from '../fibres/FiberPortsSection';
import { useFiberPortConfigs } from '../fibres/fiberPorts';
import { AttributePanel } from './AttributePanel';
import type { DeviceTreeClick } from './deviceClick';
import { formatIndexList } from './formatIndexList';
import { NothingChosen } from './NothingChosen';

/** The panel with the settings of a card. */
export function SubcardPanel({ sn, slotId, ...clicked }: DeviceTreeClick['payload']) {
  const card = findCardAt(useDeviceSection(sn, DeviceStoreKey.subcardList), { ...clicked, slotId });
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const device = useDeviceSection(sn, DeviceStoreKey.baseInfo);
  const { fiberConfs } = useFiberPortConfigs(device, description, slotId, card?.modelId);
  const { locale } = useContext(LocaleContext);
  const formatMessage = useFormatMessage();
  const isOnline = card !== undefined && SUBCARD_ONLINE_VALUES.includes(card.online);
  useEffect(() => {
    if (!isOnline) logger.info('子卡非在线状态，不展示子卡属性面板', slotId);
  }, [isOnline, slotId]);
  if (!isOnline) return <NothingChosen />;
  const nothing = fiberConfs.length === 0 && (
    <p className="no-rows">{formatMessage({ id: 'device-card-no-settings' })}</p>
  );
  return (
    <AttributePanel title={getSubcardDisplayName(card, description, locale)}>
      {card.cardType === SubcardType.Input ? (
        // The key begins the sections anew for another card in the same slot, which has other connectors.
        <InputCardSections key={card.modelId} sn={sn} card={card} nothing={nothing} />
      ) : (
        card.cardType !== SubcardType.MVR && nothing
      )}
      <FiberPortsSection key={`fibres ${card.modelId}`} sn={sn} card={card} />
      {card.cardType === SubcardType.MVR && (
        <div className="attribute-sections">
          <MvrCardSection sn={sn} slot={slotId} />
        </div>
      )}
    </AttributePanel>
  );
}

function useCardPanelFlags(modelId: number): CardPanelFlags | undefined {
  const [flags, setFlags] = useState<CardPanelFlags>();
  useEffect(() => {
    let isCurrent = true;
    void readCardPanelFlags(modelId).then((read) => isCurrent && setFlags(read));
    return () => {
      isCurrent = false;
    };
  }, [modelId]);
  return flags;
}

interface InputCardSectionsProps {
  sn: string;
  card: SubcardRecord;
  /** The content for a card without any sections. */
  nothing: ReactNode;
}

/** The sections that say which connectors of an input card work, and which clock it follows. */
function InputCardSections({ sn, card, nothing }: InputCardSectionsProps) {
  const formatMessage = useFormatMessage();
  const { slotId, modelId, ptpInfo } = card;
  const interfaces = useDeviceSection(sn, DeviceStoreKey.interfaceList);
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const layers = useDeviceSection(sn, DeviceStoreKey.layerList);
  const flags = useCardPanelFlags(modelId);
  const isGrouped = flags?.supportNewInterfaceSelector ?? false;

  const own = useMemo(() => listCardConnectors(interfaces, { slotId, modelId }), [interfaces, slotId, modelId]);
  const groups = useMemo(() => {
    if (!supportsConnectorSelect(description, modelId)) return [];
    // Connectors for 10G fibre are left out, as they carry the clock and never a picture.
    const connectors = own.filter(({ type }) => type !== InterfaceType.Fiber_10G);
    const offered = { modelId, connectors };
    return isGrouped ? buildConnectorGroups(description, offered) : [buildFirstGroup(description, offered)];
  }, [description, modelId, own, isGrouped]);

  const liveBkgs = useDeviceSection(sn, DeviceStoreKey.liveBkgSourceList);
  const onAir = useMemo(() => {
    const shown = own.filter((input) => isInputShownIn(RegionFlag.PGM, input, layers, interfaces, liveBkgs));
    return new Set(shown.map(({ interfaceId }) => interfaceId));
  }, [own, layers, interfaces, liveBkgs]);

  const obstacleId = useDeviceObstacle(sn);
  const obstacle = obstacleId && formatMessage({ id: obstacleId });
  const clock = ptpInfo?.[0];
  const ports = own.filter(({ type }) => type === InterfaceType.Fiber_10G).map((_, index) => index + 1);
  if (!flags) return null;
  const hasChoice = groups.some(({ selectorList }) => selectorList.length > 0);
  const maxInterlaced = description?.subcard(modelId)?.number('InterlacedMaxCount') ?? DEINTERLACED_LIMIT;
  if (!hasChoice && !clock && !flags.supportNewInterlaced) return nothing;
  const name = `${sn} ${slotId} ${modelId}`;
  return (
    <div className="attribute-sections">
      {hasChoice && (
        <ConnectorChoiceSection
          name={name}
          reported={groups}
          isPlain={!isGrouped}
          maxInterlaced={Math.min(maxInterlaced, DEINTERLACED_LIMIT)}
          hidesGroupNames={flags.closeShowGroupName}
          onAir={onAir}
          nameOnAir={(ids) =>
            listInputsOnAir(
              own.filter(({ interfaceId }) => ids.includes(interfaceId)).map((input) => ({ ...input, sn })),
            ).join(', ')
          }
          obstacle={obstacle}
          apply={(choice) => applyConnectorChoice(sn, card, choice)}
        />
      )}
      {flags.supportNewInterlaced && (
        <StInterlacedDistributionPanel
          name={name}
          sn={sn}
          connectors={own}
          maxInterlaced={maxInterlaced}
          onAir={onAir}
          obstacle={obstacle}
        />
      )}
      {clock && (
        <PtpSection
          info={clock}
          limits={PTP_DOMAINS}
          notes={ports.length > 0 ? formatIndexList(ports) : undefined}
          obstacle={obstacle}
          onChange={(change) => void changePtp(sn, slotId, change)}
        />
      )}
    </div>
  );
}
