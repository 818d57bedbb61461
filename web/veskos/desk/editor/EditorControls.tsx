import { useStore } from 'zustand';
import { ControlKind } from '../../foundation/enums/desk';
import { type ConsoleType, DeskUseType } from '../../foundation/enums/deskConfig';
import type { CustomBind } from '../../foundation/types/deskConfig';
import type { DeskLever } from '../../foundation/types/deskKeys';
import type { FunctionItem } from '../areas/functionGroups';
import { ControlsPlace } from '../panel/ControlsPlace';
import type { ControlChoice } from '../panel/controlPanel';
import { FaderPanelView } from '../panel/FaderPanelView';
import { onStopDrag } from '../panel/itemDrag';
import { KnobPanelView } from '../panel/KnobPanelView';
import { TBarView } from '../panel/TBarView';
import { useDeskLightState } from '../panel/useDeskLightState';
import { CustomConfigStore } from '../stores/customConfigStore';
import { customBindsOfType, isTBarControl } from './deskControls';
import { isUnbindItem } from './dropRules';
import { canKnobBind, onKnobBind, onKnobUnbind, onPushBind, onPushUnbind, setActiveKeyInfo } from './editorActions';

type Kind = ControlKind.knob | ControlKind.pushRod;

const BIND = { [ControlKind.knob]: onKnobBind, [ControlKind.pushRod]: onPushBind };
const UNBIND = { [ControlKind.knob]: onKnobUnbind, [ControlKind.pushRod]: onPushUnbind };

const PICTURE = { isShowOrder: true, useType: DeskUseType.configModel };
const doNothing = () => {};

/** The knobs, the faders and the T-bar beside the keys of the editor. They are laid out here, and move nothing. */
export function EditorControls({ consoleType }: { consoleType: ConsoleType }) {
  const draftConfig = useStore(CustomConfigStore, (state) => state.draftConfig);
  const activeKey = useStore(CustomConfigStore, (state) => state.activeKey);
  const activeKeyType = useStore(CustomConfigStore, (state) => state.activeKeyType);
  const { knokColorData, pushColorData, pushPostions } = useDeskLightState();

  const toChoice = (kind: Kind): ControlChoice => ({
    boundIndices: customBindsOfType(kind, draftConfig)
      .filter(isBound)
      .map(({ midiIndex }) => midiIndex),
    selectedIndex: activeKeyType === kind ? activeKey?.index : undefined,
    accepts: (item, control) => accepts(item as FunctionItem, control, kind),
    onDrop: (item, control) => lay(item as FunctionItem, control, kind),
    onSelect: (control) => choose(control, kind),
  });
  const choiceOfFaders = toChoice(ControlKind.pushRod);
  return (
    <ControlsPlace consoleType={consoleType}>
      <KnobPanelView
        {...PICTURE}
        lightColor={knokColorData}
        choice={toChoice(ControlKind.knob)}
        onKnokUpdate={doNothing}
      />
      <FaderPanelView
        {...PICTURE}
        lightColor={pushColorData}
        pushPostions={pushPostions}
        choice={choiceOfFaders}
        onSliderBarUpdate={doNothing}
      />
      <TBarView choice={choiceOfFaders} />
    </ControlsPlace>
  );
}

const isBound = ({ bindEventList }: CustomBind) => bindEventList.length > 0;

/** Whether a function can be laid on a control. The T-bar has nothing but its MIDI identity. */
const accepts = (item: FunctionItem, control: DeskLever, kind: Kind) =>
  !isTBarControl(kind, control) && canKnobBind(item, control, kind);

function lay(item: FunctionItem, control: DeskLever, kind: Kind): void {
  if (isUnbindItem(item)) UNBIND[kind](control);
  else BIND[kind](item, control);
  setActiveKeyInfo(control, kind);
  onStopDrag();
}

/** Selects a control. If a function was clicked before, it is laid on this control. */
function choose(control: DeskLever, kind: Kind): void {
  const [item] = CustomConfigStore.getState().waitBindList as readonly FunctionItem[];
  if (item && accepts(item, control, kind)) lay(item, control, kind);
  else setActiveKeyInfo(control, kind);
}
