import { useEffect } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { SidePanel } from '../../foundation/ui/SidePanel';
import { stopAll } from '../../foundation/utils/stopAll';
import { openEchoConnect } from '../../inputs/live/VideoEchoManager';
import { useEditorStore } from '../../layers/layerEditorStore';
import { PresetDialogs } from '../../scenes/panel/PresetDialogs';
import { PresetListPanel } from '../../scenes/panel/PresetListPanel';
import { LayerAttributePanel } from '../attributes/LayerAttributePanel';
import { LayerCanvas } from '../canvas/LayerCanvas';
import { ScreenChooser } from '../screenList/ScreenChooser';
import { SourceLibrary } from '../sources/SourceLibrary';
import { SwitchingBlock } from '../switching/SwitchingBlock';
import { LayerToolbar } from '../toolbar/LayerToolbar';
import { listShownDevices } from './shownDevices';
import './mainLayout.css';

/** The operating page. The switching block never folds away and never leaves its corner. */
export function PCMainLayout() {
  const formatMessage = useFormatMessage();
  useLivePicturesOfShownScreens();
  return (
    <div className="operating-page">
      <SidePanel name="show-lists" side="left" label={formatMessage({ id: 'operating-lists' })}>
        <ScreenChooser />
        <PresetListPanel />
      </SidePanel>
      <div className="upper-row">
        <div className="work-area">
          <LayerToolbar />
          <div className="canvas-place">
            <LayerCanvas />
          </div>
        </div>
        <SidePanel name="layer-side" side="right" label={formatMessage({ id: 'operating-layer-side' })}>
          <LayerAttributePanel />
        </SidePanel>
      </div>
      <div className="library-place">
        <SourceLibrary />
      </div>
      <div className="switching-place">
        <SwitchingBlock />
      </div>
      <PresetDialogs />
    </div>
  );
}

function useLivePicturesOfShownScreens(): void {
  const snList = useEditorStore(useShallow(listShownDevices));
  useEffect(() => stopAll(...snList.map((sn) => openEchoConnect(sn))), [snList]);
}
