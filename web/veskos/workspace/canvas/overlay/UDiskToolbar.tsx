import { SkipBack, SkipForward } from 'lucide-react';
import { useMemo } from 'react';
import { useDeviceStoresByKey } from '../../../device/hooks/useDeviceStoresByKey';
import { isLayerDrawn } from '../../../device/layerRules/drawnLayers';
import { getScreenLayers } from '../../../device/layerRules/layerLookup';
import { isProgrammeEdited } from '../../../device/layerRules/programmeGuard';
import { findScreenByGuid } from '../../../device/screenRules/screenLookup';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import { PlayState } from '../../../foundation/enums/player';
import { colon } from '../../../foundation/messages/colon';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList, readDeviceLiveBkgSourceList } from '../../../foundation/stores/readDeviceSections';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import { useDeviceValue } from '../../../foundation/stores/useDeviceValue';
import type { PlayerFile } from '../../../foundation/types/interface';
import type { LayerRecord } from '../../../foundation/types/layer';
import { IconButton } from '../../../foundation/ui/IconButton';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { toPlaceStyle } from '../../../foundation/ui/toPlaceStyle';
import {
  createUDiskPlayerLookup,
  playFile,
  playNext,
  playPrev,
  type UDiskPlayer,
} from '../../../inputs/player/uDiskPlayer';
import { isInputShownIn } from '../../../inputs/sources/sourceUse';
import { nameLayer } from '../../../layers/actions/layerRefs';
import type { EditorLayer } from '../../../layers/editorTypes';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { findDeviceBar, findLayerSceneBar } from '../../../layers/lookups/editBars';
import { findLayerInput } from '../../../layers/lookups/layerPicture';
import { useScreenLayers } from '../../../layers/screenLayers';
import type { ViewWindow } from '../scene/canvasScene';

/** Lets the operator step through the files of each USB drive that a layer of the window shows. */
export function UDiskToolbars({ window }: { window: ViewWindow }) {
  const { outputs } = window;
  const snList = useMemo(() => [...new Set(outputs.map(({ sn }) => sn))], [outputs]);
  const [drives] = useDeviceStoresByKey(snList, DeviceStoreKey.interfaceList, (list) =>
    list.some(({ fileList }) => fileList),
  );
  return drives.some(({ data }) => data) && <LayerPlayers window={window} snList={snList} />;
}

function LayerPlayers({ window, snList }: { window: ViewWindow; snList: readonly string[] }) {
  const { guid, sceneType, bounds } = window;
  useDeviceStoresByKey(snList, DeviceStoreKey.uDiskPlayerData);
  const layers = useScreenLayers(guid);
  const lookup = createUDiskPlayerLookup();
  return getScreenLayers(guid, layers, [sceneType])
    .filter(isLayerDrawn)
    .map((layer) => {
      const input = findLayerInput(layer);
      if (!input?.fileList) return null;
      return (
        <div
          key={nameLayer(layer)}
          className="layer-player"
          data-layer={layer.layerId}
          style={toPlaceStyle(layer.window, bounds)}
        >
          <UDiskToolbar
            layer={layer}
            interfaceId={input.interfaceId}
            current={lookup.getPlayerInfo(layer.sn, input.interfaceId)?.currentFileInfo}
          />
        </div>
      );
    });
}

interface UDiskToolbarProps {
  layer: EditorLayer;
  interfaceId: number;
  /** The file that plays, or nothing while the player is stopped. */
  current: PlayerFile | undefined;
}

function UDiskToolbar({ layer, interfaceId, current }: UDiskToolbarProps) {
  const formatMessage = useFormatMessage();
  const { sn } = layer;
  const input = useDeviceValue(sn, DeviceStoreKey.interfaceList, (list) =>
    list?.find((one) => one.interfaceId === interfaceId),
  );
  const programme = useDeviceSection(sn, DeviceStoreKey.layerList);
  const screens = useEditorStore(({ screenListModel }) => screenListModel);
  if (!input) return null;
  const isOnAirIn = (layers: readonly LayerRecord[] | undefined) =>
    isInputShownIn(RegionFlag.PGM, input, layers, readDeviceInterfaceList(sn), readDeviceLiveBkgSourceList(sn));
  const isProtected = ({ layerIdObj }: LayerRecord) => {
    const screen = findScreenByGuid(layerIdObj.screenGuid, screens);
    return screen !== undefined && !isProgrammeEdited(screen);
  };
  const files = input.fileList ?? [];
  const player: UDiskPlayer = {
    interfaceId,
    playState: current?.playState ?? PlayState.stopped,
    activeIndex: files.findIndex(({ index }) => index === current?.index),
    files,
    act: (step) => void playFile(sn, step),
  };
  const name = current?.name ?? formatMessage({ id: files.length > 0 ? 'player-stopped' : 'player-no-files' });
  // A drive has one player, so a step in the preview also shows on air. What protects the programme counts here too.
  const bar =
    findDeviceBar(findScreenByGuid(layer.layerIdObj.screenGuid, screens)) ??
    findLayerSceneBar(layer) ??
    (isOnAirIn(programme?.filter(isProtected)) ? 'layer-edit-on-air' : undefined);
  const obstacle = bar && formatMessage({ id: bar });
  const steps = [
    { icon: SkipBack, labelId: 'player-previous', run: playPrev },
    { icon: SkipForward, labelId: 'player-next', run: playNext },
  ] as const;
  const buttons = steps.map(({ icon, labelId, run }) => {
    const label = `${input.general.name}${colon()}${formatMessage({ id: labelId })}`;
    return (
      <IconButton
        key={labelId}
        size="small"
        icon={icon}
        label={label}
        title={obstacle ?? `${label} (${name})`}
        disabled={files.length === 0 || obstacle !== undefined}
        onClick={() => run(player)}
      />
    );
  });
  return (
    <div className="player-bar" role="toolbar" aria-label={input.general.name}>
      {buttons[0]}
      {isOnAirIn(programme) && <mark className="tag programme">PGM</mark>}
      <span className="ellipsis">{name}</span>
      {buttons[1]}
    </div>
  );
}
