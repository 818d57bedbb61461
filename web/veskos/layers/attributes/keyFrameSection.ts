// The section for key frames. With them, a layer travels on a take from its window on air to the one in the preview.
// The device keeps both times as shares of the effect time, and the operator reads seconds.

import type { Unit } from '../../../kit/form/section';
import { sendOnce } from '../../api/changes/confirmChange';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { putLayersKeyFrame, putLayersKeyFramePlay } from '../../api/endpoints/layers';
import { atEnd } from '../../api/stores/owners';
import { isKeyframeDisabled } from '../../device/capabilities/layerFeatures';
import { findLayer } from '../../device/layerRules/layerLookup';
import { layerDisplayNumber } from '../../device/layerRules/layerNumber';
import { groupByDevice } from '../../device/layerRules/layersByDevice';
import { isVirtualDevice } from '../../device/project/projectMembers';
import { describeLayer, section } from '../../device/settings/section';
import { isPictureSource } from '../../device/sources/sourceKinds';
import { DeviceWorkMode } from '../../foundation/enums/device';
import { LayerKeyFrameSpeed, WHOLE_EFFECT } from '../../foundation/enums/layer';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { formatMessage } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { LayerKeyFrame } from '../../foundation/types/layer';
import { layerEditsSettled } from '../actions/editsUnderWay';
import { isInTheWay } from '../actions/isInTheWay';
import { findReferredLayer, refTo } from '../actions/layerRefs';
import type { EditorLayer } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';
import { findLayerObstacle } from '../lookups/editLock';
import { layerSetting } from './layerSetting';

const SPLICER_EFFECT_MS = 10_000;
const SHORTEST_S = 0.1;

const toTenths = (seconds: number) => Math.round(seconds * 10) / 10;

const describeKeyFrame = (layer: EditorLayer) => describeLayer(layer, 'KeyFrame');

function readScale(layer: EditorLayer) {
  const isSplicer = readDeviceBaseInfo(layer.sn)?.mode?.workMode === DeviceWorkMode.splicer;
  const effectMs = isSplicer ? SPLICER_EFFECT_MS : useEditorStore.getState().switchEffect.time;
  return { effectMs, whole: describeKeyFrame(layer)?.number('StartTime.Coefficient') ?? WHOLE_EFFECT };
}

type Scale = ReturnType<typeof readScale>;

const toUnits = (seconds: number, { effectMs, whole }: Scale) =>
  Math.round((seconds * 1000 * whole) / (effectMs || 100));
const toSeconds = (units: number, { effectMs, whole }: Scale) => toTenths(((units / whole) * effectMs) / 1000);

/** Gives the times as they are shown. They never reach beyond the effect, whose time may have been shortened since. */
export function getShownTimes({ startTime, animationTime }: LayerKeyFrame, scale: Scale) {
  const { effectMs, whole } = scale;
  const [delay, duration] = [toSeconds(startTime, scale), toSeconds(animationTime, scale)];
  if (effectMs === 100 && animationTime !== whole) return { delay: 0, duration: toSeconds(whole, scale) };
  if (duration < SHORTEST_S) {
    const isTooLate = toTenths(delay + SHORTEST_S) > toTenths(effectMs / 1000);
    return { delay: isTooLate ? Math.max(toTenths(delay - SHORTEST_S), 0) : delay, duration: SHORTEST_S };
  }
  if (delay + duration > effectMs / 1000) return { delay: Math.max(toTenths(effectMs / 1000 - duration), 0), duration };
  return { delay, duration };
}

/**
 * Gives the times of a layer. One that has never had key frames comes without any, and gets those of the description:
 * in no time it would jump on air.
 */
function getTimes(keyFrame: LayerKeyFrame, layer: EditorLayer): LayerKeyFrame {
  if (keyFrame.animationTime) return keyFrame;
  const { startTime, animationTime } = resetKeyFrame(keyFrame, layer);
  return { ...keyFrame, startTime: keyFrame.startTime || startTime, animationTime };
}

const getLayerTimes = (keyFrame: LayerKeyFrame, layer: EditorLayer) =>
  getShownTimes(getTimes(keyFrame, layer), readScale(layer));

/**
 * Sends the times as they are shown. A time that the shortened effect has made too short to be seen would else stay so,
 * and the layer would jump on air.
 */
function withShownTimes(keyFrame: LayerKeyFrame, layer: EditorLayer): LayerKeyFrame {
  const scale = readScale(layer);
  const { delay, duration } = getLayerTimes(keyFrame, layer);
  const animationTime = Math.min(toUnits(duration, scale), scale.whole);
  return { ...keyFrame, startTime: Math.min(toUnits(delay, scale), scale.whole - animationTime), animationTime };
}

const seconds: Unit<EditorLayer> = {
  toShown: (units, layer) => toSeconds(units, readScale(layer)),
  toStored: (shown, layer) => toUnits(shown, readScale(layer)),
  get suffix() {
    return formatMessage({ id: 'switch-effect-time-unit' });
  },
  step: 0.1,
};

/** Gives the longest that one of the times may be, while the other one stays. */
function getMost(keyFrame: LayerKeyFrame, layer: EditorLayer, other: 'delay' | 'duration'): number {
  const scale = readScale(layer);
  const effect = toTenths(scale.effectMs / 1000) || SPLICER_EFFECT_MS / 1000;
  return toUnits(toTenths(effect - getLayerTimes(keyFrame, layer)[other]), scale);
}

