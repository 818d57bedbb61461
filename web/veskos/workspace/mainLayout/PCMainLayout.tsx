import { useEffect } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { SidePanel } from '../../foundation/ui/SidePanel';
import { ViewGuard } from '../../foundation/ui/ViewGuard';
import { stopAll } from '../../foundation/utils/stopAll';
import { needAssessPlugins } from '../../layers/assess/plugin/followAssessPlugins';
import { EditorMode, editorModeAtom } from '../../layers/editorMode';
import { useEditorStore } from '../../layers/layerEditorStore';
import { exitEditLiveBKGMode } from '../../layers/liveBkg/editLiveBkg';
import { isEditingLiveBkg } from '../../layers/liveBkg/liveBkgEditStore';
import { PresetDialogs } from '../../scenes/panel/PresetDialogs';
import { PresetListPanel } from '../../scenes/panel/PresetListPanel';
import { isScenePanelOpenAtom } from '../../scenes/panel/scenePanel';
import { AttributeSide } from '../attributes/AttributeSide';
import { CutCapacityDialog } from '../attributes/CutCapacityDialog';
import { LayerCanvas } from '../canvas/LayerCanvas';
import { IpcStreamInfoPanel } from '../ipCamera/IpcStreamInfoPanel';
import { LiveBkgCanvas } from '../liveBkg/LiveBkgCanvas';
import { LiveBkgEditor } from '../liveBkg/LiveBkgEditor';
import { LiveBkgSlotListPanel } from '../liveBkg/LiveBkgSlotListPanel';
import { MergedSourceEditor } from '../mergedSources/MergedSourceEditor';
import { ScreenChooser } from '../screenList/ScreenChooser';
import { SourceLibrary } from '../sources/SourceLibrary';
import { DeleteQuestion } from '../switching/DeleteQuestion';
import { SwitchingBlock } from '../switching/SwitchingBlock';
import { LayerToolbar } from '../toolbar/LayerToolbar';
import { listShownDevices } from './shownDevices';
import './mainLayout.css';

/**
 * The operating page. The switching block never folds away and never leaves its corner. Each view has a guard of its
 * own, so that none can take the switching keys with it when it fails.
 */
export function PCMainLayout() {
  const formatMessage = useFormatMessage();
  const mode = useAtomValue(editorModeAtom);
  const showsPresets = useAtomValue(isScenePanelOpenAtom);
  const isLiveBkg = useEditorStore(isEditingLiveBkg);
  // Leaving the page ends what was edited in the place of the canvas, so it opens with the layers again. The keys of a
  // desk work on every other page.
  useEffect(() => stopAll(() => editorModeAtom.set(EditorMode.layerEdit), exitEditLiveBKGMode), []);
  return (
    <div className="operating-page">
      <SidePanel name="show-lists" side="left" label={formatMessage({ id: 'operating-lists' })}>
        {isLiveBkg ? (
          <ViewGuard>
            <LiveBkgSlotListPanel />
          </ViewGuard>
        ) : (
          <>
            <ViewGuard>
              <ScreenChooser />
            </ViewGuard>
            {showsPresets && (
              <ViewGuard>
                <PresetListPanel />
              </ViewGuard>
            )}
          </>
        )}
      </SidePanel>
      <div className="upper-row">
        {isLiveBkg && <LiveBkgEditing />}
        {!isLiveBkg && mode === EditorMode.mergedSourceEdit && (
          <ViewGuard>
            <MergedSourceEditor />
          </ViewGuard>
        )}
        {!isLiveBkg && mode === EditorMode.layerEdit && <LayerEditing />}
      </div>
      <div className="library-place">
        <ViewGuard>
          <SourceLibrary />
        </ViewGuard>
        <ViewGuard isHidden>
          <DeleteQuestion />
        </ViewGuard>
      </div>
      <div className="switching-place">
        <ViewGuard>
          <SwitchingBlock />
        </ViewGuard>
      </div>
      <ViewGuard isHidden>
        <PresetDialogs />
        <IpcStreamInfoPanel />
        <ShownDevices />
      </ViewGuard>
      <ViewGuard isHidden>
        <CutCapacityDialog />
      </ViewGuard>
    </div>
  );
}

/** The canvas with its tools, and the settings of what is selected on it. */
function LayerEditing() {
  const formatMessage = useFormatMessage();
  return (
    <>
      <div className="work-area">
        <ViewGuard>
          <LayerToolbar />
        </ViewGuard>
        <div className="canvas-place">
          <ViewGuard>
            <LayerCanvas />
          </ViewGuard>
        </div>
      </div>
      <SidePanel name="layer-side" side="right" label={formatMessage({ id: 'operating-layer-side' })}>
        <ViewGuard>
          <AttributeSide />
        </ViewGuard>
      </SidePanel>
    </>
  );
}

/** The editor of a live background. No layer is in sight, so their settings are not either. */
function LiveBkgEditing() {
  return (
    <div className="work-area">
      <ViewGuard>
        <LiveBkgEditor />
      </ViewGuard>
      <div className="canvas-place">
        <ViewGuard>
          <LiveBkgCanvas />
        </ViewGuard>
      </div>
    </div>
  );
}

/** Starts the assessment plug-ins of the chosen screens. */
function ShownDevices() {
  const snList = useEditorStore(useShallow(listShownDevices));
  useEffect(() => needAssessPlugins(snList), [snList]);
  return null;
}
