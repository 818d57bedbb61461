/*
 * Shows the state of a Dante module and edits its mode and the networks of its ports. What the
 * device reports is overlaid with what the operator has typed, and the result is what the panels
 * draw, check and send. Apply and reset only open a question; agreeing to it writes the settings
 * and then restarts the device. Typed values are kept per device outside the component, so they
 * survive a change of tab, and are dropped once the device has taken them.
 */
import { useEffect, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SelectWithSuffix, StateMark } from '../../../kit/controls/smallControls';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { ActionDialog } from '../../api/changes/ActionDialog';
import type { DantePorts } from '../../device/connectors/dantePorts';
import type { AddressFlaws } from '../../device/network/addressFlaws';
import { type PortNetwork, toPortNetwork } from '../../device/network/portNetwork';
import { keepDrafts } from '../../device/settings/keepDrafts';
import { useDeviceObstacle } from '../../device/settings/useDeviceObstacle';
import { DanteMode, DanteNetCapability, DanteStatus } from '../../foundation/enums/audio';
import { PowerMode } from '../../foundation/enums/device';
import { PortRole } from '../../foundation/enums/ports';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { DanteInfo } from '../../foundation/types/deviceSettings';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { FactList } from '../../foundation/ui/FactList';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { EMPTY_VALUE_TEXT } from '../../foundation/utils/emptyValue';
import { PortNetworkFields } from '../../inputs/streams/PortNetworkFields';
import { ScreensAtStake } from '../settings/ScreensAtStake';
import { switchPower } from '../settings/switchPower';
import {
  type DanteSettings,
  findPortFlaws,
  hasDanteChanged,
  hasRedundancyConflict,
  isDanteAtDefaults,
  listPortsInUse,
  needsDanteUpdate,
  resetDante,
  writeDante,
} from './danteNetwork';

const MODES: readonly (readonly [DanteMode, MessageId])[] = [
  [DanteMode.switch, 'dante-mode-switch'],
  [DanteMode.redundancy, 'dante-mode-redundancy'],
];
const PORT_TITLES = {
  [PortRole.main]: 'dante-interface-main',
  [PortRole.backup]: 'dante-interface-backup',
} as const satisfies Record<PortRole, MessageId>;

/**
 * Holds only what was changed. A missing mode, port or field means that the device's value
 * applies.
 */
interface TypedSettings {
  mode?: DanteMode;
  ports: Partial<Record<PortRole, Partial<PortNetwork>>>;
}

/**
 * Lives in the module and is keyed by the serial number, so it outlasts the component that reads
 * it on mounting.
 */
const left = keepDrafts<TypedSettings>();

/**
 * The tab for the Dante module of a device and its two network ports. New settings take effect once the device has
 * restarted.
 */
