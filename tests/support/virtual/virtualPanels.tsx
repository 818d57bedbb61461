// The panels of the page on which a hand may rest: what is typed, held or dragged there, anything can overtake. Fields
// for typing are drawn as on the page. Of the other controls, which take long to draw, only the part is here that keeps
// what the operator has begun.
import '../drawnInProcess';
import { act, fireEvent, render } from '@testing-library/react';
import { useLayoutEffect, useState } from 'react';
import type { Section } from '../../../web/kit/form/section';
import { type Row, useSection } from '../../../web/kit/form/useSection';
import { KnobScope } from '../../../web/veskos/device/settings/KnobScope';
import { ConsoleFunctionType, UiContextArea } from '../../../web/veskos/foundation/enums/desk';
import { createAtom } from '../../../web/veskos/foundation/stores/atom';
import { DeviceStoreKey } from '../../../web/veskos/foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../../web/veskos/foundation/stores/useAtomValue';
import { useDeviceValue } from '../../../web/veskos/foundation/stores/useDeviceValue';
import { PageLanguageProvider } from '../../../web/veskos/foundation/ui/PageLanguage';
import { connectorHdrSection } from '../../../web/veskos/inputs/attributes/inputColour';
import { inputKeyingSection } from '../../../web/veskos/inputs/attributes/inputKeying';
import { inputColourSection } from '../../../web/veskos/inputs/attributes/inputPicture';
import { nameLayer } from '../../../web/veskos/layers/actions/layerRefs';
import { borderSection } from '../../../web/veskos/layers/attributes/borderSection';
import { cutFillSection, cutPlaceSection } from '../../../web/veskos/layers/attributes/cutFill';
import { layerColourSection, opacitySection } from '../../../web/veskos/layers/attributes/effectSections';
import { keyingSection } from '../../../web/veskos/layers/attributes/keyingSection';
import { shadowSection } from '../../../web/veskos/layers/attributes/shadowSection';
import { useEditorStore } from '../../../web/veskos/layers/layerEditorStore';
import { findCutLayer } from '../../../web/veskos/layers/lookups/layerPicture';
import { useToolObstacles } from '../../../web/veskos/layers/placement/toolbarState';
import { useMemberShares } from '../../../web/veskos/screens/panels/useMemberShares';
import { screenColourSection } from '../../../web/veskos/screens/settings/imageQuality';
import { hdrSection } from '../../../web/veskos/screens/settings/screenColour';
import { useScreenStore } from '../../../web/veskos/screens/stores/screenStore';
import { createTestPatternForm } from '../../../web/veskos/screens/testPattern/createTestPatternForm';
import { toClassicTestPatternSection } from '../../../web/veskos/screens/testPattern/testPatternSections';
import { LayerNameFields } from '../../../web/veskos/workspace/attributes/LayerNameFields';
import { useLayerFeatureSupport } from '../../../web/veskos/workspace/attributes/layerAttrTabs';
import { OsdTextPanel } from '../../../web/veskos/workspace/attributes/osd/OsdTextPanel';
import { PositionFields } from '../../../web/veskos/workspace/attributes/PositionFields';
import { useSelectedLayers } from '../../../web/veskos/workspace/attributes/useSelectedLayers';
import { A, MAIN } from '../showBench';
import { findCause, runFor } from './causes';
import type { MeantValue, Step } from './Stage';

export type Panel = 'layer' | 'screen' | 'input' | 'text';

/** The input whose settings are open. The layers of the preview show it. */
const INPUT_ID = 1;

/** The fields that are drawn, by what the steps call them. */
const FIELDS = {
  x: '#layer-x',
  y: '#layer-y',
  width: '#layer-width',
  height: '#layer-height',
  name: '.name-fields .field:last-of-type input',
  words: '.osd-word',
} as const;
export type FieldName = keyof typeof FIELDS;

const panelAtom = createAtom<Panel>('open-panel', 'layer');
/** The controls of the open panel that are not drawn, by their sections. */
const sections = new Map<string, readonly Row[]>();

