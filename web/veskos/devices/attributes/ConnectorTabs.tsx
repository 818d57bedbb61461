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
  /** Where the operator is, for the knobs and faders that are bound to the tab's fields. */
  places: readonly UiContextArea[];
  /** Without it every connector has the tab. */
  isOffered?(record: DeviceInterface): boolean;
}

interface ConnectorTabsProps {
  tabs: readonly ConnectorTab[];
  /** Keeps the chosen tab. */
  atom: Atom<DeviceAttributeTab>;
  /** The kind of functions that a desk configuration can bind here. */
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
