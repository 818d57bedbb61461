import type { ConsoleType } from '../../foundation/enums/deskConfig';
import { DeskUseType } from '../../foundation/enums/deskConfig';
import { getModelPanelLayout } from '../keys/layouts';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { ControlsPlace } from './ControlsPlace';
import { LiveKeyPanel } from './LiveKeyPanel';
import { KnobMidiPanel, PushRodMidiPanel } from './midiPanels';
import type { DeskLightState } from './useDeskLightState';

const CONTROLS = { isShowOrder: true, isSend: true, useType: DeskUseType.useModel };

/** The whole desk of the chosen model, with knobs and faders above its function keys. */
export function LiveDeskPanel({ obstacle, lights }: { obstacle: string | undefined; lights?: DeskLightState }) {
  const consoleType = useConsoleConfigStore((state) => state.consoleType) as ConsoleType;
  return (
    <LiveKeyPanel layout={getModelPanelLayout(consoleType)} obstacle={obstacle}>
      <ControlsPlace consoleType={consoleType}>
        <KnobMidiPanel {...CONTROLS} lightColor={lights?.knokColorData} />
        <PushRodMidiPanel {...CONTROLS} lightColor={lights?.pushColorData} pushPostions={lights?.pushPostions} />
      </ControlsPlace>
    </LiveKeyPanel>
  );
}