/** A section whose controls are not drawn. */
function Fields<Thing, Value>({ section, things }: { section: Section<Thing, Value>; things: readonly Thing[] }) {
  const { rows, header } = useSection(section, things);
  useLayoutEffect(() => {
    sections.set(section.titleId, [...(header ? [header] : []), ...rows]);
    return () => void sections.delete(section.titleId);
  });
  return null;
}

function LayerPanel() {
  const layers = useSelectedLayers();
  const obstacles = useToolObstacles();
  const screen = useEditorStore((state) => state.activatedScreenData);
  const offer = useLayerFeatureSupport();
  const cut = useEditorStore(({ layerList }) => layers[0] && findCutLayer(layers[0], layerList));
  if (!screen || layers.length === 0) return null;
  return (
    <KnobScope
      type={ConsoleFunctionType.layerParamAdjustment}
      preConditions={[UiContextArea.edit, UiContextArea.layer, UiContextArea.layerAttrBase]}
    >
      <PositionFields key={layers.map(nameLayer).join()} screen={screen} obstacles={obstacles} />
      <LayerNameFields offer={offer} />
      <Fields section={borderSection} things={layers} />
      <Fields section={shadowSection} things={layers} />
      <Fields section={opacitySection} things={layers} />
      <Fields section={layerColourSection} things={layers} />
      <Fields section={keyingSection} things={layers} />
      <Fields section={cutFillSection} things={layers} />
      {cut && <Fields section={cutPlaceSection} things={[cut]} />}
    </KnobScope>
  );
}

function ScreenPanel() {
  const screen = useScreenStore(({ allScreen }) => allScreen.find(({ guid }) => guid === MAIN));
  return screen && <ScreenFields screen={screen} />;
}

function ScreenFields({ screen }: { screen: Parameters<typeof useMemberShares>[0] }) {
  const shares = useMemberShares(screen);
  const [testPattern] = useState(() => toClassicTestPatternSection(createTestPatternForm(false).setting, true));
  return (
    <>
      <Fields section={screenColourSection} things={shares} />
      <Fields section={hdrSection} things={shares} />
      <Fields section={testPattern} things={shares} />
    </>
  );
}

function InputPanel() {
  const found = useDeviceValue(A, DeviceStoreKey.interfaceList, (list) =>
    list?.find(({ interfaceId }) => interfaceId === INPUT_ID),
  );
  if (!found) return null;
  const record = { ...found, sn: A };
  return (
    <>
      <Fields section={inputColourSection} things={[record]} />
      <Fields section={inputKeyingSection as never} things={[record]} />
      <Fields section={connectorHdrSection} things={[record]} />
    </>
  );
}

const PANELS = { layer: LayerPanel, screen: ScreenPanel, input: InputPanel, text: OsdTextPanel };

function OpenPanel() {
  const Content = PANELS[useAtomValue(panelAtom)];
  return <Content />;
}

/** A slider that is held. */
interface Grip {
  section: string;
  unique: string;
  /** What the slider stood for when it was gripped. For other things it is drawn anew, and slips out of the hand. */
  things: string;
}

export type Panels = ReturnType<typeof drawPanels>;

