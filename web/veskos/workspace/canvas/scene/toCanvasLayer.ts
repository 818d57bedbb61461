import { getBoundingRect } from '../../../../common/geometry/rectangles';
import { keepIfEqual } from '../../../../common/isEqual';
import { coversWindow, getDrawingOrder, lacksResources } from '../../../device/layerRules/drawnLayers';
import { isBackgroundLayer } from '../../../device/layerRules/layerLookup';
import { getShownPart, getUnmasked } from '../../../device/layerRules/shownPicture';
import { findPictureUrl } from '../../../device/pictures/pictureAddress';
import { OnOff } from '../../../foundation/enums/screen';
import { LayerSourceType } from '../../../foundation/enums/source';
import { readDeviceXml } from '../../../foundation/stores/readDeviceSections';
import type { EditorLayer } from '../../../layers/editorTypes';
import { fitLiveBkgLayerToScreen } from '../../../layers/fitLiveBkgLayerToScreen';
import { getLayerMark } from '../../../layers/lookups/layerMark';
import { getLayerCutout, getThreeDSourceScale, isSourceBackupActive } from '../../../layers/lookups/layerPicture';
import { getShownSourceName, getSourceLabel } from '../../../layers/lookups/sourceLabel';
import { isLayerLost } from '../../../layers/lostSources';
import { isMultiviewerWindow } from '../../../layers/multiviewer/windowRules';
import { isTextOsdLayer } from '../../../layers/osd/isTextOsdLayer';
import { WHOLE } from '../paint/quads';
import { mapRect } from '../view/windowPlacement';
import type { CanvasCut, CanvasLayer, LayerContent, ScreenLook, UmdTitles } from './canvasScene';
import { toColourMatrix } from './colourMatrix';
import { findLiveBkgLook, toSourceContent } from './liveBkgLook';
import { osdTickAtom } from './osdTicks';
import { toCanvasTexts } from './toCanvasTexts';

const known = new WeakMap<EditorLayer, { facts: Facts; layer: CanvasLayer }>();

/** The facts besides its own record on which the look of a layer depends. */
type Facts = ReturnType<typeof readFacts>;

const readFacts = (record: EditorLayer, cut: EditorLayer | undefined, isScreenThreeD: boolean) => ({
  liveLook: findLiveBkgLook(record),
  isLost: isLayerLost(record),
  sourceLabel: getSourceLabel(record),
  isBackup: isSourceBackupActive(record),
  isOpaque: isPictureOpaque(record),
  cutout: getLayerCutout(record),
  cut,
  /** The place of the layer. A live background covers its screen, whose size changes without the record. */
  placed: fitLiveBkgLayerToScreen(record, record.layerIdObj.screenGuid, record.source?.general.sourceType).window,
  /** A clock goes on although its record stays the same, so the count of the moments is among the facts. */
  tick: isTextOsdLayer(record) ? osdTickAtom.get() : 0,
  ...getThreeDSourceScale(record, isScreenThreeD),
});

/**
 * Gives the layer as the canvas draws it. The same record gives the same object, until something else changes its look.
 */
export function toCanvasLayer(record: EditorLayer, cut?: EditorLayer, isScreenThreeD = false): CanvasLayer {
  const old = known.get(record);
  const facts = readFacts(record, cut, isScreenThreeD);
  facts.liveLook = keepIfEqual(old?.facts.liveLook, facts.liveLook);
  if (old && FACT_NAMES.every((name) => old.facts[name] === facts[name])) return old.layer;
  const layer = build(record, facts);
  known.set(record, { facts, layer });
  return layer;
}

/**
 * Whether the transparent places of a layer's picture hide what lies behind. Only a still picture on an ordinary layer
 * can be switched between the two, and only on some devices.
 */
function isPictureOpaque(layer: EditorLayer): boolean {
  const { sourceType, sourceId } = layer.source?.general ?? {};
  return (
    sourceType === LayerSourceType.BKG &&
    !isBackgroundLayer(layer) &&
    !layer.transparencySwitch &&
    Boolean(findPictureUrl(layer.sn, sourceId)) &&
    (readDeviceXml(layer.sn)?.layer(layer.layerIdObj.type)?.supports('Transparency') ?? false)
  );
}

