import { useEffect, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { ownedBy } from '../../api/stores/owners';
import { getMvrThumbnailSize } from '../../device/geometry/mvrTemplateLayout';
import { useEmptyText } from '../../device/hooks/useEmptyText';
import { ScreenType } from '../../foundation/enums/screen';
import { createAtom } from '../../foundation/stores/atom';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { NoSelectionView } from '../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { FoldButton, SidePanel } from '../../foundation/ui/SidePanel';
import { Toolbar } from '../../foundation/ui/Toolbar';
import { ViewGuard } from '../../foundation/ui/ViewGuard';
import { useEditorStore } from '../../layers/layerEditorStore';
import { editMultiviewer } from '../../layers/multiviewer/editedMultiviewer';
import { useToolObstacles } from '../../layers/placement/toolbarState';
import { findMvrCard } from '../../screens/multiviewer/MvrCardSection';
import { LayerCanvas } from '../canvas/LayerCanvas';
import { RemoveTools } from '../toolbar/RemoveTools';
import { ViewTools } from '../toolbar/ViewTools';
import { MvrAttributes } from './MvrAttributes';
import { MvrSourceLibrary } from './MvrSourceLibrary';
import { MvrTemplateStrip } from './MvrTemplateStrip';
import './multiviewer.css';

const isMultiviewer = ({ type, isSuperScreen }: ScreenRecord) => type === ScreenType.MVR && !isSuperScreen;

/** The guid of the multiviewer that the operator has chosen last. The page opens with it again. */
const lastChosenAtom = ownedBy('project', createAtom<string | undefined>('chosen-multiviewer', undefined));

/** The page on which the windows of a multiviewer are laid out. */
export function MultiviewerPage() {
  const formatMessage = useFormatMessage();
  const describeEmpty = useEmptyText();
  const screens = useEditorStore(useShallow(({ screenListModel }) => screenListModel.filter(isMultiviewer)));
  const [chosen, choose] = useState(() => screens.find(({ guid }) => guid === lastChosenAtom.get())?.guid);
  // The first one stays the chosen one. When that is deleted elsewhere, the next layout must not go to another.
  if (!chosen && screens[0]) choose(screens[0].guid);
  const screen = screens.find(({ guid }) => guid === chosen);
  return (
    <div className="multiviewer-page">
      <SidePanel name="mvr-screens" side="left" label={formatMessage({ id: 'mvr-screens' })}>
        <PanelSection
          className="mvr-screens"
          title={formatMessage({ id: 'mvr-screens' })}
          note={screens.length}
          tools={<FoldButton />}
        >
          <ul>
            {screens.map(({ guid, sn, name }) => (
              <li key={guid}>
                <button
                  type="button"
                  className="list-row"
                  aria-current={guid === screen?.guid}
                  title={name}
                  onClick={() => {
                    choose(guid);
                    lastChosenAtom.set(guid);
                  }}
                >
                  <span className="ellipsis">{name}</span>
                  <small className="quiet ellipsis">{readDeviceBaseInfo(sn)?.deviceName ?? sn}</small>
                </button>
              </li>
            ))}
          </ul>
        </PanelSection>
      </SidePanel>
      {screen ? (
        <MultiviewerEditor key={screen.guid} screen={screen} />
      ) : (
        <NoSelectionView
          icon="nav-multiviewer"
          message={describeEmpty(screens.length > 0 ? 'please-select' : 'mvr-nodata-tips')}
        />
      )}
    </div>
  );
}

function MultiviewerEditor({ screen }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const { sn, guid, mosaic } = screen;
  const describeEmpty = useEmptyText([sn]);
  useEffect(() => editMultiviewer(guid), [guid]);
  useDeviceSection(sn, DeviceStoreKey.subcardList);
  const outputId = mosaic.outputs[0]?.interfaceId;
  const output = useDeviceValue(sn, DeviceStoreKey.interfaceList, (list) =>
    list?.find(({ interfaceId }) => interfaceId === outputId),
  );
  const obstacles = useToolObstacles();
  if (!findMvrCard(sn, output?.slotId)) {
    return <NoSelectionView icon="nav-multiviewer" message={describeEmpty('mvr-subcard-offline')} />;
  }
  return (
    <>
      <div className="work-area">
        <Toolbar label={formatMessage({ id: 'mvr-tools' })}>
          <RemoveTools obstacles={obstacles} />
          <div className="view-tools">
            <ViewTools offersReset={false} />
          </div>
        </Toolbar>
        <div className="canvas-place">
          <ViewGuard>
            <LayerCanvas />
          </ViewGuard>
        </div>
        <ViewGuard>
          <MvrTemplateStrip screen={screen} base={getMvrThumbnailSize(output)} obstacleId={obstacles.layout} />
        </ViewGuard>
        <div className="library-place">
          <ViewGuard>
            <MvrSourceLibrary sn={sn} guid={guid} />
          </ViewGuard>
        </div>
      </div>
      <SidePanel name="mvr-side" side="right" label={formatMessage({ id: 'mvr-attribute' })}>
        <ViewGuard>
          <MvrAttributes screen={screen} />
        </ViewGuard>
      </SidePanel>
    </>
  );
}
