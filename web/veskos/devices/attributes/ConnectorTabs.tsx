import type { ComponentType } from 'react';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { KnobScope } from '../../device/settings/KnobScope';
import type { ConsoleFunctionType, UiContextArea } from '../../foundation/enums/desk';
import { DeviceAttributeTab } from '../../foundation/enums/interface';
import type { Atom } from '../../foundation/stores/atom';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { PanelRadioTabs } from '../../foundation/ui/PanelRadioTabs';

/** A group of settings that connectors have. */
export interface ConnectorTab {
  tab: DeviceAttributeTab;
  Content: ComponentType<{ record: DeviceInterface }>;
  /** The places of the console that the tab stands for, by which knobs and faders are bound to its fields. */
  places: readonly UiContextArea[];
  /** Whether a connector has the tab. Without this function every connector has it. */
  isOffered?(record: DeviceInterface): boolean;
}

interface ConnectorTabsProps {
  tabs: readonly ConnectorTab[];
  /** The atom that keeps the chosen tab. */
  atom: Atom<DeviceAttributeTab>;
  /** The kind of functions that a desk configuration can bind on these tabs. */
  knobs: ConsoleFunctionType;
  record: DeviceInterface;
}

/** The tabs that a connector has, and the content of the chosen one. A single tab needs no row. */
export function ConnectorTabs({ tabs, atom, knobs, record }: ConnectorTabsProps) {
  const chosen = useAtomValue(atom);
  const offered = tabs.filter(({ isOffered }) => isOffered?.(record) ?? true);
  const shown = offered.find(({ tab }) => tab === chosen) ?? offered[0];
  if (!shown) return null;
  return (
    <>
      {offered.length > 1 && (
        <PanelRadioTabs
          tabArray={offered.map(({ tab }) => tab)}
          clickedIndex={offered.indexOf(shown)}
          onClick={(next) => atom.set(offered[next]?.tab ?? DeviceAttributeTab.base)}
        />
      )}
      <KnobScope type={knobs} preConditions={shown.places}>
        <div className="attribute-sections">
          <shown.Content key={shown.tab} record={record} />
        </div>
      </KnobScope>
    </>
  );
}
