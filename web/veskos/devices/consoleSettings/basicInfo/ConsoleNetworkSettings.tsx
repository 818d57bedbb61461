/*
 * Shows and edits the addresses of both network ports through one draft, which holds what the
 * console is known to have and what the operator sees. News from consoleNetworkState is merged
 * into the draft, typing changes it, and apply, reset and a change of the port mode all end in
 * send. That function shows the new settings at once, passes them to applyNetwork and then settles
 * the draft by the result. While it runs, isBusy locks the fields and holds back the report of
 * unapplied edits.
 */
import { Radio } from 'antd';
import { useEffect, useEffectEvent, useState } from 'react';
import { toast } from '../../../../kit/toast/toast';
import { useServiceReading } from '../../../device/hooks/useServiceReading';
import type { AddressFlaws } from '../../../device/network/addressFlaws';
import type { NetworkAddresses } from '../../../device/network/NetworkAddressForm';
import { keptNetwork } from '../../../device/reports/serviceData';
import { EthernetPort, NetworkPortMode } from '../../../foundation/enums/consoleSettings';
import { consoleNetworkState } from '../../../foundation/stores/consoleAtoms';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import type { EthernetSettings } from '../../../foundation/types/consoleSettings';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { ReadingFailure } from '../../settingsPage/ReadingFailure';
import { applyNetwork, readFactoryNetworks } from './applyNetwork';
import { EthernetPortPanel } from './EthernetPortPanel';
import {
  ALL_ETHERNET_PORTS,
  type AppliedPorts,
  chooseDhcp,
  discardEdits,
  followService,
  hasEdits,
  isAddressRepeated,
  isEdited,
  type NetworkDraft,
  toApplication,
  toApplied,
  toBothPorts,
  toFactoryAddresses,
  toPortMode,
  typeAddress,
} from './networkDraft';

interface ConsoleNetworkSettingsProps {
  /** Is told whether addresses were typed that are not applied. */
  setNetworkChange(isChanged: boolean): void;
}

const { backup, independent } = NetworkPortMode;

