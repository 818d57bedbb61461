// The settings of cut and fill. A cut layer gives the picture of its fill layer a shape: the brightness of the cut,
// through a curve, is the opacity of the fill.

import { clamp } from '../../../common/clamp';
import type { FeatureElement } from '../../../kit/form/section';
import { toast } from '../../../kit/toast/toast';
import {
  putLayersCurve,
  putLayersCutFillSwitch,
  putLayersRelative,
  putLayersResetCut,
} from '../../api/endpoints/layers';
import { ownedBy } from '../../api/stores/owners';
import { findLayer } from '../../device/layerRules/layerLookup';
import { readAgain } from '../../device/reports/readReport';
import { parseResourceAssessReply } from '../../device/resources/resourceVerdict';
import { describeLayer, section } from '../../device/settings/section';
import { isPictureSourceOnKeyFrameLayer } from '../../device/sources/layerSource';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import type { OnOff } from '../../foundation/enums/screen';
import { LayerResourceState, LayerSourceType } from '../../foundation/enums/source';
import { formatMessage } from '../../foundation/messages/lookup';
import { createAtom } from '../../foundation/stores/atom';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { LayerCutFill, SourceReference } from '../../foundation/types/layer';
import { within } from '../../foundation/utils/within';
import { EDIT_TIMEOUT_MS, isAffordable } from '../actions/editRequests';
import { endLayerGestures, untilGesturesSettled } from '../actions/editsUnderWay';
import { replaceLayerSource } from '../actions/replaceLayerSource';
import { assessCutFill } from '../assess/attributeAssessments';
import { isSwitchedOn } from '../assess/checkChangedLayers';
import { assessSources } from '../assess/layerQuestions';
import { passesAssessment } from '../assess/passesAssessment';
import type { EditorLayer } from '../editorTypes';
import { type LayerEdit, runLayerEdits } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import { isKeyed } from './keyingConflicts';
import { type LayerEntry, layerSetting, sendEach } from './layerSetting';
import { withDefaults } from './withDefaults';

type CutFillEntry = LayerEntry<'cutFill'>;

/**
 * A cut that covers the whole fill layer, with a straight curve. It stands in for what a description leaves out: a cut
 * without any size or brightness would take the fill layer off the screen.
 */
const WHOLE_CUT: Readonly<Record<string, number>> = {
  'Relative.X.Value': 0,
  'Relative.Y.Value': 0,
  'Relative.Width.Value': 100,
  'Relative.Height.Value': 100,
  'Curve.Start.X.Value': 0,
  'Curve.Start.Y.Value': 0,
  'Curve.End.X.Value': 255,
  'Curve.End.Y.Value': 255,
};

const readLayers = (sn: string) => useEditorStore.getState().layerList.filter((layer) => layer.sn === sn);

/** Gives what a device says of cut and fill. A device may say it of fill layers only, and mean the cut layers too. */
function describeCutFill(layer: EditorLayer): FeatureElement | undefined {
  const fill = layer.fillId ? findLayer(readLayers(layer.sn), { sn: layer.sn, layerId: layer.fillId }) : undefined;
  const description = describeLayer(layer, 'CutFill') ?? (fill && describeLayer(fill, 'CutFill'));
  return withDefaults(description, WHOLE_CUT);
}

/** The open dialog that says why a cut layer cannot take more capacity than its fill layer. */
export const cutCapacityDialogAtom = ownedBy('project', createAtom('cut-capacity-dialog', false));

const NO_CURVE: LayerCutFill['curve'] = { start: { x: 0, y: 0 }, end: { x: 0, y: 0 } };
const NO_PLACE: LayerCutFill['relative'] = { x: 0, y: 0, width: 0, height: 0 };

/**
 * Whether a device has sent one of these records. It leaves out what is zero, so one that it does not have is all
 * zeros.
 */
const isKnown = (...records: readonly object[]) => records.some((record) => Object.values(record).some(Boolean));