/** Draws the panels, of which one is open at a time, and gives the operator's hand on them. */
export function drawPanels() {
  const view = render(<OpenPanel />, { wrapper: PageLanguageProvider });
  let grip: Grip | undefined;
  let heldButton: Element | undefined;
  let steppedField: ReturnType<typeof findField> | undefined;

  const findHeld = () => {
    const row = grip && sections.get(grip.section)?.find(({ state }) => state.unique === grip?.unique);
    return row && String(row.state.id) === grip?.things ? row : undefined;
  };
  const findField = (name: FieldName) =>
    view.container.querySelector<HTMLInputElement | HTMLTextAreaElement>(`${FIELDS[name]}:not(:disabled, :read-only)`);

  /** The step by which the hand last took something up. Whatever has it let go, the end of that counts for this step. */
  let taken: Step | undefined;

  /** Lets go of whatever the mouse holds. */
  const letGo = () =>
    runFor(taken, () => {
      const held = findHeld();
      grip = undefined;
      act(() => held?.actions.release(false));
      if (heldButton) fireEvent.pointerUp(heldButton, { pointerId: 1 });
      heldButton = undefined;
    });

  const isTyping = () => document.activeElement !== document.body;

  /** What stood in the field before the hand typed there, or since its last Enter or Escape. */
  let settledText = '';
  const readText = (field: Element | null) => (field as HTMLInputElement | null)?.value ?? '';

  /** Leaves the field in which something was typed, as a click elsewhere does. */
  const leaveField = () => runFor(taken, () => act(() => (document.activeElement as HTMLElement | null)?.blur()));

  return {
    letGo,
    leaveField,
    /** Draws at once what this changes, as the operator sees it before the next movement. */
    draw: (change: () => void) => act(change),
    open(panel: Panel): void {
      if (panelAtom.get() === panel) return;
      letGo();
      leaveField();
      act(() => panelAtom.set(panel));
    },
    /** The controls that can be used now, of each section of the open panel. */
    listControls: (isWanted: (row: Row) => boolean) =>
      [...sections].flatMap(([section, all]) => {
        const rows = all.filter((row) => row.state.obstacle === undefined && isWanted(row));
        return rows.length > 0 ? [{ section, rows }] : [];
      }),
    find: (section: string, field: string) => sections.get(section)?.find(({ state }) => state.unique === field),
    isHolding: () => findHeld() !== undefined,
    /** Whether this step goes on with what the hand has begun, and so belongs to the same edit. */
    goesOn: (step: string) =>
      step === 'enter' || (findHeld() !== undefined && step.toLowerCase() === `slide${panelAtom.get()}`),
    isTyping,
    /** Whether something was typed that Enter has not sent and Escape not given up. */
    hasTyped: () => isTyping() && readText(document.activeElement) !== settledText,
    /** Whether the field whose step button was last pressed is grey. The button steps only when it is let go. */
    isSteppedFieldGrey: () => steppedField?.disabled === true,
    /** Whether the operator holds something, or has not left the field in which he types. */
    isAtWork: () => findHeld() !== undefined || heldButton !== undefined || isTyping(),
    grip(section: string, { state }: Row): void {
      letGo();
      grip = { section, unique: state.unique, things: String(state.id) };
    },
    /** Moves the slider in the hand to this part of its range. Gives what is meant, or nothing when none is held. */
    slide(part: number): MeantValue | undefined {
      const held = findHeld();
      if (!held || !grip) return undefined;
      taken = findCause();
      const { section } = grip;
      const { unique: field, id: things, min, max, step } = held.state;
      const value = min + Math.round(((max - min) * part) / step) * step;
      // What cannot be moved is drawn anew, and is no longer in the hand.
      act(() => {
        if (!held.actions.move(value)) grip = undefined;
      });
      return { section, field, things, value };
    },
    /** Types into a field without leaving it. */
    type(name: FieldName, text: string): boolean {
      const field = findField(name);
      if (!field) return false;
      if (document.activeElement !== field) {
        leaveField();
        settledText = readText(field);
      }
      taken = findCause();
      act(() => field.focus());
      fireEvent.change(field, { target: { value: text } });
      return true;
    },
    pressKey(key: 'Enter' | 'Escape'): void {
      const field = document.activeElement;
      if (!field || field === document.body) return;
      runFor(taken, () => {
        fireEvent.keyDown(field, { key, code: key });
        fireEvent.keyUp(field, { key, code: key });
      });
      settledText = readText(field);
    },
    /** Holds the button beside a field that makes its number greater or smaller, again and again. */
    holdStepButton(name: FieldName, at: 0 | 1): boolean {
      letGo();
      const field = findField(name);
      const button = field?.closest('.has-controls')?.querySelectorAll('.fenn-number-step')[at];
      if (!button) return false;
      steppedField = field;
      taken = findCause();
      fireEvent.pointerDown(button, { button: 0, pointerId: 1 });
      heldButton = button;
      return true;
    },
    stop(): void {
      grip = undefined;
      heldButton = undefined;
      view.unmount();
      panelAtom.set('layer');
    },
  };
}