/** The section with the addresses of the console's two network ports. */
export function ConsoleNetworkSettings({ setNetworkChange }: ConsoleNetworkSettingsProps) {
  const formatMessage = useFormatMessage();
  // The reading is what isRead and failure tell about; the addresses themselves arrive through the
  // atom below.
  const { isRead, failure, readAgain } = useServiceReading(keptNetwork.read);
  const announced = useAtomValue(consoleNetworkState)?.ethernet;
  const [draft, setDraft] = useState<NetworkDraft>();
  // Flaws are kept for each port on its own, so that correcting one port leaves the messages of
  // the other in place.
  const [flaws, setFlaws] = useState<Partial<Record<EthernetPort, AddressFlaws>>>({});
  const [isBusy, setBusy] = useState(false);
  useEffect(() => {
    // The draft starts here, with old still undefined at the first announcement. Later ones go
    // through followService together with the old draft, as replacing it outright would lose what
    // is being typed.
    if (announced) setDraft((old) => followService(old, toBothPorts(announced)));
  }, [announced]);

  // Settings on their way to the console do not count as unapplied, so nothing is reported while
  // busy. If edits are left in the draft afterwards, this turns true again.
  const isChanged = draft !== undefined && !isBusy && hasEdits(draft);
  // As an effect event, the callback is always the latest one without being a dependency. A parent
  // that passes a new function at each render therefore does not set off the effect below.
  const tellChange = useEffectEvent(setNetworkChange);
  useEffect(() => tellChange(isChanged), [isChanged]);

  // The fields wait for a fresh reading, as what is known from an earlier visit may have changed since.
  if (!draft || !isRead) return failure && <ReadingFailure failure={failure} onRetry={readAgain} />;
  const { current } = draft;
  const isPair = current.mode === backup;

  function change(next: NetworkDraft, port: EthernetPort): void {
    setDraft(next);
    // The flaws were found in the old addresses of this port and say nothing of the new ones.
    setFlaws((old) => ({ ...old, [port]: undefined }));
  }

  async function send(settings: EthernetSettings, ports: AppliedPorts): Promise<void> {
    // This compares with the mode the console is known to have, and it is worked out before
    // anything is sent. The draft read here is the one of the current render, which the state
    // updates below do not alter.
    const isNewMode = settings.mode !== draft?.known.mode;
    setBusy(true);
    setFlaws({});
    // The new settings show at once, before the console has answered. Only current is replaced;
    // known stays, so that there is something to go back to.
    setDraft((old) => old && { ...old, current: settings });
    const take = (ethernet: EthernetSettings) =>
      setDraft((old) => old && followService(discardEdits(old, ports), toApplied(ethernet, old.known, ports)));
    // On success, applyNetwork calls take before it resolves. The answer may hold only the port
    // that was sent, so toApplied also gets the known addresses, and discardEdits is limited to
    // the same ports to spare what is typed for the other.
    const result = await applyNetwork(settings, ports, take);
    // What was typed stays, unless another machine has the address. A mode that was refused is no longer shown.
    if (result === 'in-use' || (result === 'refused' && isNewMode)) {
      // When the mode was new, both ports go back, since a mode concerns the two of them. When
      // port 1 alone was sent and its address is in use, only port 1 goes back. A refusal without
      // a new mode never gets here.
      setDraft((old) => old && discardEdits(old, isNewMode ? ALL_ETHERNET_PORTS : ports));
    }
    setBusy(false);
  }

  function apply(port: EthernetPort): void {
    if (!draft) return;
    // There are three outcomes: 'apart' drops the edits of this port with a message, flaws are
    // shown at the fields and nothing is sent, and anything else brings the settings and ports to
    // send.
    const application = toApplication(draft, port);
    if (application === 'apart') {
      toast.error(formatMessage({ id: 'device-info-network-errorMsg6' }));
      change(discardEdits(draft, port), port);
    } else if ('flaws' in application) setFlaws((old) => ({ ...old, [port]: application.flaws }));
    else void send(application.settings, application.ports);
  }

  async function reset(port: EthernetPort): Promise<void> {
    const factory = await readFactoryNetworks();
    // The entry of a port is undefined when its factory address or netmask is not described. If
    // toFactoryAddresses yields nothing, the operator is told that it failed and the draft stays
    // as it was. Otherwise the factory addresses are sent straight away, without a further click
    // on apply.
    const wanted = draft && toFactoryAddresses(draft, port, factory);
    if (wanted) await send(wanted.settings, wanted.ports);
    else toast.error(formatMessage({ id: 'operation-failed-tip' }));
  }

  const modeLabel = formatMessage({ id: 'panel-network-net-mode' });
  return (
    <div className="console-network">
      <div className="fenn-field-row" data-field="port-mode">
        <span className="fenn-field-label">{modeLabel}</span>
        <Radio.Group
          aria-label={modeLabel}
          disabled={isBusy}
          value={current.mode}
          options={[
            { value: backup, label: formatMessage({ id: 'panel-network-backup' }) },
            { value: independent, label: formatMessage({ id: 'panel-network-independent' }) },
          ]}
          onChange={({ target }) => void send(toPortMode(draft, target.value as NetworkPortMode), ALL_ETHERNET_PORTS)}
        />
      </div>
      <div className="network-ports">
        {current.infos.map((settings) => {
          const port = settings.index;
          return (
            <EthernetPortPanel
              key={port}
              settings={settings}
              follows={isPair && port === EthernetPort.ethernetPortTwo}
              isBusy={isBusy}
              isEdited={isEdited(draft, port)}
              isRepeated={isAddressRepeated(draft)}
              flaws={flaws[port]}
              onType={(part: Partial<NetworkAddresses>) => change(typeAddress(draft, port, part), port)}
              onChooseDhcp={(dhcp) => change(chooseDhcp(draft, port, dhcp), port)}
              onApply={() => apply(port)}
              onReset={() => void reset(port)}
            />
          );
        })}
      </div>
    </div>
  );
}
