/*
 * Draws the IPv4 and DNS fields of a port, checks them on Apply and hands the result to the owner.
 * Values, error marks and the edit flag live in one state: what the operator types goes through
 * change, which can set the edit flag, and what the owner sends goes through setFromData, which
 * cannot. Handlers read that state through live, so that several updates in one click build on
 * each other. Apply first tidies the addresses, then follows one of two rule sets, and calls
 * handleSave only when nothing stops it. Reset asks the operator before the owner is called,
 * unless the owner takes that over.
 */
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { createLogger } from '../../common/logging/logger';
import { KitButton } from '../../kit/controls/buttonAndCollapse';
import { AddressRow, type InputIpHandle } from '../../kit/controls/ipInput';
import { joinClasses } from '../../kit/controls/joinClasses';
import { MessageModal, useConfirmModal } from '../../kit/controls/modals';
import { SelectWithSuffix } from '../../kit/controls/smallControls';
import { useLiveState } from '../../kit/controls/useLiveState';
import { useSteady } from '../../kit/form/useSteady';
import { toast } from '../../kit/toast/toast';
import { AutoDnsMode, DhcpMode } from '../../veskos/foundation/enums/ports';
import { useFormatMessage } from '../messages/lookup';
import { type NetworkSettingsController, useNetworkSettingsController } from './NetworkSettingsController';
import {
  checkAddresses,
  findDnsError,
  isGatewayApart,
  loadSettings,
  mergeSettings,
  type NetworkFormRules,
  type NetworkFormState,
  onNetworkValuesChange,
  toPlainSettings,
  toSubmittedSettings,
} from './networkForm';
import {
  DHCP_MODE_OPTIONS,
  DNS_ERROR_MESSAGES,
  DNS_FIELDS,
  DNS_MODE_OPTIONS,
  defaultGatewayFor,
  dnsDisplayText,
  isIncompleteAddress,
  isStaticDhcp,
  NETWORK_FIELDS,
  NETWORK_FORM_DEFAULTS,
  NETWORK_VERIFY_INITIAL,
  type NetworkSettings,
  padAddressParts,
} from './networkRules';
import './networkSettingsForm.css';

/**
 * What an extended handleSave gets besides the values. With a fixed address proceed does nothing
 * under either rule set; it clears marks only with DHCP.
 */
export interface NetworkSaveOptions {
  /** Takes the error marks away, once the owner has accepted the settings. */
  proceed(): void;
  /** Whether a fixed address was not typed whole, so that nothing has been checked. Only the "legacy" rules say so. */
  isEmptyValid?: boolean;
  /** Fills what is missing in the addresses with zeros. */
  emptyValidClose?(): void;
}

/**
 * For owners that run the reset themselves. The form then neither asks nor ends the edit on its
 * own, so the owner has to call both functions where they are wanted.
 */
export interface NetworkResetOptions {
  /** Takes the shown settings for unchanged and right from now on. */
  executeReset(): void;
  /** Runs the action when the operator agrees to the reset. */
  withDefaultConfirm(action: () => void): void;
}

type InterfaceId = NetworkSettings['interfaceId'];
type SetFormData = (values: Partial<NetworkSettings>) => void;

export interface NetworkSettingsFormProps {
  /** The settings to begin with. Other ones start the form anew. */
  netWorkData: NetworkSettings;
  /** Whether an address may begin with a number up to 255, and not only up to 223. */
  isStream?: boolean;
  disabled?: boolean;
  /**
   * Locks DNS, Reset, the choice of DHCP and those address fields that are marked as off for such
   * a device. Apply still works.
   */
  isVirtualDevice?: boolean;
  /**
   * When false, the DNS rows are not drawn and the servers are not checked, but the loaded ones
   * are still saved with the rest.
   */
  supportDns?: boolean;
  showRequiredIcon?: boolean;
  hasFooter?: boolean;
  footerClassName?: string;
  applyRulesMode?: NetworkFormRules['applyRulesMode'];
  /** How callbacks are called: an "extended" one gets the options too. So does one that has a parameter for them. */
  callbackMode?: 'legacy' | 'extended';
  /**
   * The result is not awaited and does not end the edit: Apply stays open until other settings are
   * loaded or the controller says so. Parameters are counted by the function's length, which
   * leaves out rest parameters and those from the first default value on.
   */
  handleSave?(values: NetworkSettings, options?: NetworkSaveOptions): unknown;
  handleReset?(interfaceId: InterfaceId, setFromData: SetFormData, options?: NetworkResetOptions): unknown;
  controller?: NetworkSettingsController;
}

