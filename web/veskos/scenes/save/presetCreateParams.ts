// The item that one device gets when a preset is saved. The device itself copies the layers.
import type { Body } from '../../api/contract/index';
import { isInputParam, listPresetParams } from '../../device/presets/paramTree';
import { isSplicing } from '../../device/presets/presetRequests';
import type { Description } from '../../device/utils/xml/readers';
import { DeviceType, DeviceWorkMode } from '../../foundation/enums/device';
import { LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { PresetLoadType, SceneDisplayType, SwitchEffectType } from '../../foundation/enums/presets';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { DeviceSnapshot } from '../../foundation/stores/readDeviceSections';
import type { LayerRecord, SourceReference } from '../../foundation/types/layer';
import type { SwitchEffect } from '../../foundation/types/preset';
import { nameLayer } from '../../layers/actions/layerRefs';

export type PresetCreateData = Body<'POST vexhub/preset/create'>[number]['data'];

/** A layer that the operator can leave out. `parts` has what `nameLayer` gives for it on each of its devices. */
export interface LayerChoice {
  value: string;
  label: string;
  parts: readonly string[];
}

export interface PresetForm {
  name: string;
  /** The guids of the screens. */
  screens: readonly string[];
  /** The region that is saved. This and the fields below count on switchers only. */
  sourceRegion: RegionFlag.PGM | RegionFlag.PVW;
  loadType: PresetLoadType;
  /** The layers that a relative preset goes without, as they were when they were left out. */
  omittedLayers: readonly LayerChoice[];
  /** What the preset takes over of the project's effect. */
  effectValue: readonly ('effect' | 'time')[];
  /** What the preset goes without of all that its devices can save, by value. */
  omittedParams: readonly string[];
}

const DEFAULT_EFFECT_MS = 500;
const UNSAVED_TYPES = [LayerTypeBit.mvr, LayerTypeBit.echo];

/** Gives the region that a device saves. Not each has a choice. */
export function getSourceRegion(device: DeviceSnapshot['baseInfo'], chosen: PresetForm['sourceRegion']) {
  if (device?.type === DeviceType.switch) return isSplicing(device) ? RegionFlag.PGM : chosen;
  const hasPreview = device?.type === DeviceType.controlMerge && device.mode?.workMode === DeviceWorkMode.switch;
  return hasPreview ? RegionFlag.PVW : RegionFlag.PGM;
}

/** The layers of a device among which the operator chooses. A cut layer comes with its fill layer. */
export function listSceneLayers(device: Pick<DeviceSnapshot, 'baseInfo' | 'layerList'>, form: PresetForm) {
  const region = getSourceRegion(device.baseInfo, form.sourceRegion);
  return device.layerList.filter(
    ({ enable, layerIdObj: { screenGuid, sceneType, type } }) =>
      form.screens.includes(screenGuid) &&
      sceneType === region &&
      type !== LayerTypeBit.cut &&
      (type !== LayerTypeBit.bkg || enable === OnOff.on),
  );
}

export function buildPresetCreateData(
  serial: number,
  form: PresetForm,
  device: DeviceSnapshot,
  projectEffect: SwitchEffect,
): PresetCreateData {
  const head = { serial, name: form.name, sourceRegion: getSourceRegion(device.baseInfo, form.sourceRegion) };
  const isSwitcher = device.baseInfo?.type === DeviceType.switch;
  return { ...head, ...(isSwitcher ? buildSwitchScene(form, device, projectEffect) : buildControlScene(form, device)) };
}

/** The parameters that the preset holds. Those of the inputs come last. */
export function listHeldParams({ omittedParams }: Pick<PresetForm, 'omittedParams'>, description: Description) {
  const held = listPresetParams(description)
    .map(({ value }) => value)
    .filter((value) => !omittedParams.includes(value));
  const inputs = held.filter(isInputParam);
  return { params: [...held.filter((value) => !isInputParam(value)), ...inputs], hasInputs: inputs.length > 0 };
}

function buildSwitchScene(form: PresetForm, device: DeviceSnapshot, { type, time }: SwitchEffect) {
  const { loadType, effectValue } = form;
  const { params, hasInputs } = listHeldParams(form, device.xml);
  const isAbsolute = loadType === PresetLoadType.absolute;
  const omitted = isAbsolute ? [] : form.omittedLayers.flatMap(({ parts }) => parts);
  const layers = listSceneLayers(device, form).filter(
    ({ layerId }) => !omitted.includes(nameLayer({ sn: device.sn, layerId })),
  );
  return {
    type: SceneDisplayType.controlledScreens,
    loadType,
    switchEffect: {
      type: effectValue.includes('effect') ? type : SwitchEffectType.CUT,
      time: effectValue.includes('time') ? time || DEFAULT_EFFECT_MS : 0,
    },
    params,
    screens: buildSceneScreens(form, device, isAbsolute ? [] : layers),
    interfaces: hasInputs ? collectInterfaceIds([...layers, ...listCutLayers(layers, device)], device) : [],
  };
}

function buildControlScene(form: PresetForm, device: DeviceSnapshot) {
  const isMerged = device.baseInfo?.type === DeviceType.controlMerge;
  const layers = device.layerList.filter(
    ({ enable, layerIdObj }) => enable && !UNSAVED_TYPES.includes(layerIdObj.type),
  );
  return {
    type: isMerged ? SceneDisplayType.mergedControl : SceneDisplayType.controlledScreens,
    loadType: PresetLoadType.absolute,
    params: listHeldParams(form, device.xml).params,
    screens: buildSceneScreens(form, device, layers),
    interfaces: device.interfaceList.map(({ interfaceId }) => interfaceId),
  };
}

const buildSceneScreens = (form: PresetForm, { screenList }: DeviceSnapshot, layers: readonly LayerRecord[]) =>
  screenList
    .filter(({ guid }) => form.screens.includes(guid))
    .map(({ guid }) => ({
      guid,
      layers: layers
        .filter(({ layerIdObj }) => layerIdObj.screenGuid === guid)
        .map(({ serial, layerIdObj }) => ({ serial, type: layerIdObj.type })),
    }));

const listCutLayers = (layers: readonly LayerRecord[], { layerList }: DeviceSnapshot) =>
  layerList.filter(({ layerId }) => layers.some(({ cutId }) => cutId > 0 && cutId === layerId));

/** The inputs that the layers show, also as a crop or within a live background. Each is listed once. */
function collectInterfaceIds(layers: readonly LayerRecord[], { interfaceList, liveBkgSourceList }: DeviceSnapshot) {
  const behindBackgrounds = layers.flatMap(({ source: { general }, layerIdObj }) =>
    general.sourceType === LayerSourceType.liveBKG
      ? liveBkgSourceList
          .filter(({ id, screenGuid }) => id === general.sourceId && screenGuid === layerIdObj.screenGuid)
          .flatMap(({ sourceList }) => sourceList.map(({ primary }) => primary))
      : [],
  );
  function toInterfaceIds({ sourceId, sourceType }: SourceReference): number[] {
    if (sourceType === LayerSourceType.input) return [sourceId];
    if (sourceType !== LayerSourceType.crop) return [];
    const input = interfaceList.find(({ crops }) => crops?.some(({ cropId }) => cropId === sourceId));
    return input ? [input.interfaceId] : [];
  }
  return [...new Set([...layers.map(({ source }) => source.general), ...behindBackgrounds].flatMap(toInterfaceIds))];
}
