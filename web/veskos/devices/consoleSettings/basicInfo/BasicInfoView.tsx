/*
 * Lays out five titled sections in a fixed order: network, time, upkeep, reset and power. It holds
 * no state and fetches nothing, as each section looks after its own data. The one thing passed
 * down is setNetworkChange, through which the network section reports addresses that were typed
 * but not applied.
 */
import type { ReactNode } from 'react';
import type { MessageId } from '../../../foundation/messages/lookup';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import type { ConsoleTabProps } from '../consoleTabs';
import { ConsoleMaintainEntry } from './ConsoleMaintainEntry';
import { ConsoleNetworkSettings } from './ConsoleNetworkSettings';
import { ConsolePowerSettings } from './ConsolePowerSettings';
import { ConsoleResetSettings } from './ConsoleResetSettings';
import { ConsoleTimeSettings } from './ConsoleTimeSettings';
import './basicInfo.css';

/** The tab about the console as a computer: its addresses, its clock, its upkeep and its power. */
export function BasicInfoView({ setNetworkChange }: ConsoleTabProps) {
  return (
    <div className="basic-info">
      <Topic titleId="device-info-network-title">
        <ConsoleNetworkSettings setNetworkChange={setNetworkChange} />
      </Topic>
      <Topic titleId="panel-time-set">
        <ConsoleTimeSettings />
      </Topic>
      <Topic titleId="panel-maintain-set">
        <ConsoleMaintainEntry />
      </Topic>
      <Topic titleId="device-info-reset-title">
        <ConsoleResetSettings />
      </Topic>
      <Topic titleId="device-power-setting">
        <ConsolePowerSettings />
      </Topic>
    </div>
  );
}

function Topic({ titleId, children }: { titleId: MessageId; children: ReactNode }) {
  // The heading is looked up while rendering, so callers hand over a message id and not a finished
  // text. The hook runs once in every render, as there is no condition around it.
  return (
    <section>
      <h2>{useFormatMessage()({ id: titleId })}</h2>
      {children}
    </section>
  );
}