export function DanteBasicTab({ sn, main, backDanteInfo }: DantePorts & { sn: string }) {
  const formatMessage = useFormatMessage();
  const info = useDeviceSection(sn, DeviceStoreKey.danteInfo);
  // The typed mode and addresses. They are there only when the operator has changed them; all else follows the device.
  const [typedMode, setTypedMode] = useState(left.get(sn)?.value.mode);
  const [typed, setTyped] = useState(left.get(sn)?.value.ports ?? {});
  // What was typed stays while another connector is shown.
  useEffect(
    () => void left.set(sn, { value: { mode: typedMode, ports: typed }, base: { ports: {} } }),
    [sn, typedMode, typed],
  );
  // Flaws come from the check before the question, while `occupied` names the port whose address
  // was refused during writing.
  const [flaws, setFlaws] = useState<Partial<Record<PortRole, AddressFlaws>>>({});
  const [occupied, setOccupied] = useState<PortRole>();
  /** The settings that are sent once the operator has agreed to the restart. Without any, those that are shown then. */
  const [asked, ask] = useState<{ wanted?: DanteSettings; roles?: readonly PortRole[] }>();

  const records = { [PortRole.main]: main, [PortRole.backup]: backDanteInfo };
  // The index serves as the role, so the order of this array has to match the values of
  // `PortRole`. A port that is absent or has no network data is dropped here, and so gets no entry
  // in the settings below.
  const ports = [main, backDanteInfo].flatMap((port, role: PortRole) =>
    port?.netInfo ? { role, interfaceId: port.interfaceId } : [],
  );
  // Until the module's data has arrived, the mode counts as switch.
  const stored: DanteSettings = {
    mode: info?.danteMode ?? DanteMode.switch,
    ports: Object.fromEntries(ports.map(({ role }) => [role, records[role] && toPortNetwork(records[role])])),
  };
  const shown: DanteSettings = {
    mode: typedMode ?? stored.mode,
    ports: Object.fromEntries(ports.map(({ role }) => [role, { ...stored.ports[role], ...typed[role] }])),
  };
  const isEditable = info?.netCapability === DanteNetCapability.support;
  const obstacleId = useDeviceObstacle(sn);
  const obstacle = obstacleId && formatMessage({ id: obstacleId });
  const hasConflict = hasRedundancyConflict(shown);

  // Adds the part to what was typed for this port and removes the marks of this port alone, since
  // they were about the old value. It builds a new object each time, on which the comparison after
  // a successful write relies.
  function change(role: PortRole, part: Partial<PortNetwork>): void {
    setTyped({ ...typed, [role]: { ...typed[role], ...part } });
    setFlaws({ ...flaws, [role]: undefined });
    if (occupied === role) setOccupied(undefined);
  }

  // Checks only the ports that the shown mode uses and marks their flaws. With no flaw and no
  // conflict it asks with an empty object, so the settings are taken when the operator agrees and
  // include what the device has reported by then.
  function apply(): void {
    const found = Object.fromEntries(listPortsInUse(shown).map((role) => [role, findPortFlaws(shown.ports[role])]));
    setFlaws(found);
    if (!hasConflict && Object.values(found).every((of) => Object.keys(of).length === 0)) ask({});
  }

  // Writes first and restarts only after that has succeeded. After Apply, `confirmed` is empty and
  // the shown settings are sent. After a reset it carries the defaults, with the ports in use
  // under the stored mode. After a refused restart its list of roles is empty. A returned failure
  // keeps the dialog open and is shown in it.
  async function applyAndReboot(confirmed: NonNullable<typeof asked>) {
    const { wanted = shown, roles = listPortsInUse(wanted) } = confirmed;
    let isOccupied = false;
    const failure = await writeDante(sn, ports, { stored, wanted, roles }, (role) => {
      isOccupied = true;
      // The refused address is marked at its field, where another one can be typed at once.
      if (confirmed.wanted) setTyped(confirmed.wanted.ports);
      // For a reset, the typed values were first replaced by the ones sent, so the mark stands
      // beside the address that was really refused.
      setOccupied(role);
    });
    // A taken address is reported as no failure, which closes the dialog and leaves the mark at
    // the field to explain it. Either way the restart is not reached.
    if (failure) return isOccupied ? undefined : failure;
    // The marks are about addresses that these have replaced.
    setFlaws({});
    setOccupied(undefined);
    // The question can be closed before the answer. What was typed or asked since then stays.
    setTyped((newest) => (newest === typed ? {} : newest));
    // The mode is compared by its value and the addresses by their object: typing an address again
    // counts as a new change, while choosing another mode and then the same one does not.
    setTypedMode((newest) => (newest === typedMode ? undefined : newest));
    // After a refused restart only that is tried again: in its new mode, the module may refuse the old addresses.
    ask((newest) => (newest === confirmed ? { wanted, roles: [] } : newest));
    // A refused restart is handed back as the failure, so the dialog offers it again with the
    // settings remembered just before.
    return switchPower(sn, PowerMode.restart);
  }

  // The port panels follow the shown mode, so choosing another one changes which ports appear
  // before anything is sent. An address that was refused, or a backup port in conflict, is marked
  // as not free. An obstacle disables the fields and buttons and gives its text as their title.
  return (
    <>
      <DanteSoftwareInfoPanel
        sn={sn}
        danteSoftWareInfo={info}
        isSupportDanteNetCapability={isEditable}
        danteMode={shown.mode}
        obstacle={obstacle}
        onDanteModeChange={setTypedMode}
      />
      {listPortsInUse(shown).map((role) => (
        <DantePortPanel
          key={role}
          role={role}
          port={records[role]}
          value={shown.ports[role]}
          flaws={flaws[role]}
          isFree={occupied !== role && !(hasConflict && role === PortRole.backup)}
          isEditable={isEditable}
          isDisabled={obstacle !== undefined}
          onChange={(part) => change(role, part)}
        />
      ))}
      {isEditable && (
        <div className="stream-actions dante-actions" title={obstacle}>
          <KitButton
            data-command="reset"
            disabled={obstacle !== undefined || isDanteAtDefaults(shown)}
            onClick={() => ask({ wanted: resetDante(stored), roles: listPortsInUse(stored) })}
          >
            {formatMessage({ id: 'device-info-network-reset' })}
          </KitButton>
          <KitButton
            type="primary"
            data-command="apply"
            disabled={obstacle !== undefined || !hasDanteChanged(stored, shown)}
            onClick={apply}
          >
            {formatMessage({ id: 'common-action-apply' })}
          </KitButton>
        </div>
      )}
      {asked && (
        <ActionDialog
          tip="infoTips"
          widthPx={440}
          titleId="common-title-tips"
          okId="dante-network-ip-reboot-immediate"
          act={() => applyAndReboot(asked)}
          onClose={() => ask(undefined)}
        >
          <p>{formatMessage({ id: 'dante-network-ip-apply-confirm' })}</p>
          <ScreensAtStake snList={[sn]} />
        </ActionDialog>
      )}
    </>
  );
}