/** Gives the entry that switches a pair on or off. What the layer does not have yet comes from the description. */
export function buildCutFillBody(
  description: FeatureElement | undefined,
  enable: OnOff,
  current: Partial<Pick<LayerCutFill, 'curve' | 'relative'>> | undefined,
  layerId: number,
  sn: string,
) {
  const read = (path: string) => description?.number(`${path}.Value`) ?? WHOLE_CUT[`${path}.Value`] ?? 0;
  const readPoint = (name: string) => ({ x: read(`Curve.${name}.X`), y: read(`Curve.${name}.Y`) });
  const { curve = NO_CURVE, relative = NO_PLACE } = current ?? {};
  return {
    layerId,
    sn,
    cutFill: {
      enable,
      curve: isKnown(curve.start, curve.end) ? curve : { start: readPoint('Start'), end: readPoint('End') },
      relative: isKnown(relative)
        ? relative
        : {
            x: read('Relative.X'),
            y: read('Relative.Y'),
            width: read('Relative.Width'),
            height: read('Relative.Height'),
          },
    },
  };
}

async function fits(sn: string, { layerId, cutFill }: CutFillEntry): Promise<boolean> {
  const layers = readLayers(sn);
  const layer = findLayer(layers, { sn, layerId });
  if (!layer) return false;
  const reply = await assessCutFill({ layerId, sn, cutFill }, layers, { sn });
  const { resourceStatus } = parseResourceAssessReply(reply);
  // No dialog in the middle of a drag of the cut: there the notice on the screen says it.
  if (resourceStatus === LayerResourceState.isCutMoreThanFill && isSwitchedOn(cutFill, layer.cutFill)) {
    cutCapacityDialogAtom.set(true);
    return false;
  }
  return passesAssessment(reply, layer);
}

async function checkAll(sn: string, entries: readonly CutFillEntry[]): Promise<boolean> {
  for (const entry of entries) if (!(await fits(sn, entry))) return false;
  return true;
}

/**
 * Makes the entry that switches a pair. Its cut layer outlasts a switching off, and keeps the place and the curve that
 * it was given. The fill layer may not know of these.
 */
function toSwitchEntry(sn: string, { layerId, cutFill }: CutFillEntry) {
  const layers = readLayers(sn);
  const layer = findLayer(layers, { sn, layerId });
  const cut = layers.find((one) => one.fillId === layerId && one.layerId === layer?.cutId);
  return buildCutFillBody(layer && describeCutFill(layer), cutFill.enable, cut?.cutFill ?? cutFill, layerId, sn);
}

async function checkSwitch(sn: string, entries: readonly CutFillEntry[]): Promise<boolean> {
  const switchedOn = entries.map((entry) => toSwitchEntry(sn, entry)).filter(({ cutFill }) => cutFill.enable);
  const isInConflict = switchedOn.some(({ layerId }) => {
    const layer = findLayer(readLayers(sn), { sn, layerId });
    return layer && isKeyed(layer);
  });
  if (isInConflict) toast.warning(formatMessage({ id: 'backup-cutout-for-cut-fill-tip' }));
  return !isInConflict && checkAll(sn, switchedOn);
}

/**
 * The pair of fill and cut layer as a setting of the fill layer. When it is switched on, the device makes the cut
 * layer.
 */
export const cutFillSetting = layerSetting('cutFill', {
  check: checkSwitch,
  findObstacle: ({ source }) =>
    source.general.sourceType === LayerSourceType.empty ? 'layer-tool-no-source' : undefined,
  async send(entries, device) {
    const { sn } = device;
    const reply = await putLayersCutFillSwitch(
      entries.map((entry) => toSwitchEntry(sn, entry)),
      device,
    );
    readAgain(sn, DeviceStoreKey.layerList);
    return reply;
  },
});

/** The place of the cut layer as a setting, in per cent of the fill layer. */
export const cutPlaceSetting = layerSetting('cutFill', {
  tag: DeviceReportTag.layerCutFillTag,
  check: checkAll,
  send: sendEach(putLayersRelative, ({ layerId, cutFill: { relative } }) => ({ layerId, relative })),
});

export const cutCurveSetting = layerSetting('cutFill', {
  tag: DeviceReportTag.layerCutFillTag,
  send: sendEach(putLayersCurve, ({ layerId, cutFill: { curve } }) => ({ layerId, curve })),
});

