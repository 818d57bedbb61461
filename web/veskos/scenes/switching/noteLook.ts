import { isEqual } from '../../../common/isEqual';
import { deviceManager } from '../../device/core/DeviceManager';
import { lacksResources } from '../../device/layerRules/drawnLayers';
import type { ReportCause } from '../../device/reports/NewestValues';
import { deviceReportBus, findReportUnderWay } from '../../device/reports/reportBus';
import { readBeforeAir } from '../../device/reread/readBeforeAir';
import { getChosenSource } from '../../device/sources/layerSource';
import { LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceLayerList, readDeviceLiveBkgSourceList } from '../../foundation/stores/readDeviceSections';
import type { LayerRecord, SourceReference } from '../../foundation/types/layer';
import type { LiveBkgItem } from '../../foundation/types/source';
import { stopAll } from '../../foundation/utils/stopAll';
import { layerEditsSettled } from '../../layers/actions/editsUnderWay';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import { isChangingLiveBkg } from '../../layers/liveBkg/saveLiveBkg';
import { findReadinessObstacle, findUnseenObstacle, say } from './switchObstacles';
import { devicesOf, findScreens } from './switchTargets';
import { listTurnsAhead, type Turn } from './Turn';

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

/** Puts layers in the order of their ids. What the page has drawn ahead stands elsewhere in the list than what it reads. */
const sortById = <Layer extends LayerRecord>(layers: readonly Layer[]) =>
  layers.toSorted((one, other) => one.layerId - other.layerId);

/** Lists what a region shows: what a switch may leave where it is, which has a type of its own, or all else. */
const listSeen = (layers: readonly LayerRecord[], region: RegionFlag, stayingType: LayerTypeBit | undefined) =>
  layers
    .filter(
      ({ layerIdObj: { sceneType, type } }) =>
        sceneType === region && STAYING_TYPES.find((staying) => staying === type) === stayingType,
    )
    .toSorted((one, other) => one.zorder - other.zorder)
    .map(toPicture);

const showsLiveBkg = ({ source }: LayerRecord) => source.general.sourceType === LayerSourceType.liveBKG;

/** Finds what a layer shows whose source is one of these live backgrounds, since it only names that. */
export const findLiveSources = (layer: LayerRecord, liveBkgs: readonly LiveBkgItem[]) =>
  liveBkgs
    .find(({ id }) => showsLiveBkg(layer) && id === layer.source.general.sourceId)
    ?.sourceList.map(({ outputId, primary }) => ({ outputId, primary }));

const withLiveSources = (layer: EditorLayer) => ({
  ...layer,
  liveSources: findLiveSources(layer, readDeviceLiveBkgSourceList(layer.sn)),
});

/**
 * Whether a change on these screens that nobody claims can be the operator's own work, of which a report was lost or says
 * little. `isAtWork` says whether there is any.
 */
export const mayBeOwn = (guids: readonly string[], isAtWork: boolean) =>
  isAtWork && listTurnsAhead(findScreens(guids)).every(({ isOwn }) => isOwn);

/**
 * Lists the devices that have not followed an exchange of preview and programme which others have made. The next one
 * would bring the old picture back on those others.
 */
export function listLeftBehind(before: readonly EditorLayer[], now: readonly EditorLayer[]): string[] {
  const states = [...new Set(now.map(({ sn }) => sn))].map((sn) => {
    const [was = [], is] = [before, now].map((layers) => {
      const own = layers.filter((layer) => layer.sn === sn);
      return REGIONS.map((region) => listSeen(own, region, undefined));
    });
    return { sn, isSame: isEqual(is, was), isExchanged: isEqual(is, was.toReversed()) };
  });
  return states.some(({ isSame, isExchanged }) => isExchanged && !isSame)
    ? states.flatMap(({ sn, isSame, isExchanged }) => (isSame && !isExchanged ? sn : []))
    : [];
}

/** Whether the regions of a screen have only changed or copied their looks, as after a cut, a match or a take. */
const isExchange = (before: readonly LayerRecord[], now: readonly LayerRecord[]) =>
  [...STAYING_TYPES, undefined].every((type) => {
    const looks = REGIONS.map((region) => listSeen(before, region, type));
    return REGIONS.every((region) => looks.some((look) => isEqual(look, listSeen(now, region, type))));
  });

/**
 * Notes what the screens of a turn show at its press, or those screens and regions of them that it is about. The function
 * that it gives is called when the turn has come, and finds out whether they can be switched and still show that, apart
 * from what the operator's own earlier presses and edits have changed. Not every press means what the page shows. Where the
 * function is not needed after all, its `stop` ends the watch.
 */
