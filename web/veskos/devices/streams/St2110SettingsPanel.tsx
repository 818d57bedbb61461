/*
 * Draws how the card behind a stream connector takes part in its network: address forms for its
 * one or two ports, a section for each clock group, the switch for error correction, and the IGMP
 * version as plain text. The card and its setting state are looked up in the device's sections, so
 * the panel follows the store. One obstacle text is worked out up front and handed to the forms,
 * the clock sections and the switch. Changes to the clock and to error correction go out as card
 * commands.
 */
import { CustomSwitch, StateMark } from '../../../kit/controls/smallControls';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { isOutputConnector } from '../../device/connectors/connectorDirection';
import { findStreamPorts } from '../../device/connectors/streamPorts';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { useDeviceObstacle } from '../../device/settings/useDeviceObstacle';
import { IgmpVersion, SubcardSettingStatus, SubcardSettingType } from '../../foundation/enums/cards';
import { PortRole } from '../../foundation/enums/ports';
import { OnOff } from '../../foundation/enums/screen';
import { PtpSyncStatus } from '../../foundation/enums/synchronisation';
import { colon } from '../../foundation/messages/colon';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { SubcardRecord } from '../../foundation/types/device';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { OptPortForm } from '../../inputs/streams/OptPortForm';
import { changeFec, changePtp, PTP_DOMAINS } from '../connectorChoice/cardCommands';
import { PtpSection } from '../connectorChoice/PtpSection';

const IGMP_VERSION_NAMES: Readonly<Record<IgmpVersion, string>> = {
  [IgmpVersion.v1]: 'V1',
  [IgmpVersion.v2]: 'V2',
  [IgmpVersion.V3]: 'V3',
};

/**
 * The panel that says how the card of a stream connector takes part in its network. Its connectors share everything but
 * their addresses.
 */
export function St2110SettingsPanel({ record }: { record: DeviceInterface }) {
  const { sn, slotId, modelId } = record;
  const formatMessage = useFormatMessage();
  const interfaces = useDeviceSection(sn, DeviceStoreKey.interfaceList);
  const cards = useDeviceSection(sn, DeviceStoreKey.subcardList);
  const settingStates = useDeviceSection(sn, DeviceStoreKey.subCardStatusList);

  // Slot and model must both match. While the section is not loaded or holds no such card, the
  // clock and error correction sections are left out, and the IGMP version falls back to V3.
  const card = cards?.find((one) => one.slotId === slotId && one.modelId === modelId);
  const setting = settingStates?.find((one) => one.slotId === slotId && one.modelId === modelId);
  // A setting of whatever type in progress on the card counts as an obstacle, whereas the mark in
  // the section title is drawn for the ip type only.
  const isSetting = setting?.status === SubcardSettingStatus.setting;
  const settingNote = formatMessage(
    { id: 'st2110.setup.loadingMsg' },
    { item: formatMessage({ id: 'st2110.panel.optical' }) },
  );
  // The reasons have an order: an obstacle of the device, then a locked connector, then a card
  // that is still being set. A locked connector on such a card therefore gives the text of
  // interface-locked. With no reason the obstacle stays undefined, which keeps the error
  // correction switch enabled.
  const obstacleId = useDeviceObstacle(sn) ?? (record.disabledAttribute ? 'interface-locked' : undefined);
  const obstacle = obstacleId ? formatMessage({ id: obstacleId }) : isSetting ? settingNote : undefined;

  const { mainInterface, backupInterface } = findStreamPorts(record, interfaces ?? []);
  const main = { ...mainInterface, sn };
  // Without a second port this must stay undefined and not become an object with just a serial
  // number, since the main form receives it as its other port.
  const backup = backupInterface && { ...backupInterface, sn };
  const isOutput = isOutputConnector(record);
  // The text is used only for a clock that is switched on and unlocked. One that is switched off
  // gets no warning, whatever its sync status.
  const unlocked = formatMessage({ id: isOutput ? 'st2110.ptp.warning.output' : 'st2110.ptp.warning' });
  // The keys contain the interface id, so that another connector gets freshly mounted forms and
  // clock sections instead of the local state of the previous one. Clock groups are numbered only
  // when there are several: two are titled 1 and 2, a single one has no title. The index goes
  // along with a change to tell changePtp which group is meant.
  return (
    <>
      <FoldingSection
        titleId="st2110.panel.optical"
        tools={
          isSetting &&
          setting.type === SubcardSettingType.ip && (
            <StateMark tone="active" title={settingNote}>
              …
            </StateMark>
          )
        }
      >
        {main.netInfo && (
          <OptPortForm key={main.interfaceId} port={main} other={backup} role={PortRole.main} obstacle={obstacle} />
        )}
        {backup?.netInfo && (
          <OptPortForm key={backup.interfaceId} port={backup} other={main} role={PortRole.backup} obstacle={obstacle} />
        )}
      </FoldingSection>
      {card?.ptpInfo?.map((group, index, groups) => (
        <PtpSection
          key={`${group.groupId} ${record.interfaceId}`}
          info={group}
          limits={PTP_DOMAINS}
          title={groups.length > 1 ? String(index + 1) : undefined}
          obstacle={obstacle}
          warning={group.syncEnable === OnOff.on && group.syncStatus === PtpSyncStatus.Unlocked ? unlocked : undefined}
          onChange={(change) => void changePtp(sn, slotId, change, index)}
        />
      ))}
      {card && <FecSection sn={sn} card={card} obstacle={obstacle} />}
      <FoldingSection titleId="st2110.panel.igmp">
        <div className="fenn-field-row" data-field="igmpVersion">
          <span className="fenn-field-label">{formatMessage({ id: 'st2110.igmp.version' })}</span>
          <span>{IGMP_VERSION_NAMES[card?.igmpVersion ?? IgmpVersion.V3]}</span>
        </div>
      </FoldingSection>
    </>
  );
}

interface FecSectionProps {
  sn: string;
  card: SubcardRecord;
  /**
   * Doubles as the tooltip of the row. Undefined means that the switch can be used, so an empty
   * text would still disable it.
   */
  obstacle: string | undefined;
}

/**
 * The switch for error correction, with which packets carry what it takes to repair lost ones. It shows what the card
 * reports.
 */
function FecSection({ sn, card, obstacle }: FecSectionProps) {
  // No state is kept here. A click hands the wanted value to changeFec, and checked follows the
  // card's record, so it stays as it was if the record does not change. A card without fecEnable
  // is shown as off.
  const formatMessage = useFormatMessage();
  const label = formatMessage({ id: 'st2110.fec.status' });
  return (
    <FoldingSection titleId="st2110.panel.fec">
      <div className="fenn-field-row" data-field="fecEnable" title={obstacle}>
        <span className="fenn-field-label">{label}</span>
        <CustomSwitch
          size="small"
          aria-label={`FEC${colon()}${label}`}
          checked={card.fecEnable === OnOff.on}
          disabled={obstacle !== undefined}
          onChange={(isOn) => void changeFec(sn, card, isOn ? OnOff.on : OnOff.off)}
        />
      </div>
      <p className="timing-note">{formatMessage({ id: 'st2110.panel.fec.tips' })}</p>
    </FoldingSection>
  );
}
