import { X } from 'lucide-react';
import { useEffect } from 'react';
import { findPictureOrigin } from '../../device/connectors/pictureOrigin';
import { isScreenSource } from '../../device/sources/sourceKinds';
import { colon } from '../../foundation/messages/colon';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useShortcuts } from '../../foundation/ui/useShortcuts';
import { formatSize } from '../../foundation/utils/formatTiming';
import { stopAll } from '../../foundation/utils/stopAll';
import { openEchoConnect } from '../../inputs/live/VideoEchoManager';
import { useEditorStore } from '../../layers/layerEditorStore';
import { deleteLiveBKGLayers } from '../../layers/liveBkg/editLiveBkg';
import { useLiveBkgEditStore, withChosenSources } from '../../layers/liveBkg/liveBkgEditStore';
import { type PlacedLiveBkgSource, placeLiveBkgSources } from '../../layers/liveBkg/placeLiveBkgSources';
import { findEditorScreen } from '../../layers/lookups/findEditorScreen';
import { findSourceScreen, listEchoedDevices } from '../../layers/lookups/shownSources';
import { CanvasSurface } from '../canvas/CanvasSurface';
import { OutputNames } from '../canvas/overlay/OutputNames';
import { WindowStates } from '../canvas/overlay/ViewWindowGUI';
import type { PlacedWindow, RunningCanvas } from '../canvas/startLayerCanvas';
import { mapRect } from '../canvas/view/windowPlacement';
import { LIVE_BKG_WORK, selectedLiveBkgKeysAtom } from './liveBkgWork';

const PER_CENT = { x: 0, y: 0, width: 100, height: 100 };

/** The edited live background on the outputs of its screen. Sources are dropped here, and taken away again. */
export function LiveBkgCanvas() {
  const selected = useAtomValue(selectedLiveBkgKeysAtom);
  const edited = useLiveBkgEditStore(({ currentEditItem: item }) => item && `${item.serial} ${item.type}`);
  // The selection ends with this background: in another one, the same keys mean other sources.
  useEffect(() => () => selectedLiveBkgKeysAtom.set([]), [edited]);
  useEditedPictures();
  useShortcuts({ Delete: selected.length > 0 ? () => void deleteLiveBKGLayers(selected) : undefined });
  return (
    <CanvasSurface labelId="livebkg-canvas" keysId="livebkg-canvas-keys" work={LIVE_BKG_WORK}>
      {(canvas) => <Windows canvas={canvas} />}
    </CanvasSurface>
  );
}

/** Lists the devices whose preview streams show the source. A screen is drawn as its own layers. */
function listPictureDevices({ sn, source }: PlacedLiveBkgSource): string[] {
  if (!isScreenSource(source.sourceType)) return [findPictureOrigin(sn, source).sn];
  const shown = findSourceScreen({ sn, ...source }, useEditorStore.getState().screenListModel);
  return shown ? listEchoedDevices([shown.guid]) : [];
}

/** Keeps the live pictures of the edited sources running, also of those that no layer shows. */
function useEditedPictures(): void {
  const snText = useLiveBkgEditStore(({ currentEditItem: item }) => {
    const screen = findEditorScreen(item?.screenGuid);
    const sources = item && screen ? placeLiveBkgSources(withChosenSources(item), screen) : [];
    return JSON.stringify([...new Set(sources.flatMap(listPictureDevices))]);
  });
  useEffect(() => stopAll(...(JSON.parse(snText) as string[]).map(openEchoConnect)), [snText]);
}

function Windows({ canvas }: { canvas: RunningCanvas }) {
  const windows = useAtomValue(canvas.windowsAtom);
  return (
    <div className="windows" data-one-tab-stop>
      {windows.map((placed) => (
        <EditedScreen key={placed.window.guid} {...placed} canvas={canvas} />
      ))}
    </div>
  );
}

function EditedScreen({ window, rect, canvas }: PlacedWindow & { canvas: RunningCanvas }) {
  const formatMessage = useFormatMessage();
  const item = useLiveBkgEditStore(({ currentEditItem }) => currentEditItem);
  const { guid, name, bounds } = window;
  const sources = item ? canvas.view.read().flatMap(({ layers }) => layers) : [];
  return (
    <section
      className="view-window"
      aria-label={`${name} ${item?.name}`}
      data-guid={guid}
      data-scene="live"
      style={{ left: rect.x, top: rect.y, width: rect.width, height: rect.height }}
    >
      <header>
        <span className="name ellipsis" title={name}>
          {name}
        </span>
        <span className="size quiet">{formatSize(bounds)}</span>
      </header>
      <OutputNames window={window} />
      {sources.map(({ layerId, window: place, label }) => {
        const { x, y, width } = mapRect({ from: bounds, to: PER_CENT }, place);
        return (
          <IconButton
            key={layerId}
            className="remove-source"
            size="small"
            icon={X}
            label={`${formatMessage({ id: 'common-delete' })}${colon()}${label.name}`}
            style={{ right: `${100 - x - width}%`, top: `${y}%` }}
            onClick={() => deleteLiveBKGLayers([layerId])}
          />
        );
      })}
      {sources.length === 0 && (
        <p className="how-to-begin quiet">
          <span>{formatMessage({ id: 'livebkg-canvas-empty' })}</span>
        </p>
      )}
      <WindowStates window={window} />
    </section>
  );
}
