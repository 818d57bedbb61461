import { useState } from 'react';
import { BusyDeviceMask } from '../../device/busy/BusyDeviceMask';
import { ScreenAttrTab, ScreenType, SpliceMode } from '../../foundation/enums/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { FoldButton, SidePanel } from '../../foundation/ui/SidePanel';
import { AdvancedSplicingPanel } from '../blending/AdvancedSplicingPanel';
import { useScreenStore } from '../stores/screenStore';
import { KnobsOfTab, ScreenAttrPanelHost, ScreenAttrTabs } from './ScreenAttrColumn';

/** The attributes of the chosen screen, or of the group of screens. */
export function ScreenEditRightContent() {
  const formatMessage = useFormatMessage();
  const screen = useScreenStore(({ currentScreen }) => currentScreen);
  if (!screen) return null;
  const title = formatMessage({ id: 'screen-attribute' });
  const Content = screen.isSuperScreen ? ScreenAttrPanelHost : SingleScreenContent;

  return (
    <SidePanel name="screen-side" side="right" label={title}>
      <PanelSection className="screen-attr" title={title} tools={<FoldButton />}>
        {/* What was typed for one screen must never be saved for the next. Each screen opens on its first tab. */}
        <BusyDeviceMask snList={screen.snList} isScreenModule>
          <Content key={screen.guid} screen={screen} />
        </BusyDeviceMask>
      </PanelSection>
    </SidePanel>
  );
}

/**
 * The attributes of a single screen, or the settings at the edges of its outputs. After those, the attributes come back
 * on the tab that they were on before.
 */
function SingleScreenContent({ screen }: { screen: ScreenRecord }) {
  const isSplicing = useScreenStore((state) => state.currentSpliceMode === SpliceMode.advancedSplicing);
  const [tab, chooseTab] = useState(ScreenAttrTab.base);
  if (!isSplicing || screen.type === ScreenType.null) {
    return <ScreenAttrTabs screen={screen} chosen={tab} choose={chooseTab} />;
  }
  return (
    // The settings of this tab are among these: the panel also shows the place of the selected output.
    <KnobsOfTab tab={ScreenAttrTab.base}>
      <AdvancedSplicingPanel screen={screen} />
    </KnobsOfTab>
  );
}
