import { isEqual } from '../../../common/isEqual';
import { lacksResources } from '../../device/layerRules/drawnLayers';
import type { ReportCause } from '../../device/reports/NewestValues';
import { readBeforeAir } from '../../device/reread/readBeforeAir';
import { getChosenSource } from '../../device/sources/layerSource';
import { LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { LayerSourceType } from '../../foundation/enums/source';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList, readDeviceLiveBkgSourceList } from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { LayerRecord, SourceReference } from '../../foundation/types/layer';
import type { LiveBkgItem } from '../../foundation/types/source';
import { haveOthersChanged, regionsOf } from '../../layers/actions/changeBegins';
import { layerEditsSettled } from '../../layers/actions/editsUnderWay';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findReadinessObstacle, findUnseenObstacle, say } from './switchObstacles';
import { devicesOf, findScreens } from './switchTargets';
import type { Turn } from './Turn';

const REGIONS = [RegionFlag.PVW, RegionFlag.PGM];
const STAYING_TYPES = [LayerTypeBit.bkg, LayerTypeBit.osd];

/**
 * Leaves out of a layer what no audience sees, such as its number and whether its shape is locked, and what its device
 * works out, such as on which outputs it lies. A backup that takes over by itself, which may be at any moment, stands for
 * the same picture, but not one that another console brings. The cursor of a colour pick is taken away before each switch.
 */
export function toVisible({ general, cutout, source, ...layer }: LayerRecord, by?: ReportCause['by']) {
  const { isLock, serial, aspectRatio, keyPosition, ...rest } = layer;
  const { name, interfaces, resource, capacity, ...looks } = general;
  const { cursor, ...key } = cutout;
  const { sourceId, sourceType } = by === 'another console' ? source.general : getChosenSource<SourceReference>(source);
  return {
    ...{ ...rest, general: looks, cutout: key, isDark: lacksResources({ general }) },
    source: { sourceId, sourceType, colour: source.colorInfo },
  };
}

/** Leaves out of a layer also by what its device names it, which a switch changes. */
function toPicture(layer: LayerRecord) {
  const { layerId, layerIdObj, zorder, cutId, fillId, isDark, ...picture } = toVisible(layer);
  return picture;
}

/** Lists what both regions show: what a switch may leave where it is, which has a type of its own, or all else. */
const listSeen = (layers: readonly LayerRecord[], stayingType?: LayerTypeBit) =>
  REGIONS.map((region) =>
    layers
      .filter(
        ({ layerIdObj: { sceneType, type } }) =>
          sceneType === region && STAYING_TYPES.find((staying) => staying === type) === stayingType,
      )
      .toSorted((one, other) => one.zorder - other.zorder)
      .map(toPicture),
  );

const showsLiveBkg = ({ source }: LayerRecord) => source.general.sourceType === LayerSourceType.liveBKG;

/** Finds what a layer shows whose source is one of these live backgrounds, since it only names that. */
export const findLiveSources = (layer: LayerRecord, liveBkgs: readonly LiveBkgItem[]) =>
  liveBkgs
    .find(({ id }) => showsLiveBkg(layer) && id === layer.source.general.sourceId)
    ?.sourceList.map(({ outputId, primary }) => ({ outputId, primary }));

/** Finds which part of its input a layer shows whose source is a crop, since it only names that. */
export const findCrop = ({ source: { general } }: LayerRecord, inputs: readonly InterfaceRecord[]) =>
  general.sourceType === LayerSourceType.crop
    ? inputs.flatMap(({ crops }) => crops).find(({ cropId }) => cropId === general.sourceId)?.crop
    : undefined;

/**
 * Lists the devices that have not followed an exchange of preview and programme which others have made. The next one
 * would bring the old picture back on those others.
 */
export function listLeftBehind(before: readonly EditorLayer[], now: readonly EditorLayer[]): string[] {
  const states = [...new Set(now.map(({ sn }) => sn))].map((sn) => {
    const [was = [], is] = [before, now].map((layers) => listSeen(layers.filter((layer) => layer.sn === sn)));
    return { sn, isSame: isEqual(is, was), isExchanged: isEqual(is, was.toReversed()) };
  });
  return states.some(({ isSame, isExchanged }) => isExchanged && !isSame)
    ? states.flatMap(({ sn, isSame, isExchanged }) => (isSame && !isExchanged ? sn : []))
    : [];
}

/** Whether the regions of a screen have only changed or copied their looks, as after a cut, a match or a take. */
export const isExchange = (before: readonly LayerRecord[], now: readonly LayerRecord[]) =>
  [...STAYING_TYPES, undefined].every((type) => {
    const looks = listSeen(before, type);
    return listSeen(now, type).every((look) => looks.some((old) => isEqual(old, look)));
  });

/**
 * Notes what the screens of a turn show at its press, or those screens and regions of them that it is about. The function
 * that it gives is called when the turn has come, and finds out whether they can be switched and still show that, apart
 * from what the operator's own earlier presses and edits have changed. Not every press means what the page shows.
 */
export function noteLook(turn: Turn, guids = turn.guids, regions = REGIONS) {
  const pressedAtMs = performance.now();
  const isMeant = ({ layerIdObj: { screenGuid, sceneType } }: LayerRecord) =>
    guids.includes(screenGuid) && regions.includes(sceneType);
  const listLayers = () => useEditorStore.getState().layerList.filter(isMeant);
  // What the page has drawn ahead stands elsewhere in the list than what it reads.
  const readLook = () =>
    listLayers()
      .toSorted((one, other) => one.layerId - other.layerId)
      .map((layer) => [
        toVisible(layer, 'another console'),
        findLiveSources(layer, readDeviceLiveBkgSourceList(layer.sn)),
        findCrop(layer, readDeviceInterfaceList(layer.sn)),
      ]);
  const atPress = readLook();
  /** Lists the screens that are still meant. A load before the turn may have chosen others. */
  const listMeant = () => guids.filter((guid) => turn.guids.includes(guid));
  /** Whether others have left another look than that of the press. After an earlier switch nobody has seen it. */
  const isOther = () =>
    haveOthersChanged(regionsOf(listMeant(), regions), pressedAtMs) &&
    (turn.ahead.length > 0 || !isEqual(atPress, readLook()));
  const settled = layerEditsSettled(devicesOf(findScreens(guids)), guids);
  /** Lists the sections of a device that the look depends on. */
  const listSections = (sn: string) =>
    listLayers().some((layer) => layer.sn === sn && showsLiveBkg(layer))
      ? [Key.layerList, Key.liveBkgSourceList]
      : [Key.layerList];

  return async (meansPage = true): Promise<string | undefined> => {
    const screens = findScreens(listMeant());
    const areSettled = await settled;
    await Promise.all(devicesOf(screens).flatMap((sn) => listSections(sn).map((key) => readBeforeAir([sn], key))));
    return (
      say('switching-edits-unanswered', !areSettled) ??
      say('switching-look-changed', meansPage && isOther()) ??
      findReadinessObstacle(screens) ??
      findUnseenObstacle(screens, listSections)
    );
  };
}
