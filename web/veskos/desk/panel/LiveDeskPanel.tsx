import { useMemo } from 'react';
import type { ConsoleType } from '../../foundation/enums/deskConfig';
import { DeskUseType } from '../../foundation/enums/deskConfig';
import { getModelPanelLayout } from '../keys/layouts';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { ControlsPlace } from './ControlsPlace';
import { LiveKeyPanel } from './LiveKeyPanel';
import { layFlat } from './layFlat';
import { KnobMidiPanel, PushRodMidiPanel } from './midiPanels';
import { useDeskLightState } from './useDeskLightState';

const CONTROLS = { isShowOrder: true, isSend: true, useType: DeskUseType.useModel };

interface LiveDeskPanelProps {
  obstacle: string | undefined;
  /** Whether the place is low and wide. */
  isFlat?: boolean;
}

/** The whole desk of the chosen model. Its knobs and faders look as those of the real desk did when this was opened. */
export function LiveDeskPanel({ obstacle, isFlat }: LiveDeskPanelProps) {
  const consoleType = useConsoleConfigStore((state) => state.consoleType) as ConsoleType;
  const { knokColorData, pushColorData, pushPostions } = useDeskLightState();
  const flat = useMemo(() => (isFlat ? layFlat(consoleType) : undefined), [isFlat, consoleType]);
  return (
    <LiveKeyPanel layout={flat?.layout ?? getModelPanelLayout(consoleType)} obstacle={obstacle}>
      <ControlsPlace consoleType={consoleType} flat={flat?.controls}>
        <KnobMidiPanel {...CONTROLS} lightColor={knokColorData} />
        <PushRodMidiPanel {...CONTROLS} lightColor={pushColorData} pushPostions={pushPostions} />
      </ControlsPlace>
    </LiveKeyPanel>
  );
}
