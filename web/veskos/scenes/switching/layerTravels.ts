// Layers with key frames do not fade when they go on air: they travel there from the window of their partner, the layer
// with the same number that is on air before.
import { toast } from '../../../kit/toast/toast';
import { isKeyframeDisabled } from '../../device/capabilities/layerFeatures';
import { AssessResultCode, RegionFlag } from '../../foundation/enums/deviceData';
import { LayerKeyFrameSpeed, WHOLE_EFFECT } from '../../foundation/enums/layer';
import { formatMessage } from '../../foundation/messages/lookup';
import { readDeviceScreenList, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { LayerRecord } from '../../foundation/types/layer';
import { type AssessRequest, toAssessResult } from '../../layers/assess/assessResult';
import { runLayerAssess } from '../../layers/assess/context/askPlugin';
import { assessKeyframe } from '../../layers/assess/keyFrames/assessKeyframe';
import type { KeyframeAssessRequest } from '../../layers/assess/keyFrames/keyframeCandidates';
import {
  getCutFillPairLayers,
  hasStaticSource,
  indexLayersById,
  resolveCutFillLayer,
} from '../../layers/assess/layerReading';
import type { EditorLayer } from '../../layers/editorTypes';
import type { LayerTravel } from './transitions';

export interface TravelPlan {
  travels: readonly LayerTravel[];
  /** The numbers of the layers that fade because their device lacks the resources. */
  lackingSerials: readonly number[];
}

interface TakeInput extends Pick<KeyframeAssessRequest, 'sn' | 'mode'> {
  pvwLayers: readonly LayerRecord[];
  pgmLayers: readonly LayerRecord[];
}

const { PGM, PVW } = RegionFlag;

/** What is asked about one device to find out whether a take fits it. The screens are those that it switches. */
export function buildTakeAssessInput(
  sn: string,
  guids: readonly string[],
  currentLayerList: readonly EditorLayer[],
): TakeInput {
  const listLayers = (region: RegionFlag) =>
    currentLayerList.filter(
      (layer) =>
        layer.sn === sn && layer.layerIdObj.sceneType === region && guids.includes(layer.layerIdObj.screenGuid),
    );
  return { sn, mode: 'take', pvwLayers: listLayers(PVW), pgmLayers: listLayers(PGM) };
}

const NOTHING_LACKS = toAssessResult({ code: AssessResultCode.success, data: [] });

/** Finds the layers of one device that travel. Where no plug-in can judge, all pairs do. */
export async function planTravels(input: TakeInput): Promise<TravelPlan> {
  const { sn, pvwLayers, pgmLayers } = input;
  let isJudged = true;
  const judge = async (request: AssessRequest) => {
    const result = await runLayerAssess(request);
    isJudged &&= result.code === AssessResultCode.success;
    return result;
  };
  const isLayerSupportKeyframe: KeyframeAssessRequest['isLayerSupportKeyframe'] = ({ layerIdObj }) =>
    !isKeyframeDisabled(sn) && readDeviceXml(sn)?.layer(layerIdObj?.type)?.child('KeyFrame')?.supports();
  const request = { ...input, screenList: readDeviceScreenList(sn), isLayerSupportKeyframe };
  let outcome = await assessKeyframe({ ...request, assessLayer: judge });
  if (!isJudged) outcome = await assessKeyframe({ ...request, assessLayer: async () => NOTHING_LACKS });

  const coming = indexLayersById(pvwLayers);
  const going = indexLayersById(pgmLayers);
  const travels = outcome.passLayers.flatMap(({ layerId }) => {
    const to = coming.get(layerId ?? Number.NaN);
    const partner = to && going.get(outcome.matchedPvwToPgmLayerMap[to.layerId] ?? Number.NaN);
    if (!to || !partner) return [];
    const from = resolveCutFillLayer(partner, going);
    const [cutTo, cutFrom] = [coming.get(to.cutId), going.get(from.cutId)];
    const travel = toTravel(sn, from, to, to);
    return cutTo && cutFrom ? [travel, toTravel(sn, cutFrom, cutTo, to)] : [travel];
  });
  // A layer that shows nothing, or a still picture, cannot travel either, but its device lacks nothing.
  const isStill = (layer: LayerRecord | undefined) =>
    layer !== undefined && getCutFillPairLayers(layer, coming).some(hasStaticSource);
  const lacking = outcome.notResourceLayers.filter(({ layerId }) => !isStill(coming.get(layerId ?? Number.NaN)));
  return { travels, lackingSerials: lacking.flatMap(({ serial }) => serial ?? []) };
}

/** Describes how a layer travels. A cut layer travels as its fill layer does. */
function toTravel(sn: string, from: LayerRecord, to: LayerRecord, { layerIdObj, keyFrame }: LayerRecord): LayerTravel {
  const description = readDeviceXml(sn)?.layer(layerIdObj.type)?.child('KeyFrame');
  const shareOf = (time: number, name: string) => time / (description?.number(`${name}.Coefficient`) || WHOLE_EFFECT);
  return {
    sn,
    fromId: from.layerId,
    toId: to.layerId,
    from: from.window,
    to: to.window,
    delay: shareOf(keyFrame.startTime, 'StartTime'),
    duration: shareOf(keyFrame.animationTime, 'AnimationTime'),
    isEased: keyFrame.speedType === LayerKeyFrameSpeed.eased,
  };
}

/**
 * Tells the operator which layers fade because their device cannot let them travel. The switch goes on all the same.
 */
export function tellLackingTravels(plans: readonly TravelPlan[]): void {
  const serials = new Set(plans.flatMap(({ lackingSerials }) => lackingSerials));
  if (serials.size === 0) return;
  const layerSerial = [...serials].sort((a, b) => a - b).join(', ');
  toast.warning(formatMessage({ id: 'layer-key-frame-resources-over' }, { layerSerial }));
}
