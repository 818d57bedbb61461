import { ScreenType } from '../../foundation/enums/screen';
import { NoSelectionView } from '../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { FoldButton, SidePanel } from '../../foundation/ui/SidePanel';
import { useScreenStore } from '../stores/screenStore';
import { ScreenBaseSection } from './ScreenBaseSection';
import { ScreenMembersSection } from './ScreenMembersSection';
import { ScreenNameSection } from './ScreenNameSection';
import './screenAttributes.css';

/** The attributes of the chosen screen, one section below the other. */
export function ScreenEditRightContent() {
  const formatMessage = useFormatMessage();
  const screen = useScreenStore(({ currentScreen }) => currentScreen);
  if (!screen) return null;
  const title = formatMessage({ id: 'screen-attribute' });
  const hasType = screen.isSuperScreen || screen.type !== ScreenType.null;

  return (
    <SidePanel name="screen-side" side="right" label={title}>
      <PanelSection className="screen-attr" title={title} tools={<FoldButton />}>
        {/* What was typed for one screen must never be saved for the next. */}
        <div key={screen.guid} className="screen-attr-content">
          <ScreenNameSection screen={screen} />
          {hasType ? (
            <>
              <ScreenBaseSection screen={screen} />
              <ScreenMembersSection guid={screen.guid} />
            </>
          ) : (
            <NoSelectionView
              icon="icon-information-line"
              message={formatMessage({ id: 'screen-empty-attr-confirm-msg' })}
            />
          )}
        </div>
      </PanelSection>
    </SidePanel>
  );
}
