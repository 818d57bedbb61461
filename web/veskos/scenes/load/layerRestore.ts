// What a device will hold after a load, worked out from the preset's layers. Its reports have the last word.

import { getScreenLayers, isBackgroundLayer } from '../../device/layerRules/layerLookup';
import { listPresetParams } from '../../device/presets/paramTree';
import type { SceneInfo } from '../../device/presets/presetList';
import { findSourceName } from '../../device/sources/sourceName';
import type { Description } from '../../device/utils/xml/readers';
import { LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { keepUnheldParams } from '../../foundation/enums/presetParams';
import { PresetLoadType } from '../../foundation/enums/presets';
import { LayerSourceType } from '../../foundation/enums/source';
import { listStayingOsd } from '../../foundation/enums/stayingOsd';
import { businessLogger, logger } from '../../foundation/logging/logger';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { LayerRecord, LayerSource, SourceReference } from '../../foundation/types/layer';
import type { OsdTemplate } from '../../foundation/types/osd';
import type { PictureRecord } from '../../foundation/types/picture';
import type { PresetDetail } from '../../foundation/types/preset';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import type { LiveBkgItem } from '../../foundation/types/source';
import type { Layers } from '../../layers/changeLayers';
import { placeTemplate } from '../../layers/osd/osdTemplate';
import { listDetailLayers, PVW_BIT, SCREEN_ID_STEP } from '../list/presetLook';

export interface RestoreContext {
  sn?: string;
  osdTemplateList?: readonly OsdTemplate[];
  pictureList?: readonly Pick<PictureRecord, 'pictureId' | 'process' | 'general'>[];
  liveBkgSourceList?: readonly LiveBkgItem[];
  layerList: Layers;
  screenList: readonly DeviceScreenInfo[];
  interfaceList: readonly InterfaceRecord[];
  xml?: Description;
}

/** The whole content of one region of a screen. */
export interface RegionContent {
  guid: string;
  layers: Layers;
}

const numberOf = ({ layerId }: LayerRecord) => layerId % PVW_BIT;

/**
 * Gives what the screens will show after a load. That is nothing while the preset's layers have not been read, or the
 * device has not loaded one of its pictures.
 */
export function restoreLayersFromPresetCache(
  { detail, loadType }: Pick<SceneInfo, 'detail' | 'loadType'>,
  region: RegionFlag,
  device: RestoreContext,
): RegionContent[] {
  if (!detail) return [];
  try {
    return restoreRegions(detail, loadType, region, device);
  } catch (error) {
    if (!(error instanceof PictureLoadingError)) throw error;
    logger.error(error.message);
    return [];
  }
}

class PictureLoadingError extends Error {}

function restoreRegions(
  detail: PresetDetail,
  loadType: PresetLoadType | undefined,
  region: RegionFlag,
  device: RestoreContext,
): RegionContent[] {
  const { layerList, screenList } = device;
  const { params = [] } = detail;
  const isRelative = loadType === PresetLoadType.relative;
  const offered = params.length > 0 ? listPresetParams(device.xml) : [];
  return detail.screens.flatMap((saved) => {
    const screen = screenList.find(({ screenId }) => screenId === Number(saved.screenId));
    if (!screen) return [];
    const shown = getScreenLayers(screen.guid, layerList, [region]);
    const { dx, dy } = getPresetScreenOffset(saved, screen);
    const moved = listDetailLayers(detail, screen.screenId).map((layer) => ({
      ...layer,
      window: { ...layer.window, x: layer.window.x + dx, y: layer.window.y + dy },
    }));
    const coming = pairCutAndFill(keepUnheldParams(moved, shown, params, offered));
    // A cut layer has the serial of its fill layer, so the two stay or go together.
    const kept = shown.filter(
      (layer) =>
        isRelative &&
        layer.layerIdObj.type !== LayerTypeBit.osd &&
        !coming.some(({ serial }) => serial === layer.serial),
    );
    const staying = isRelative || region === RegionFlag.PGM ? listStayingOsd(shown, coming) : [];
    const numbers = dealNumbers(coming, kept);
    const toId = (layerId: number) => {
      const number = numbers.get(layerId);
      return number === undefined
        ? 0
        : screen.screenId * SCREEN_ID_STEP + (region === RegionFlag.PVW ? PVW_BIT : 0) + number;
    };
    const restored = coming
      .flatMap((layer) => {
        const { shouldRestore, osd } = restoreTextOsdForLayer(layer, screen, device);
        return shouldRestore ? { ...layer, osd } : [];
      })
      .map((layer) => ({
        ...layer,
        layerId: toId(layer.layerId),
        cutId: toId(layer.cutId),
        fillId: toId(layer.fillId),
        layerIdObj: {
          ...layer.layerIdObj,
          id: toId(layer.layerId) % PVW_BIT,
          sceneType: region,
          screenGuid: screen.guid,
        },
        window: isBackgroundLayer(layer) ? screen.mosaic.window : layer.window,
        source: resolveRestoredLayerSource(layer, device),
      }));
    return { guid: screen.guid, layers: [...kept, ...restored, ...staying] };
  });
}

const PICTURE_SOURCES = [LayerSourceType.BKG, LayerSourceType.Logo, LayerSourceType.pictureOSD];

/** A text comes back as its template is now. One whose template is gone stays away until the device says otherwise. */
function restoreTextOsdForLayer(
  { layerId, layerIdObj, source, osd }: LayerRecord,
  { mosaic }: DeviceScreenInfo,
  device: RestoreContext,
) {
  const { sourceId, sourceType } = source.general;
  const isOfTemplate = layerIdObj.type === LayerTypeBit.osd && sourceType === LayerSourceType.textOSD && sourceId > 0;
  if (!isOfTemplate) return { shouldRestore: true, osd };
  const template = device.osdTemplateList?.find(({ id }) => id === sourceId);
  if (template) return { shouldRestore: true, osd: placeTemplate(template, mosaic.window) };
  businessLogger.warn('[preset] text OSD template unavailable', { sn: device.sn, layerId, sourceId });
  return { shouldRestore: false };
}

/** The source may have got another name since the preset was saved. */
function resolveRestoredLayerSource(layer: LayerRecord, device: RestoreContext): LayerSource {
  const { general, primary = general } = layer.source;
  const identity = getLayerSourceIdentity(layer);
  const picture = PICTURE_SOURCES.includes(identity.sourceType)
    ? device.pictureList?.find(({ pictureId }) => pictureId === identity.sourceId)
    : undefined;
  if (picture?.process === 'unStart') {
    throw new PictureLoadingError(`[preset] picture source is still loading: ${identity.sourceId}`);
  }
  const sourceName = findSourceName(device, identity) ?? general.sourceName;
  return { ...layer.source, general: { ...general, sourceName }, primary };
}

/** Names what a layer shows. An OSD layer may name its picture among its OSD settings only. */
function getLayerSourceIdentity({ source: { general }, osd }: LayerRecord): SourceReference {
  const { sourceId, sourceType } = general;
  const pictureId = sourceType === LayerSourceType.pictureOSD && osd?.osdInfo.picture?.pictureId;
  return { sourceId: pictureId || sourceId, sourceType };
}

/** Makes each fill layer and its cut layer name each other. Older devices have saved only one side, or neither. */
function pairCutAndFill(layers: Layers): Layers {
  const usedCutIds = new Set<number>();
  const partners = new Map<number, Pick<LayerRecord, 'cutId' | 'fillId'>>();
  for (const fill of layers.filter(({ layerIdObj }) => layerIdObj.type === LayerTypeBit.fill)) {
    const cut = findCutLayerForFill(fill, layers, usedCutIds);
    if (!cut) continue;
    usedCutIds.add(cut.layerId);
    partners.set(fill.layerId, { cutId: cut.layerId, fillId: 0 });
    partners.set(cut.layerId, { cutId: 0, fillId: fill.layerId });
  }
  return layers.map((layer) => ({ ...layer, ...partners.get(layer.layerId) }));
}

function findCutLayerForFill(fill: LayerRecord, layers: Layers, usedCutIds: ReadonlySet<number>) {
  const free = layers.filter(
    ({ layerId, layerIdObj }) => layerIdObj.type === LayerTypeBit.cut && !usedCutIds.has(layerId),
  );
  return (
    free.find(({ layerId }) => layerId === fill.cutId) ??
    free.find(({ fillId, serial }) => fillId === fill.layerId || serial === fill.serial)
  );
}

/** The screen may have been moved since the preset was saved. Where it was is not known if the preset has no window. */
function getPresetScreenOffset({ window: saved }: PresetDetail['screens'][number], { mosaic }: DeviceScreenInfo) {
  const { x, y } = saved.width > 0 ? saved : mosaic.window;
  return { dx: mosaic.window.x - x, dy: mosaic.window.y - y };
}

/**
 * Gives each coming layer its new number, by the saved id. It keeps its number within the region, unless a layer that
 * stays has it.
 */
function dealNumbers(coming: Layers, kept: Layers): Map<number, number> {
  const staying = new Set(kept.map(numberOf));
  const taken = new Set([...staying, ...coming.map(numberOf)]);
  return new Map(
    coming.map((layer) => {
      let number = numberOf(layer);
      if (staying.has(number)) while (taken.has(number)) number++;
      taken.add(number);
      return [layer.layerId, number];
    }),
  );
}
