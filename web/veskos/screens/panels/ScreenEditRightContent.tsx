import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { FoldButton, SidePanel } from '../../foundation/ui/SidePanel';
import { useScreenStore } from '../stores/screenStore';
import { ScreenAttrPanelHost, ScreenAttrTabs } from './ScreenAttrColumn';

/** The attributes of the chosen screen, or of the group of screens. */
export function ScreenEditRightContent() {
  const formatMessage = useFormatMessage();
  const screen = useScreenStore(({ currentScreen }) => currentScreen);
  if (!screen) return null;
  const title = formatMessage({ id: 'screen-attribute' });
  const Content = screen.isSuperScreen ? ScreenAttrPanelHost : ScreenAttrTabs;

  return (
    <SidePanel name="screen-side" side="right" label={title}>
      <PanelSection className="screen-attr" title={title} tools={<FoldButton />}>
        {/* What was typed for one screen must never be saved for the next. Each screen opens on its first tab. */}
        <Content key={screen.guid} screen={screen} />
      </PanelSection>
    </SidePanel>
  );
}
