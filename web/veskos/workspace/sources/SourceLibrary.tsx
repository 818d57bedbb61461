import type { ComponentType } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { sourceTabAtom } from '../../device/sources/sourceTabs';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { InputViewButton } from '../../inputs/live/InputViewSettings';
import { useEditorStore } from '../../layers/layerEditorStore';
import { isEditingLiveBkg } from '../../layers/liveBkg/liveBkgEditStore';
import { listShownDevices } from '../mainLayout/shownDevices';
import { MergedSourceButton } from '../mergedSources/MergedSourceButton';
import { BackgroundTab } from './background/BackgroundTab';
import { CropDialogHost } from './gallery/CropPicturesDialog';
import { GalleryTab, LogoTab } from './gallery/galleryTabs';
import { InputSourceWithGroup, type SourceListProps } from './InputSourceWithGroup';
import { OrderMenu } from './OrderMenu';
import { OsdPresetPanel } from './osd/OsdPresetPanel';
import { ScreenSourceList } from './ScreenSourceList';
import { SourceLibraryFrame } from './SourceLibraryFrame';
import { type LIBRARY_TABS, useOfferedTabs } from './sourceTabs';

const LISTS: Record<(typeof LIBRARY_TABS)[number], ComponentType<SourceListProps>> = {
  [Tab.InputSource]: InputSourceWithGroup,
  [Tab.Screen]: ScreenSourceList,
  [Tab.Gallery]: GalleryTab,
  [Tab.Bkg]: BackgroundTab,
  [Tab.LogoPicture]: LogoTab,
  [Tab.OSDPicture]: OsdPresetPanel,
};

/** What can be put on the screens of the canvas: the sources of their devices. */
export function SourceLibrary() {
  const snList = useEditorStore(useShallow(listShownDevices));
  const tabs = useOfferedTabs(snList);
  const chosen = useAtomValue(sourceTabAtom);
  const isLiveBkg = useEditorStore(isEditingLiveBkg);
  const tab = tabs.find((offered) => offered === chosen) ?? Tab.InputSource;
  const List = LISTS[tab];

  return (
    <>
      <SourceLibraryFrame
        tabs={tabs}
        tab={tab}
        onTab={(next) => sourceTabAtom.set(next)}
        tools={
          <>
            {tab === Tab.InputSource && !isLiveBkg && <MergedSourceButton snList={snList} />}
            {tab === Tab.InputSource && <OrderMenu />}
            <InputViewButton />
          </>
        }
      >
        {(search) => <List snList={snList} search={search} />}
      </SourceLibraryFrame>
      <CropDialogHost />
    </>
  );
}
