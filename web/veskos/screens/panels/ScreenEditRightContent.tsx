import { BusyDeviceMask } from '../../device/busy/BusyDeviceMask';
import { SpliceMode } from '../../foundation/enums/screen';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { FoldButton, SidePanel } from '../../foundation/ui/SidePanel';
import { AdvancedSplicingPanel } from '../blending/AdvancedSplicingPanel';
import { useScreenStore } from '../stores/screenStore';
import { ScreenAttrPanelHost, ScreenAttrTabs } from './ScreenAttrColumn';

/** The attributes of the chosen screen, or of the group of screens. */
export function ScreenEditRightContent() {
  const formatMessage = useFormatMessage();
  const screen = useScreenStore(({ currentScreen }) => currentScreen);
  const isSplicing = useScreenStore((state) => state.currentSpliceMode === SpliceMode.advancedSplicing);
  if (!screen) return null;
  const title = formatMessage({ id: 'screen-attribute' });
  const SingleContent = isSplicing ? AdvancedSplicingPanel : ScreenAttrTabs;
  const Content = screen.isSuperScreen ? ScreenAttrPanelHost : SingleContent;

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