const cutResetSetting = layerSetting('cutFill', {
  check: checkAll,
  send: sendEach(putLayersResetCut, ({ layerId, cutFill: { relative, curve } }) => ({ layerId, relative, curve })),
});

/** The header of the section, for fill layers. */
export const cutFillSection = section({
  titleId: 'layer-attr-cutfill',
  setting: cutFillSetting,
  feature: describeCutFill,
  switchPath: 'enable',
  fields: [],
});

const percent = () => ({ min: 0, max: 100 });

/** The section for the place of a cut layer within its fill layer. */
export const cutPlaceSection = section({
  titleId: 'cut-fill-position-title',
  setting: cutPlaceSetting,
  feature: describeCutFill,
  fields: [
    { kind: 'slider', path: 'relative.x', labelId: 'layer-cut-x', feature: 'Relative.X', range: percent },
    { kind: 'slider', path: 'relative.y', labelId: 'layer-cut-y', feature: 'Relative.Y', range: percent },
    {
      kind: 'slider',
      path: 'relative.width',
      labelId: 'edit-layer-attr-layer-width',
      feature: 'Relative.Width',
      range: percent,
    },
    {
      kind: 'slider',
      path: 'relative.height',
      labelId: 'edit-layer-attr-layer-height',
      feature: 'Relative.Height',
      range: percent,
    },
  ],
});

/** Gives the whole fill layer back to the cut, with a straight curve. */
function resetCut(cutFill: LayerCutFill, cut: EditorLayer): LayerCutFill {
  const fresh = buildCutFillBody(describeCutFill(cut), cutFill.enable, undefined, cut.layerId, cut.sn).cutFill;
  return { ...cutFill, ...fresh };
}

/**
 * Resets the cut. A move that was made just before must not arrive after the reset, and undo it on air. A take that
 * follows waits for the reset.
 */
export function resetCutLayer(cut: EditorLayer): Promise<boolean> {
  endLayerGestures([cut.sn]);
  const moved = untilGesturesSettled(cut.sn);
  const reset = cutResetSetting.toEdit([cut], resetCut);
  const resetAfterMoves: LayerEdit = async () => {
    await within(EDIT_TIMEOUT_MS, moved);
    return reset();
  };
  return runLayerEdits([cut], [resetAfterMoves]);
}

/** Turns the shape inside out: what was opaque becomes transparent. */
export const invertCurve = ({ curve: { start, end }, ...cutFill }: LayerCutFill): LayerCutFill => ({
  ...cutFill,
  curve: { start: { ...start, y: end.y }, end: { ...end, y: start.y } },
});

const MOST_LEVEL = 255;

/** Moves one end of the curve. The start stays left of the end. */
export function moveCurvePoint(cutFill: LayerCutFill, name: 'start' | 'end', x: number, y: number): LayerCutFill {
  const { start, end } = cutFill.curve;
  const [least, most] = name === 'start' ? [0, end.x - 1] : [start.x + 1, MOST_LEVEL];
  const point = { x: clamp(Math.round(x), least, most), y: clamp(Math.round(y), 0, MOST_LEVEL) };
  return { ...cutFill, curve: { ...cutFill.curve, [name]: point } };
}

/**
 * Gives a cut layer another source. A still picture costs the fill layer its key frames, which the operator is told: the
 * settings of these vanish.
 */
export async function setCutLayerSource(
  { sn, layerId, fillId, source: old }: EditorLayer,
  { sourceId, sourceType }: SourceReference,
): Promise<boolean> {
  const source = { general: { sourceId, sourceType } };
  const fill = findLayer(readLayers(sn), { sn, layerId: fillId });
  const isStill = isPictureSourceOnKeyFrameLayer({ source }, { source: old, keyFrame: fill?.keyFrame });
  const passes = async () => {
    const cut = findLayer(readLayers(sn), { sn, layerId });
    const reply = cut && (await assessSources([{ layerId, sn, source }], { sn }));
    return Boolean(cut && reply && isAffordable(reply, cut));
  };
  const isDone = await replaceLayerSource({ sn, id: layerId }, source.general, { passes });
  if (isDone && isStill) toast.warning(formatMessage({ id: 'layer-key-frame-static-replace-tip' }));
  return isDone;
}
