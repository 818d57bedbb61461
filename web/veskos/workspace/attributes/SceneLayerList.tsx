import { Lock } from 'lucide-react';
import { type MouseEvent, useEffect, useRef, useSyncExternalStore } from 'react';
import { deviceManager } from '../../device/core/DeviceManager';
import { getScreenLayers } from '../../device/layerRules/layerLookup';
import { LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import { keepOnCanvas } from '../../foundation/ui/keepOnCanvas';
import { NoSignalMark } from '../../foundation/ui/NoSignalMark';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { compareCodeUnits } from '../../foundation/utils/compareCodeUnits';
import { stopAll } from '../../foundation/utils/stopAll';
import { selectLayers } from '../../layers/actions/selectLayers';
import { type LayerEditorState, useEditorStore } from '../../layers/layerEditorStore';
import { areLayersKnown } from '../../layers/lookups/areLayersKnown';
import { getLayerMark } from '../../layers/lookups/layerMark';
import { getSourceLabel } from '../../layers/lookups/sourceLabel';
import { isLayerLost } from '../../layers/lostSources';
import { readScreenLayers } from '../../layers/screenLayers';

const UNLISTED_TYPES = [LayerTypeBit.cut, LayerTypeBit.echo];

/** Lists the rows, device by device, with the front layer first. Nothing in a row changes while a layer is dragged. */
function listRows({ activatedScreen: scene }: LayerEditorState) {
  return getScreenLayers(scene?.guid, readScreenLayers(scene?.guid), [scene?.sceneType])
    .filter(({ enable, layerIdObj }) => enable === OnOff.on && !UNLISTED_TYPES.includes(layerIdObj.type))
    .sort((a, b) => compareCodeUnits(a.sn, b.sn) || b.zorder - a.zorder)
    .map((layer) => ({
      key: { sn: layer.sn, id: layer.layerId },
      number: getLayerMark(layer),
      name: getSourceLabel(layer),
      deviceName: readDeviceBaseInfo(layer.sn)?.deviceName,
      isLocked: layer.isLock === OnOff.on,
      isLost: isLayerLost(layer),
    }));
}

/** Without rows, there may be layers that could not be read. */
function readList() {
  const editor = useEditorStore.getState();
  const isKnown = editor.activatedScreenData?.snList.every(areLayersKnown) ?? true;
  return JSON.stringify({ rows: listRows(editor), isKnown });
}

/** Follows what the list shows. The inputs say which sources have no signal. */
const watchList = (onChange: () => void) =>
  stopAll(
    useEditorStore.subscribe(onChange),
    deviceManager.watchSection(DeviceStoreKey.interfaceList, onChange),
    deviceManager.watchSection(DeviceStoreKey.dataLoadList, onChange),
  );

/** The layers of the activated window, so that a covered one can be reached. Ctrl or Shift adds to the selection. */
export function SceneLayerList() {
  const formatMessage = useFormatMessage();
  const { rows, isKnown }: { rows: ReturnType<typeof listRows>; isKnown: boolean } = JSON.parse(
    useSyncExternalStore(watchList, readList),
  );
  const selection = useEditorStore(({ selectedLayerIdData }) => selectedLayerIdData);
  const screen = useEditorStore(({ activatedScreenData }) => activatedScreenData);
  const isOnAir = useEditorStore(({ activatedScreen }) => activatedScreen?.sceneType === RegionFlag.PGM);
  const isLocked = useEditorStore(({ screenSenseLock }) => screenSenseLock);
  const list = useRef<HTMLUListElement>(null);
  useEffect(() => {
    list.current?.querySelector('[aria-pressed=true]')?.scrollIntoView?.({ block: 'nearest' });
  }, [selection]);
  if (!screen) return null;

  const isSame = (a: DeviceKey, b: DeviceKey) => a.sn === b.sn && a.id === b.id;
  const isSelected = (key: DeviceKey) => selection.some((other) => isSame(key, other));

  function select(key: DeviceKey, { ctrlKey, metaKey, shiftKey }: MouseEvent): void {
    const others = ctrlKey || metaKey || shiftKey ? selection.filter((other) => !isSame(key, other)) : undefined;
    const selectedLayerIds = others && isSelected(key) ? others : [...(others ?? []), key];
    selectLayers(selectedLayerIds);
  }

  const title = formatMessage({ id: 'layer-list-title' });
  return (
    <div className="scene-layers">
      <h3 className="group-title">
        <mark className={isOnAir ? 'tag programme' : 'tag preview'}>{isOnAir ? 'PGM' : 'PVW'}</mark>
        {title}
        <span className="screen-name ellipsis">{screen.name}</span>
      </h3>
      {!isKnown && <p className="quiet">{formatMessage({ id: 'layer-list-unread' })}</p>}
      {isKnown && rows.length === 0 && <p className="quiet">{formatMessage({ id: 'layer-list-empty' })}</p>}
      <ul aria-label={title} ref={list}>
        {rows.map(({ key, number, name, deviceName, ...row }) => (
          <li key={`${key.sn} ${key.id}`}>
            <button
              type="button"
              className="list-row"
              data-sn={key.sn}
              data-layer={number}
              aria-pressed={isSelected(key)}
              disabled={isLocked}
              title={isLocked ? formatMessage({ id: 'page.screen.screenLocked' }) : name}
              onMouseDown={keepOnCanvas}
              onClick={(event) => select(key, event)}
            >
              <strong>{number}</strong>
              <span className="name ellipsis">{name}</span>
              {row.isLost && <NoSignalMark />}
              {row.isLocked && <Lock size={12} role="img" aria-label={formatMessage({ id: 'top-toolbar-locked' })} />}
              {screen.deviceList.length > 1 && <span className="device quiet ellipsis">{deviceName}</span>}
            </button>
          </li>
        ))}
      </ul>
    </div>
  );
}
