import { useState } from 'react';
import { ScreenType } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { NoSelectionView } from '../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelRadioTabs } from '../../foundation/ui/PanelRadioTabs';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { FoldButton, SidePanel } from '../../foundation/ui/SidePanel';
import { useScreenStore } from '../stores/screenStore';
import { ScreenTimingSection } from '../timing/ScreenTimingSection';
import { ScreenBaseSection } from './ScreenBaseSection';
import { ScreenColourTab } from './ScreenColourTab';
import { ScreenMembersSection } from './ScreenMembersSection';
import { ScreenNameSection } from './ScreenNameSection';
import './screenAttributes.css';

const TABS = [
  'tab-attribute-base',
  'effect-adjust-color-title',
  'tab-attribute-output',
] as const satisfies readonly MessageId[];

/** The attributes of the chosen screen. */
export function ScreenEditRightContent() {
  const formatMessage = useFormatMessage();
  const screen = useScreenStore(({ currentScreen }) => currentScreen);
  if (!screen) return null;
  const title = formatMessage({ id: 'screen-attribute' });

  return (
    <SidePanel name="screen-side" side="right" label={title}>
      <PanelSection className="screen-attr" title={title} tools={<FoldButton />}>
        {/* What was typed for one screen must never be saved for the next. Each screen opens on its first tab. */}
        <ScreenAttributes key={screen.guid} screen={screen} />
      </PanelSection>
    </SidePanel>
  );
}

function ScreenAttributes({ screen }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const [tabIndex, setTabIndex] = useState(0);
  const isEmpty = !screen.isSuperScreen && screen.type === ScreenType.null;
  const hasTabs = !screen.isSuperScreen && !isEmpty;
  return (
    <>
      {hasTabs && <PanelRadioTabs tabArray={TABS} clickedIndex={tabIndex} onClick={setTabIndex} />}
      <div className="screen-attr-content">
        {hasTabs && tabIndex === 1 ? (
          <ScreenColourTab screen={screen} />
        ) : hasTabs && tabIndex === 2 ? (
          <ScreenTimingSection screen={screen} />
        ) : (
          <>
            <ScreenNameSection screen={screen} />
            {isEmpty ? (
              <NoSelectionView
                icon="icon-information-line"
                message={formatMessage({ id: 'screen-empty-attr-confirm-msg' })}
              />
            ) : (
              <>
                <ScreenBaseSection screen={screen} />
                <ScreenMembersSection guid={screen.guid} />
              </>
            )}
          </>
        )}
      </div>
    </>
  );
}