/**
 * `danteMode` is the mode as shown, with the operator's choice in it, and can differ from the one
 * in `danteSoftWareInfo`.
 */
interface DanteSoftwareInfoPanelProps {
  sn: string;
  danteSoftWareInfo: DanteInfo | undefined;
  isSupportDanteNetCapability: boolean;
  danteMode: DanteMode;
  obstacle: string | undefined;
  onDanteModeChange(mode: DanteMode): void;
}

function DanteSoftwareInfoPanel(props: DanteSoftwareInfoPanelProps) {
  const { sn, danteSoftWareInfo: info, isSupportDanteNetCapability, danteMode, obstacle, onDanteModeChange } = props;
  const formatMessage = useFormatMessage();
  // Any status other than normal is drawn as an error, but without data from the module there is
  // no mark at all.
  const isNormal = info?.danteStatus === DanteStatus.normal;
  const modeLabel = formatMessage({ id: 'dante-software-mode' });
  const status = info && (
    <StateMark tone={isNormal ? 'good' : 'error'}>
      {formatMessage({ id: isNormal ? 'dante-status-normal' : 'dante-status-abnormal' })}
    </StateMark>
  );
  // Each value is undefined until the module's data has arrived, and the list is given a text for
  // unknown values.
  const facts = [
    ['dante-software-status', status],
    ['dante-software-id', info?.danteId],
    ['dante-firmware-version', info?.danteVersion],
    ['dante-hardware-version', info?.softwareVersion],
    ['dante-boot-version', info?.bootVersion],
  ] as const;
  // The choice of mode is drawn only for a module whose network can be set. Its value is turned
  // into a number before it is passed on, because the modes are numeric.
  return (
    <FoldingSection titleId="dante-software-info">
      <FactList className="input-facts" facts={facts} unknown={EMPTY_VALUE_TEXT} />
      {info && needsDanteUpdate(sn, info) && (
        <p className="dante-update">{formatMessage({ id: 'dante-module-upgrade-tip' })}</p>
      )}
      {isSupportDanteNetCapability && (
        <div className="fenn-field-row" data-field="danteMode" title={obstacle}>
          <span className="fenn-field-label">{modeLabel}</span>
          <SelectWithSuffix
            size="small"
            aria-label={modeLabel}
            value={danteMode}
            disabled={obstacle !== undefined}
            options={MODES.map(([value, id]) => ({ value, label: formatMessage({ id }) }))}
            onChange={(mode) => onDanteModeChange(Number(mode))}
          />
        </div>
      )}
    </FoldingSection>
  );
}

/**
 * `port` is what the device has reported, and `value` the same network with the typed fields over
 * it.
 */
interface DantePortPanelProps {
  role: PortRole;
  port: InterfaceRecord | undefined;
  value: PortNetwork | undefined;
  flaws: AddressFlaws | undefined;
  isFree: boolean;
  isEditable: boolean;
  isDisabled: boolean;
  onChange(part: Partial<PortNetwork>): void;
}

function DantePortPanel({
  role,
  port,
  value,
  flaws = {},
  isFree,
  isEditable,
  isDisabled,
  onChange,
}: DantePortPanelProps) {
  const formatMessage = useFormatMessage();
  const stored = port && toPortNetwork(port);
  // Without network data there is nothing to show or edit. The check follows the hook, which has
  // to run in each render.
  if (!port?.netInfo || !stored || !value) return null;
  const titleId = PORT_TITLES[role];
  // An editable port lists only its MAC address here, since the fields below show the rest.
  // Otherwise ip, netmask and gateway are listed as plain facts.
  const facts = [
    ['device-info-base-mac', port.netInfo.mac],
    ...(isEditable
      ? []
      : ([
          ['device-info-network-ip', value.ip],
          ['device-info-network-mask', value.netmask],
          ['device-info-network-gateway', value.gateway],
        ] as const)),
  ] as const;
  // The fields get both the stored and the edited network. `PortRole[role]` turns the number of
  // the role into its name for the attribute.
  return (
    <FoldingSection titleId={titleId}>
      <FactList className="input-facts" facts={facts} unknown={EMPTY_VALUE_TEXT} />
      {isEditable && (
        <fieldset className="stream-form" data-role={PortRole[role]}>
          <PortNetworkFields
            role={role}
            value={value}
            stored={stored}
            flaws={flaws}
            isFree={isFree}
            isDisabled={isDisabled}
            onChange={onChange}
            title={formatMessage({ id: titleId })}
          />
        </fieldset>
      )}
    </FoldingSection>
  );
}
