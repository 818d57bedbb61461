import { Lock, LockOpen } from 'lucide-react';
import { useShallow } from 'zustand/react/shallow';
import { OnOff } from '../../foundation/enums/screen';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { FoldButton } from '../../foundation/ui/SidePanel';
import { nameLayer } from '../../layers/actions/layerRefs';
import { isPictureOsdLayer } from '../../layers/attributes/osdPicture';
import { type LayerEditorState, useEditorStore } from '../../layers/layerEditorStore';
import { getLayerMark } from '../../layers/lookups/layerMark';
import { getSourceLabel } from '../../layers/lookups/sourceLabel';
import { isTextOsdLayer } from '../../layers/osd/isTextOsdLayer';
import { placementActions } from '../../layers/placement/placementActions';
import { useToolObstacles } from '../../layers/placement/toolbarState';
import { ToolButton } from '../toolbar/ToolMenu';
import { AspectField } from './AspectField';
import { LayerAttrTabs } from './LayerAttrTabs';
import { PlacementButtons } from './PlacementButtons';
import { PositionFields } from './PositionFields';
import { SceneLayerList } from './SceneLayerList';
import './layerAttributes.css';

function pickSelection({ selectedLayerData: layers, activatedScreenData: screen }: LayerEditorState) {
  const only = layers.length === 1 ? layers[0] : undefined;
  return {
    screen,
    count: layers.length,
    selectionKey: layers.map(nameLayer).join(),
    serial: only && getLayerMark(only),
    sourceName: only && getSourceLabel(only),
    isPictureOsd: only !== undefined && isPictureOsdLayer(only),
    isTextOsd: only !== undefined && isTextOsdLayer(only),
    isLocked: layers.some(({ isLock }) => isLock === OnOff.on),
  };
}

export function LayerAttributePanel() {
  const formatMessage = useFormatMessage();
  const { screen, count, selectionKey, serial, sourceName, isPictureOsd, isTextOsd, isLocked } = useEditorStore(
    useShallow(pickSelection),
  );
  const obstacles = useToolObstacles();
  const placementText = formatMessage({ id: obstacles.move ?? 'layer-panel-position' });
  const titleId = count > 1 ? 'layer-panel-count' : 'layer-panel-title';

  return (
    <PanelSection
      className="layer-attributes"
      title={formatMessage({ id: count > 0 ? titleId : 'operating-layer-side' }, { count, serial: serial ?? '' })}
      note={<span title={sourceName}>{sourceName}</span>}
      tools={
        <>
          {count > 0 && (
            <ToolButton
              labelId="top-toolbar-layer-lock"
              icon={isLocked ? Lock : LockOpen}
              isPressed={isLocked}
              obstacleId={obstacles.lock}
              run={() => placementActions.layerLock()}
            />
          )}
          <FoldButton />
        </>
      }
    >
      <div className="scroller">
        {screen && count > 0 ? (
          <LayerAttrTabs>
            {!isTextOsd && (
              <div className="placement">
                <h3
                  className="group-title ellipsis"
                  title={placementText}
                  data-obstacle={Boolean(obstacles.move)}
                  role="status"
                >
                  {placementText}
                </h3>
                <PositionFields key={selectionKey} screen={screen} obstacles={obstacles} />
                {!isPictureOsd && <AspectField key={`aspect ${selectionKey}`} obstacleId={obstacles.shape} />}
                <PlacementButtons screen={screen} obstacles={obstacles} />
              </div>
            )}
          </LayerAttrTabs>
        ) : (
          <p className="placement nothing quiet">
            {formatMessage({ id: screen ? 'layer-panel-empty' : 'editor-please-select-the-screen-first' })}
          </p>
        )}
      </div>
      <SceneLayerList />
    </PanelSection>
  );
}