export const keyFrameSetting = layerSetting('keyFrame', {
  send: putLayersKeyFrame,
  tag: DeviceReportTag.layerKeyFrameTag,
});

const SPEEDS = [
  { value: LayerKeyFrameSpeed.linear, labelId: 'layer-keyframe-linear' },
  { value: LayerKeyFrameSpeed.eased, labelId: 'layer-keyframe-eased' },
] as const;

export const keyFrameSection = section({
  titleId: 'layer-attr-keyframe',
  setting: keyFrameSetting,
  feature: describeKeyFrame,
  switchPath: 'enable',
  completeSwitch: withShownTimes,
  fields: [
    {
      kind: 'select',
      path: 'speedType',
      labelId: 'layer-keyframe-speed',
      feature: 'SpeedType',
      complete: withShownTimes,
      options: () => SPEEDS,
      showsFirst: true,
    },
    {
      kind: 'slider',
      path: 'startTime',
      labelId: 'layer-keyframe-delay',
      feature: 'StartTime',
      unit: seconds,
      range: (keyFrame, layer) => ({ min: 0, max: getMost(keyFrame, layer, 'duration') }),
      standIn: (keyFrame, layer) => getLayerTimes(keyFrame, layer).delay,
      complete: withShownTimes,
      showsFirst: true,
    },
    {
      kind: 'slider',
      path: 'animationTime',
      labelId: 'layer-keyframe-duration',
      feature: 'AnimationTime',
      unit: seconds,
      range: (keyFrame, layer) => ({
        min: toUnits(SHORTEST_S, readScale(layer)),
        max: getMost(keyFrame, layer, 'delay'),
      }),
      standIn: (keyFrame, layer) => getLayerTimes(keyFrame, layer).duration,
      complete: withShownTimes,
      showsFirst: true,
    },
  ],
});

/** Gives the key frames that the description calls the default. They are off. */
export function resetKeyFrame(current: LayerKeyFrame, layer: EditorLayer): LayerKeyFrame {
  const read = (name: string) => describeKeyFrame(layer)?.number(`${name}.Value`);
  return {
    enable: OnOff.off,
    speedType: read('SpeedType') ?? current.speedType,
    startTime: read('StartTime') ?? current.startTime,
    animationTime: read('AnimationTime') ?? current.animationTime,
  };
}

/** Puts the layer with the lowest number first. What it has is shown for all. */
export const orderKeyFrameLayers = (layers: readonly EditorLayer[]) =>
  layers.toSorted((a, b) => layerDisplayNumber(a, readDeviceXml(a.sn)) - layerDisplayNumber(b, readDeviceXml(b.sn)));

/** A still picture cannot travel, and neither can a layer whose shape is one. */
export function canLayerKeyFrame(layer: EditorLayer): boolean {
  const cut = layer.cutFill.enable
    ? findLayer(useEditorStore.getState().layerList, { sn: layer.sn, layerId: layer.cutId })
    : undefined;
  const hasStill = [layer, cut].some((one) => isPictureSource(one?.source.general.sourceType));
  return !hasStill && !isKeyframeDisabled(layer.sn);
}

/** The timers for the ends of the previews that devices are playing, by serial number. */
const endTimers = new Map<string, ReturnType<typeof setTimeout>>();

function setKeyFraming(sn: string, isKeyFraming: boolean): void {
  clearTimeout(endTimers.get(sn));
  endTimers.delete(sn);
  const { keyFrameList, setKeyFrameList } = useEditorStore.getState();
  const others = keyFrameList.filter((other) => other !== sn);
  setKeyFrameList(isKeyFraming ? [...others, sn] : others);
}

/** Plays the key frames of these layers on their devices. Until that ends, nothing on these devices can be edited. */
export async function previewKeyFrames(layers: readonly EditorLayer[]): Promise<void> {
  if (layers.some(({ sn }) => isVirtualDevice(sn))) return void isInTheWay('virtualDevice-previewKeyFrame-tip');
  if (isInTheWay(layers.map(findLayerObstacle).find(Boolean))) return;
  await Promise.all(groupByDevice(layers).map(([sn, own]) => previewOn(sn, own)));
}

async function previewOn(sn: string, layers: readonly EditorLayer[]): Promise<void> {
  const refs = layers.map(refTo);
  // The device plays the times that it has, so the last edits go first. They end before new ones are kept off.
  const settled = layerEditsSettled([sn]);
  setKeyFraming(sn, true);
  await settled;
  const end = () => setKeyFraming(sn, false);
  const left = refs.flatMap((ref) => findReferredLayer(ref) ?? []);
  const [first] = left;
  if (!first) return end();
  const body = left.map(({ layerId }) => ({ layerId }));
  const failure = await sendOnce(putLayersKeyFramePlay(body, { sn }));
  // The project has been closed meanwhile.
  if (!useEditorStore.getState().keyFrameList.includes(sn)) return;
  if (failure) tellRefusal(sn, failure);
  // Without an answer the device may be playing all the same.
  if (!failure || failure.isInDoubt) endTimers.set(sn, setTimeout(end, readScale(first).effectMs));
  else end();
}

// A preview on a device that has left its project must not hold up the next one.
atEnd('device', (sn) => setKeyFraming(sn, false));