export function noteLook({ guids: held, ahead, outcome }: Turn, guids = held, regions = REGIONS) {
  const isMeant = ({ layerIdObj }: LayerRecord) => regions.includes(layerIdObj.sceneType);
  const isHeld = ({ layerIdObj }: LayerRecord) => guids.includes(layerIdObj.screenGuid);
  const read = () => sortById(useEditorStore.getState().layerList.filter(isHeld)).map(withLiveSources);
  function hasChanged(before: readonly LayerRecord[], now: readonly LayerRecord[], by?: ReportCause['by']): boolean {
    const [old, current] = [before, now].map((layers) =>
      sortById(layers.filter(isMeant)).map((layer) => toVisible(layer, by)),
    );
    return !isEqual(old, current);
  }
  const atPress = read();
  /** Lists the sections of a device that the look depends on. */
  const listSections = (sn: string) =>
    atPress.some((layer) => layer.sn === sn && showsLiveBkg(layer))
      ? [Key.layerList, Key.liveBkgSourceList]
      : [Key.layerList];
  const settled = layerEditsSettled(devicesOf(findScreens(guids)), guids);
  let isSettled = false;
  void settled.then(() => {
    isSettled = true;
  });
  /** Whether such a change comes of what was pressed before. What a load brings is not known here. */
  function isExpected(before: readonly LayerRecord[], now: readonly LayerRecord[]): boolean {
    const running = ahead.filter(({ isOver }) => !isOver);
    if (!isSettled || running.length === 0 || running.some(({ kind }) => kind === ScreenLoadingType.load)) return true;
    const isOn = (guid: string) => (layer: LayerRecord) => layer.layerIdObj.screenGuid === guid;
    return guids.every((guid) => isExchange(before.filter(isOn(guid)), now.filter(isOn(guid))));
  }
  const mayBeMine = () => mayBeOwn(guids, !isSettled || ahead.some((turn) => turn.isOwn && !turn.isOver));

  let last = atPress;
  let isTouched = false;
  /** Whether an earlier press has worked on what somebody else had changed, and so has led to what nobody meant. */
  let isAstray = false;
  function compare(
    before: readonly LayerRecord[],
    now: readonly LayerRecord[],
    isClaimed: boolean,
    by?: ReportCause['by'],
  ): void {
    if (!hasChanged(before, now, by)) return;
    if (isClaimed && isExpected(before, now)) isAstray ||= isTouched;
    else isTouched = true;
  }
  const stopWatching = stopAll(
    deviceManager.watchSection(Key.layerList, (sn) => {
      const before = last.filter((layer) => layer.sn === sn);
      last = read();
      const { by = 'a request', tag } = findReportUnderWay() ?? {};
      const isOwn = by === 'this console';
      if (by === 'a request' || (isOwn && tag !== Tag.layerListTag)) return;
      const now = last.filter((layer) => layer.sn === sn);
      compare(before, now, isOwn || (by !== 'another console' && mayBeMine()), by);
    }),
    deviceManager.watchSection(Key.liveBkgSourceList, () => {
      const before = last;
      last = read();
      const by = findReportUnderWay()?.by;
      const isOwn = last.every(
        ({ sn, source, liveSources }, at) =>
          isEqual(liveSources, before[at]?.liveSources) || isChangingLiveBkg(sn, source.general.sourceId),
      );
      compare(before, last, by !== 'another console' && isOwn && mayBeMine(), by);
    }),
    deviceReportBus.on('layers-corrected', ({ sn, shownLayers }) =>
      compare(shownLayers.filter(isHeld), readDeviceLayerList(sn).filter(isHeld), mayBeMine()),
    ),
  );
  void outcome.then(stopWatching);

  async function findObstacle(meansPage = true): Promise<string | undefined> {
    const screens = findScreens(guids);
    const areSettled = await settled;
    await Promise.all(devicesOf(screens).flatMap((sn) => listSections(sn).map((key) => readBeforeAir([sn], key))));
    stopWatching();
    const isOther = isAstray || (isTouched && hasChanged(atPress, read(), 'another console'));
    return (
      say('switching-edits-unanswered', !areSettled) ??
      say('switching-look-changed', meansPage && isOther) ??
      findReadinessObstacle(screens) ??
      findUnseenObstacle(screens, listSections)
    );
  }
  return Object.assign(findObstacle, { stop: stopWatching });
}