const logger = createLogger();

/**
 * Highest first number of an address. The DNS inputs use the stream limit whatever isStream says.
 */
const FIRST_MAX = { stream: 255, device: 223 } as const;

/** The form for the IPv4 settings of one network port. It checks them, and its owner saves them. */
export function NetworkSettingsForm(props: NetworkSettingsFormProps) {
  const { isStream = true, disabled = false, isVirtualDevice = false, supportDns = true, hasFooter = true } = props;
  const { applyRulesMode = 'legacy', callbackMode = 'legacy', handleSave, handleReset } = props;
  const formatMessage = useFormatMessage();
  const controller = useNetworkSettingsController(props.controller);
  // Has to stay the same object while the contents are equal, because the effect below reloads the
  // form, and drops all edits, whenever record changes.
  const [record = props.netWorkData] = useSteady([props.netWorkData]);
  const [state, live] = useLiveState(loadSettings(record));
  const [dialog, dialogHolder] = useConfirmModal();
  /** What resets the form, while the operator is asked about it. */
  const [askedReset, setAskedReset] = useState<() => void>();
  // The address inputs by field key, so that Tab and emptyValidClose can move the focus.
  const inputs = useRef(new Map<string, InputIpHandle | null>());
  useLayoutEffect(() => live.set(loadSettings(record)), [live, record]);

  const { values, verify, isEdited } = state;
  const rules: NetworkFormRules = {
    applyRulesMode,
    supportDns,
    firstMax: isStream ? FIRST_MAX.stream : FIRST_MAX.device,
  };
  const isStatic = isStaticDhcp(values.dhcp);

  // Builds on live.get() and not on state, which is fixed for the current render: a second update
  // in the same handler would otherwise undo the first.
  const update = (changes: Partial<NetworkFormState>) => live.set({ ...live.get(), ...changes });
  const setFromData: SetFormData = (given) => live.set(mergeSettings(live.get(), given));
  const change = (given: Partial<NetworkSettings>) => live.set(onNetworkValuesChange(live.get(), given, record));
  const acceptAll = () => update({ verify: NETWORK_VERIFY_INITIAL });
  // Keeps the values as they stand and only ends the edit, which shuts Apply.
  const executeReset = () => update({ verify: NETWORK_VERIFY_INITIAL, isEdited: false });

  // Without a dependency list this runs after every render, so the controller gets the functions
  // of the newest one.
  useLayoutEffect(() =>
    controller.__setProxy({
      // Overwrites only the fields that have a default and leaves marks and edit flag alone. The
      // DNS list is copied, so that the form does not share the constant's array. previousMode is
      // set along with the values, since the next change of mode is judged against it.
      resetForm: () =>
        update({
          values: { ...live.get().values, ...NETWORK_FORM_DEFAULTS, dns: [...NETWORK_FORM_DEFAULTS.dns] },
          previousMode: DhcpMode.static,
        }),
      getFormData: () => live.get().values,
      setFromData,
      setVerifyData: (flags) => update({ verify: { ...live.get().verify, ...flags } }),
      getVerifyData: () => live.get().verify,
      setIsEdit: (next) => update({ isEdited: next }),
    }),
  );

  /** Says whether the DNS servers are right, and tells the operator when they are not. */
  function checkDns(): boolean {
    // Finds nothing wrong when DNS is unsupported or the servers are not entered by hand.
    const error = findDnsError(live.get().values, rules);
    if (!error) return true;
    const tips = formatMessage({ id: DNS_ERROR_MESSAGES[error] });
    dialog.open({ tips, showInfoIcon: true, isHideCancel: true, confirmText: 'common-action-ok' });
    return false;
  }

  /** Marks everything that is wrong at once. Says whether Apply must stop. */
  function validateAddressFields(): boolean {
    const checked = checkAddresses(live.get().values, rules);
    update({ verify: { ...live.get().verify, ...checked } });
    // Called before the verdict on the addresses is looked at, so that a wrong server is reported
    // even when an address is wrong too.
    const isDnsRight = checkDns();
    if (!isDnsRight || !Object.values(checked).every(Boolean)) return true;
    if (!isGatewayApart(live.get().values, rules)) return false;
    toast.error(formatMessage({ id: 'device-info-network-errorMsg5' }));
    setFromData({ ip: record.ip, netmask: record.netmask, gateway: record.gateway });
    return true;
  }

  function emptyValidClose(): void {
    const { ip, netmask, gateway } = live.get().values;
    // '192.168..1' splits into '192', '168', '' and '1', and comes back as 192.168.0.1.
    const [wholeIp, wholeMask, wholeGateway] = [ip, netmask, gateway].map((text) =>
      padAddressParts(text.split('.')).join('.'),
    );
    setFromData({ ip: wholeIp, netmask: wholeMask, gateway: wholeGateway });
    inputs.current.get('ip')?.selectFirst();
  }

  function applyDeviceInfo(): void {
    if (isStaticDhcp(live.get().values.dhcp)) {
      if (validateAddressFields()) return;
      const { ip, gateway } = live.get().values;
      if (!gateway) setFromData({ gateway: defaultGatewayFor(ip) });
      handleSave?.(toSubmittedSettings(live.get().values, record), { proceed: () => {} });
    } else if (checkDns()) {
      // With DHCP the addresses are not used, so marks left from an earlier check must not stay.
      acceptAll();
      handleSave?.(toSubmittedSettings(live.get().values, record), { proceed: acceptAll });
    }
  }

  function applyLegacy(): void {
    const { values: typed } = live.get();
    const isFixed = isStaticDhcp(typed.dhcp);
    const submitted = toSubmittedSettings(typed, record);
    const options = {
      isEmptyValid: isFixed && (isIncompleteAddress(typed.ip) || isIncompleteAddress(typed.netmask)),
      emptyValidClose,
      proceed: () => isFixed || acceptAll(),
    };
    const isExtended = callbackMode === 'extended' || (handleSave?.length ?? 0) > 1;
    // A half-typed address or mask goes to an extended owner before any check. A plain owner could
    // not be told, so there the checks below mark the field instead.
    if (isExtended && options.isEmptyValid) return void handleSave?.(submitted, options);
    // The two functions answer in opposite ways: validateAddressFields gives true to stop,
    // checkDns gives true when all is right.
    if (isFixed ? validateAddressFields() : !checkDns()) return;
    if (isExtended) return void handleSave?.(submitted, options);
    // A plain owner gets no options, so the form calls proceed for it.
    options.proceed();
    handleSave?.(submitted);
  }

  function applyNetworkForm(): void {
    if (!handleSave || !live.get().isEdited) return;
    update({ values: toPlainSettings(live.get().values) });
    if (applyRulesMode === 'deviceInfo') applyDeviceInfo();
    else applyLegacy();
  }

  // React calls a function given to a state setter and stores its result. The extra arrow makes it
  // store the action instead of running it.
  const withDefaultConfirm = (action: () => void) => setAskedReset(() => action);

  function resetNetworkForm(): void {
    if (!handleReset) return;
    const { interfaceId } = record;
    if (callbackMode === 'extended' || handleReset.length > 2) {
      handleReset(interfaceId, setFromData, { executeReset, withDefaultConfirm });
      return;
    }
    withDefaultConfirm(async () => {
      try {
        // The edit ends only once the owner's reset has succeeded. If it throws or rejects, the
        // edit and the marks stay and the failure is logged.
        await handleReset(interfaceId, setFromData);
        executeReset();
      } catch (error) {
        logger.error('[NetworkSettingsForm] the reset has failed', error);
      }
    });
  }

  const isLocked = disabled || isVirtualDevice;
  const hasDnsInputs = isStatic || values.autoDNS === AutoDnsMode.no;
  // The fields that can be typed in, in Tab order. Being absent from this list is also what
  // disables a field. With DHCP and manual DNS only the two servers are left.
  const openInputs = [
    ...NETWORK_FIELDS.flatMap(({ key, isOffForVirtualDevice }) =>
      !disabled && isStatic && !(isVirtualDevice && isOffForVirtualDevice) ? key : [],
    ),
    ...DNS_FIELDS.flatMap(({ key }) => (supportDns && hasDnsInputs && !isLocked ? key : [])),
  ];

  /** The last field leaves the Tab key to the browser, so that the buttons can be reached. */
  function inputProps(key: string) {
    // Past the last field this is undefined, and so is onTab. A closed field would get the first
    // open one, but being disabled it receives no keys.
    const next = openInputs[openInputs.indexOf(key as (typeof openInputs)[number]) + 1];
    return {
      ref: (handle: InputIpHandle | null) => void inputs.current.set(key, handle),
      disabled: !openInputs.some((open) => open === key),
      onTab: next && (() => inputs.current.get(next)?.tabFocus()),
    };
  }

  return (
    <div className="network-settings-form">
      <ChoiceRow
        label={formatMessage({ id: 'device-network-dhcp' })}
        value={values.dhcp}
        disabled={disabled}
        options={DHCP_MODE_OPTIONS.map(({ value, labelId }) => ({
          value,
          label: formatMessage({ id: labelId }),
          disabled: isVirtualDevice && value === DhcpMode.dynamic,
        }))}
        onChange={(dhcp) => change({ dhcp })}
      />
      {NETWORK_FIELDS.map(({ key, labelId, errorId, inputId, isRequired, ipType }) => (
        <AddressRow
          key={key}
          id={inputId}
          ipType={ipType}
          {...inputProps(key)}
          label={formatMessage({ id: labelId })}
          requiredText={
            props.showRequiredIcon && isRequired && isStatic
              ? formatMessage({ id: 'network-address-required' })
              : undefined
          }
          error={verify[key] ? undefined : formatMessage({ id: errorId })}
          ipFirstMin={key === 'netmask' ? 0 : 1}
          ipFirstMax={key === 'netmask' ? undefined : rules.firstMax}
          value={values[key]}
          // A field that is left reports its address even when that is the same, which is no edit.
          onChange={(address) => address !== live.get().values[key] && change({ [key]: address })}
        />
      ))}
      {supportDns && (
        <>
          <hr />
          <ChoiceRow
            label={formatMessage({ id: 'device-info-network-dns-mode' })}
            value={values.autoDNS}
            disabled={isLocked || isStatic}
            options={DNS_MODE_OPTIONS.filter(({ value }) => !isStatic || value === AutoDnsMode.no).map(
              ({ value, labelId }) => ({ value, label: formatMessage({ id: labelId }) }),
            )}
            onChange={(autoDNS) => change({ autoDNS })}
          />
          {DNS_FIELDS.map(({ key, labelId, inputId }, at) => {
            const label = formatMessage({ id: labelId });
            const server = values.dns?.[at] ?? '';
            // Servers that come automatically are shown as text, with '--' for an empty one.
            if (!hasDnsInputs) return <Row key={key} label={label} content={<span>{dnsDisplayText(server)}</span>} />;
            return (
              <AddressRow
                key={key}
                id={inputId}
                label={label}
                {...inputProps(key)}
                ipType="gateway"
                ipFirstMax={FIRST_MAX.stream}
                value={server}
                onChange={(address) => {
                  const { dns = [] } = live.get().values;
                  if (address !== (dns[at] ?? '')) {
                    change({ dns: DNS_FIELDS.map((_, place) => (place === at ? address : (dns[place] ?? ''))) });
                  }
                }}
              />
            );
          })}
        </>
      )}
      {hasFooter && (
        <footer className={joinClasses(props.footerClassName)}>
          <KitButton data-command="reset" disabled={isLocked} onClick={resetNetworkForm}>
            {formatMessage({ id: 'device-info-network-reset' })}
          </KitButton>
          <KitButton type="primary" data-command="apply" disabled={disabled || !isEdited} onClick={applyNetworkForm}>
            {formatMessage({ id: 'common-action-apply' })}
          </KitButton>
        </footer>
      )}
      {dialogHolder}
      <MessageModal
        isModalVisible={askedReset !== undefined}
        isConfirmDisabled={isLocked}
        closable={false}
        tips={formatMessage({ id: 'device-video-ip-reset-modal' })}
        confirmText="common-action-ok"
        handleOk={() => {
          // Closes the question first, so that a new one asked by the action is not closed again.
          // askedReset still holds the action of this render.
          setAskedReset(undefined);
          askedReset?.();
        }}
        handleCancel={() => setAskedReset(undefined)}
      />
    </div>
  );
}

const Row = ({ label, content }: { label: string; content: ReactNode }) => (
  <div className="fenn-address-row">
    <span>{label}</span>
    {content}
  </div>
);

interface ChoiceRowProps<Value> {
  label: string;
  value: Value;
  options: { value: Value; label: string; disabled?: boolean }[];
  disabled: boolean;
  onChange(value: Value): void;
}

/**
 * The visible label is a plain span without a tie to the select, so aria-label is what gives the
 * select its name.
 */
const ChoiceRow = <Value extends number>({ label, ...select }: ChoiceRowProps<Value>) => (
  <Row label={label} content={<SelectWithSuffix aria-label={label} {...select} />} />
);
