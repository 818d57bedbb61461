import { useMemo } from 'react';
import type { ConsoleType } from '../../foundation/enums/deskConfig';
import { DeskUseType } from '../../foundation/enums/deskConfig';
import { getModelPanelLayout } from '../keys/layouts';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { ControlsPlace } from './ControlsPlace';
import { LiveKeyPanel } from './LiveKeyPanel';
import { layFlat } from './layFlat';
import { KnobMidiPanel, PushRodMidiPanel } from './midiPanels';
import type { DeskLightState } from './useDeskLightState';

const CONTROLS = { isShowOrder: true, isSend: true, useType: DeskUseType.useModel };

interface LiveDeskPanelProps {
  obstacle: string | undefined;
  lights?: DeskLightState;
  /** For a place that is low and wide. */
  isFlat?: boolean;
}

/** The whole desk of the chosen model, with its knobs and faders. */
export function LiveDeskPanel({ obstacle, lights, isFlat }: LiveDeskPanelProps) {
  const consoleType = useConsoleConfigStore((state) => state.consoleType) as ConsoleType;
  const flat = useMemo(() => (isFlat ? layFlat(consoleType) : undefined), [isFlat, consoleType]);
  return (
    <LiveKeyPanel layout={flat?.layout ?? getModelPanelLayout(consoleType)} obstacle={obstacle}>
      <ControlsPlace consoleType={consoleType} flat={flat?.controls}>
        <KnobMidiPanel {...CONTROLS} lightColor={lights?.knokColorData} />
        <PushRodMidiPanel {...CONTROLS} lightColor={lights?.pushColorData} pushPostions={lights?.pushPostions} />
      </ControlsPlace>
    </LiveKeyPanel>
  );
}
