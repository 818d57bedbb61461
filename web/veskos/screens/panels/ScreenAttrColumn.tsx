import { type ReactNode, useMemo } from 'react';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { KnobScope } from '../../device/settings/KnobScope';
import { ConsoleFunctionType, UiContextArea } from '../../foundation/enums/desk';
import { ScreenAttrTab, ScreenGroupKind, ScreenType } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { NoSelectionView } from '../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelRadioTabs } from '../../foundation/ui/PanelRadioTabs';
import { ScreenNameSection } from './ScreenNameSection';
import { SCREEN_ATTR_SECTIONS, type ScreenAttrSection } from './screenAttrSection';
import './screenAttributes.css';

const { base, color, output, advanced } = ScreenAttrTab;
const { screen, selectedScreen, screenAttrBase, screenAttrEffect } = UiContextArea;

const TABS = [base, color, output, advanced];

const TAB_TITLES: Readonly<Record<ScreenAttrTab, MessageId>> = {
  [base]: 'tab-attribute-base',
  [color]: 'effect-adjust-color-title',
  [output]: 'tab-attribute-output',
  [advanced]: 'tab-attribute-advanced',
};

/** The tabs whose values can lie on the desk's knobs. */
const KNOB_PLACES: { readonly [Tab in ScreenAttrTab]?: readonly UiContextArea[] } = {
  [base]: [screen, selectedScreen, screenAttrBase],
  [color]: [screen, selectedScreen, screenAttrEffect],
};

const ALL_KNOB_PLACES = [screen, selectedScreen, screenAttrBase, screenAttrEffect];

/** Lends the fields of a tab to the knobs of the desk, if that has functions for them. */
export function KnobsOfTab({ tab, children }: { tab: ScreenAttrTab; children: ReactNode }) {
  const places = KNOB_PLACES[tab];
  if (!places) return children;
  return (
    <KnobScope type={ConsoleFunctionType.screenParamAdjustment} preConditions={places}>
      {children}
    </KnobScope>
  );
}

interface ScreenAttrTabsProps {
  screen: ScreenRecord;
  chosen: ScreenAttrTab;
  choose(tab: ScreenAttrTab): void;
}

/** The attributes of one screen, on tabs. */
export function ScreenAttrTabs({ screen, chosen, choose }: ScreenAttrTabsProps) {
  const formatMessage = useFormatMessage();
  const isOffered = useOffer(screen);
  if (screen.type === ScreenType.null) {
    return (
      <div className="screen-attr-content">
        <ScreenNameSection screen={screen} />
        <NoSelectionView
          icon="icon-information-line"
          message={formatMessage({ id: 'screen-empty-attr-confirm-msg' })}
        />
      </div>
    );
  }

  const tabs = TABS.flatMap((tab) => {
    const sections = SCREEN_ATTR_SECTIONS[tab].filter(isOffered);
    return sections.length > 0 ? [{ tab, sections }] : [];
  });
  // The tab may have gone with the only device that had something on it.
  const shown = tabs.find(({ tab }) => tab === chosen) ?? tabs[0];
  if (!shown) return null;
  return (
    <>
      <PanelRadioTabs
        tabArray={tabs.map(({ tab }) => TAB_TITLES[tab])}
        clickedIndex={tabs.indexOf(shown)}
        onClick={(index) => choose(tabs[index]?.tab ?? base)}
      />
      <KnobsOfTab tab={shown.tab}>
        <Sections key={shown.tab} sections={shown.sections} screen={screen} />
      </KnobsOfTab>
    </>
  );
}

/** The attributes that a group of screens has in common, in one column. */
export function ScreenAttrPanelHost({ screen }: { screen: ScreenRecord }) {
  const isOffered = useOffer(screen);
  const sections = TABS.flatMap((tab) => SCREEN_ATTR_SECTIONS[tab]).filter(
    (section) => section.canCrossScreen?.includes(ScreenGroupKind.super) && isOffered(section),
  );
  return (
    <KnobScope type={ConsoleFunctionType.screenParamAdjustment} preConditions={ALL_KNOB_PLACES}>
      <Sections sections={sections} screen={screen} />
    </KnobScope>
  );
}

const Sections = ({ sections, screen }: { sections: readonly ScreenAttrSection[]; screen: ScreenRecord }) => (
  <div className="screen-attr-content">
    {sections.map(({ key, Content }) => (
      <Content key={key} screen={screen} />
    ))}
  </div>
);

/** Gives the rule by which a section is shown for this screen. */
function useOffer(screen: ScreenRecord): (section: ScreenAttrSection) => boolean {
  const [descriptions] = useDeviceStoresByKey(screen.snList, DeviceStoreKey.xml);
  // The card of the first output decides which colour settings there are.
  const [interfaces] = useDeviceStoresByKey(screen.snList, DeviceStoreKey.interfaceList);
  return useMemo(
    () =>
      ({ screenTypes, isSupport }) =>
        (screenTypes?.includes(screen.type) ?? true) && (isSupport?.(screen) ?? true),
    [screen, descriptions, interfaces],
  );
}
