import { type ComponentType, useEffect, useRef, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { PanelRadio } from '../../../kit/controls/smallControls';
import { SearchInput } from '../../../kit/controls/textInputs';
import { sourceTabAtom } from '../../device/sources/sourceTabs';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { SearchContext } from '../../foundation/ui/SearchedText';
import { InputViewButton } from '../../inputs/live/InputViewSettings';
import { useEditorStore } from '../../layers/layerEditorStore';
import { isEditingLiveBkg } from '../../layers/liveBkg/liveBkgEditStore';
import { listShownDevices } from '../mainLayout/shownDevices';
import { MergedSourceButton } from '../mergedSources/MergedSourceButton';
import { BackgroundTab } from './background/BackgroundTab';
import { DragBoxOverlay } from './DragBoxOverlay';
import { CropDialogHost } from './gallery/CropPicturesDialog';
import { GalleryTab, LogoTab } from './gallery/galleryTabs';
import { InputSourceWithGroup, type SourceListProps } from './InputSourceWithGroup';
import { OrderMenu } from './OrderMenu';
import { OsdTab } from './osd/OsdTab';
import { hostSourceDrags } from './pressSource';
import { ScreenSourceList } from './ScreenSourceList';
import { SourceDialogHost } from './SourceDialogHost';
import { type LIBRARY_TABS, useOfferedTabs } from './sourceTabs';
import './sourceLibrary.css';

const LISTS: Record<(typeof LIBRARY_TABS)[number], ComponentType<SourceListProps>> = {
  [Tab.InputSource]: InputSourceWithGroup,
  [Tab.Screen]: ScreenSourceList,
  [Tab.Gallery]: GalleryTab,
  [Tab.Bkg]: BackgroundTab,
  [Tab.LogoPicture]: LogoTab,
  [Tab.OSDPicture]: OsdTab,
};

/** What can be put on the screens of the canvas: the sources of their devices. */
export function SourceLibrary() {
  const formatMessage = useFormatMessage();
  const snList = useEditorStore(useShallow(listShownDevices));
  const tabs = useOfferedTabs(snList);
  const chosen = useAtomValue(sourceTabAtom);
  const isLiveBkg = useEditorStore(isEditingLiveBkg);
  const [search, setSearch] = useState('');
  const panel = useRef<HTMLDivElement>(null);
  useEffect(() => (panel.current ? hostSourceDrags(panel.current) : undefined), []);
  const tab = tabs.find((offered) => offered === chosen) ?? Tab.InputSource;
  const List = LISTS[tab];

  return (
    <section className="source-library" aria-label={formatMessage({ id: 'device-source-list' })}>
      <header className="title-bar">
        <PanelRadio
          tabArray={tabs}
          clickedIndex={tabs.indexOf(tab)}
          onClick={(index) => sourceTabAtom.set(tabs[index] ?? Tab.InputSource)}
        />
        {tab === Tab.InputSource && !isLiveBkg && <MergedSourceButton snList={snList} />}
        {tab === Tab.InputSource && <OrderMenu />}
        <InputViewButton />
        <SearchInput
          id="source-search"
          placeholder={formatMessage({ id: 'source-library-search' })}
          value={search}
          onChange={setSearch}
        />
      </header>
      <div ref={panel} role="tabpanel" aria-label={formatMessage({ id: tab })}>
        <SearchContext value={search.trim()}>
          <List snList={snList} search={search.trim()} />
        </SearchContext>
      </div>
      <DragBoxOverlay />
      <SourceDialogHost />
      <CropDialogHost />
    </section>
  );
}