const FACT_NAMES = [
  'liveLook',
  'isLost',
  'sourceLabel',
  'isBackup',
  'isOpaque',
  'cutout',
  'cut',
  'placed',
  'tick',
  'width',
  'height',
] as const satisfies (keyof Facts)[];

// Builds the layer from its record. A device leaves out the settings that a kind of layer does not have.
function build(record: EditorLayer, facts: Facts): CanvasLayer {
  const { liveLook, isLost, sourceLabel, isBackup, isOpaque, cutout, cut, placed, width, height } = facts;
  const { sn, layerId, layerIdObj, general, border, shadow, imageQuality } = record;
  const content = getContent(record, liveLook);
  const texts = content.kind === 'texts' ? content.texts : [];
  const window = texts.length > 0 ? getBoundingRect(texts.map((text) => text.window)) : placed;
  return {
    sn,
    layerId,
    type: layerIdObj.type,
    order: getDrawingOrder(record),
    window,
    unmasked: getUnmasked({ ...record, window }),
    content,
    part: mapRect({ from: WHOLE, to: { x: 0, y: 0, width, height } }, getShownPart(record)),
    isOpaque,
    opacity: (record.opacity ?? 100) / 100,
    colours: toColourMatrix({
      imageQuality,
      isMonochrome: general?.isMonochrome === OnOff.on,
      isInverse: general?.isInverse === OnOff.on,
    }),
    key: cutout?.enable === OnOff.on ? cutout : undefined,
    cut: cut && toCut(cut),
    border: border?.enable === OnOff.on ? border : undefined,
    shadow: shadow?.general.enable === OnOff.on ? shadow : undefined,
    label: {
      serial: getLayerMark(record),
      name: lacksResources(record) ? undefined : isMultiviewerWindow(record) ? '' : sourceLabel,
      isLocked: record.isLock === OnOff.on,
      isFrozen: general?.isFreeze === OnOff.on,
      isLost,
      isBackup,
      hasKeyFrames: record.keyFrame?.enable === OnOff.on,
      isThreeD: record.threeD?.enable === OnOff.on,
    },
    umd: isMultiviewerWindow(record) ? toUmdTitles(record) : undefined,
  };
}

const SCREEN_TITLES: Readonly<Partial<Record<LayerSourceType, string>>> = {
  [LayerSourceType.PGM]: 'PGM',
  [LayerSourceType.PVW]: 'PVW',
};
const DEFAULT_TITLE_COLOUR = '#fff';

/**
 * Gives the titles of a multiviewer window. A caption that the operator has given the window stands in place of the
 * source's name.
 */
function toUmdTitles(record: EditorLayer): UmdTitles {
  const { source, umd } = record;
  const left = SCREEN_TITLES[source.general.sourceType] ?? '';
  // The title of a screen on the left says already which of its regions is shown.
  const name = left ? getShownSourceName(record) : getSourceLabel(record);
  return {
    left,
    right: umd?.enable === OnOff.on && umd.text ? umd.text : name,
    colour: umd?.color ?? DEFAULT_TITLE_COLOUR,
    isBlack: false,
    isFrozen: false,
  };
}

function toCut(cut: EditorLayer): CanvasCut {
  const { sourceId, sourceType } = cut.source.general;
  return {
    curve: cut.cutFill.curve,
    relative: cut.cutFill.relative,
    source: { sourceId, sourceType },
    part: getShownPart(cut),
    isInverse: cut.general.isInverse === OnOff.on,
  };
}

function getContent(record: EditorLayer, look: ScreenLook | undefined): LayerContent {
  const { general, colorInfo } = record.source ?? {};
  if (!general || lacksResources(record)) return { kind: 'none' };
  const { sourceType, sourceId } = general;
  if (sourceType === LayerSourceType.textOSD) return { kind: 'texts', texts: toCanvasTexts(record) };
  if (!coversWindow(record)) return { kind: 'none' };
  if (sourceType === LayerSourceType.solidColorBKG && colorInfo) return { kind: 'colour', colour: colorInfo };
  if (sourceType === LayerSourceType.liveBKG) return { kind: 'live', look };
  return toSourceContent({ sourceType, sourceId });
}
