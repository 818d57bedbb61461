import { isEqual } from '../../../common/isEqual';
import {
  isSharedParam,
  listPresetParams,
  mergeParamTrees,
  type ParamNode,
  readParamTree,
} from '../../device/presets/paramTree';
import { type AggregatedPreset, isLoadable, listPresetScreenGuids } from '../../device/presets/presetList';
import { loadsToPreview } from '../../device/presets/presetRequests';
import { nextUniqueName } from '../../device/texts/names';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { PresetLoadType, SwitchEffectType } from '../../foundation/enums/presets';
import { ScreenType } from '../../foundation/enums/screen';
import { colon } from '../../foundation/messages/colon';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo, readDeviceSnapshot, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { LayerRecord } from '../../foundation/types/layer';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { nameLayer } from '../../layers/actions/layerRefs';
import { useEditorStore } from '../../layers/layerEditorStore';
import { presetsAtom } from '../list/presets';
import { devicesOf, findScreens, getSelectedScreens, guidsOf } from '../switching/switchTargets';
import {
  getSourceRegion,
  type LayerChoice,
  listHeldParams,
  listSceneLayers,
  type PresetForm,
} from './presetCreateParams';

export const isSavable = ({ isSuperScreen, type }: ScreenRecord) =>
  !isSuperScreen && type !== ScreenType.MVR && type !== ScreenType.null;

/**
 * A new preset holds the chosen screens and their active region. An overwritten one keeps its name, screens and kind,
 * and goes on without what it did not hold: a later load would change that on the screens unexpectedly.
 */
export function createPresetForm(old: AggregatedPreset | undefined): PresetForm {
  const oldScreens = findScreens(listPresetScreenGuids(old?.sceneInfoList ?? []));
  const isOnAir = useEditorStore.getState().activatedScreen?.sceneType === RegionFlag.PGM;
  const screens = guidsOf((oldScreens.length > 0 ? oldScreens : getSelectedScreens()).filter(isSavable));
  const form: PresetForm = {
    name: old?.name ?? nextUniqueName(presetsAtom.get(), 'name', formatMessage({ id: 'preset-name-prefix' }), ' '),
    screens,
    sourceRegion: isOnAir ? RegionFlag.PGM : RegionFlag.PVW,
    loadType: old?.sceneInfoList.find(isLoadable)?.loadType || PresetLoadType.absolute,
    omittedLayers: [],
    effectValue: ['effect', 'time'],
    omittedParams: listParamsOnAir(screens),
  };
  return old && oldScreens.length > 0 ? { ...form, ...readOmissions(old, form) } : form;
}

/** Lists what a preset is saved from, on each device. */
export const listSavedRegions = ({ screens, sourceRegion }: PresetForm) =>
  findScreens(screens).flatMap(({ guid, deviceList }) =>
    deviceList.map(({ sn }) => {
      const sceneType = getSourceRegion(readDeviceBaseInfo(sn), sourceRegion);
      return { sn, layerIdObj: { screenGuid: guid, sceneType } };
    }),
  );

/**
 * Lists the settings that would change on air as soon as a preset is loaded to the preview. A new preset holds them only if
 * the operator wants that. A device without a preview puts the whole preset on air, and so can hold all of it.
 */
function listParamsOnAir(screens: readonly string[]): string[] {
  const snList = devicesOf(findScreens(screens));
  const listParams = (hasPreview: boolean) =>
    snList
      .filter((sn) => loadsToPreview(readDeviceBaseInfo(sn)) === hasPreview)
      .flatMap((sn) => listPresetParams(readDeviceXml(sn)));
  const others = listParams(false).map(({ value }) => value);
  const shared = listParams(true).filter((param) => isSharedParam(param) && !others.includes(param.value));
  return [...new Set(shared.map(({ value }) => value))];
}

/** Chooses the screens of a preset. What it leaves out by itself follows, until the operator has chosen that. */
export function chooseScreens(form: PresetForm, screens: readonly string[]): Partial<PresetForm> {
  const isProposed = isEqual(form.omittedParams, listParamsOnAir(form.screens));
  return { screens, ...(isProposed && { omittedParams: listParamsOnAir(screens) }) };
}

/** Reads what a preset goes without. As long as the page does not know what a device holds of it, nothing is left out. */
function readOmissions(
  { sceneInfoList }: AggregatedPreset,
  form: PresetForm,
): Pick<PresetForm, 'omittedLayers' | 'effectValue' | 'omittedParams'> {
  const shares = sceneInfoList.filter(isLoadable);
  const details = shares.flatMap(({ detail }) => detail ?? []);
  const isKnown = details.length === shares.length;
  // Without any parameter, a preset holds all of them.
  const isChoice = isKnown && details.every(({ params = [] }) => params.length > 0);
  const heldParams = new Set(details.flatMap(({ params = [] }) => params));
  const offered = devicesOf(findScreens(form.screens)).flatMap((sn) => listPresetParams(readDeviceXml(sn)));
  const omittedParams = offered.flatMap(({ value }) => (isChoice && !heldParams.has(value) ? value : []));

  const heldParts = listHeldParts(shares, form);
  // When none of its layers is left, the operator chooses among all that there are now.
  const isAnyLeft = isKnown && heldParts.length > 0;
  const isRelative = form.loadType === PresetLoadType.relative;
  return {
    omittedLayers:
      isRelative && isAnyLeft
        ? listLayerChoices(form).filter(({ parts }) => !parts.some((part) => heldParts.includes(part)))
        : [],
    effectValue: [
      ...(shares.some(({ switchEffect }) => switchEffect.type !== SwitchEffectType.CUT) ? (['effect'] as const) : []),
      ...(shares.some(({ switchEffect }) => switchEffect.time > 0) ? (['time'] as const) : []),
    ],
    omittedParams: [...new Set(omittedParams)],
  };
}

/**
 * Lists which layers of the screens a preset holds, as `nameLayer` names them. Number and name together tell them apart.
 * One that has got another number since, perhaps on another device, is known by its name, and one that has got another
 * name by its number.
 */
function listHeldParts(shares: AggregatedPreset['sceneInfoList'], form: PresetForm): string[] {
  const shown = devicesOf(findScreens(form.screens)).flatMap((sn) =>
    listSceneLayers(readDeviceSnapshot(sn), form).map((layer) => ({ ...layer, sn })),
  );
  const held = shares.flatMap(({ sn, detail }) =>
    (detail?.layers ?? []).flatMap(({ serial, layerIdObj: { screenGuid, type }, general: { name } }) => {
      const alike = shown.filter(({ layerIdObj: id }) => id.screenGuid === screenGuid && id.type === type);
      const numbered = alike.filter((layer) => layer.sn === sn && layer.serial === serial);
      const named = alike.filter(({ general }) => general.name === name);
      const same = numbered.filter((layer) => named.includes(layer));
      return [same, named, numbered].find((layers) => layers.length > 0) ?? [];
    }),
  );
  return held.map(nameLayer);
}

/**
 * Gives a key that is the same on every device with a part of the layer. Each device numbers for itself, so the name
 * counts too.
 */
const getLayerChoiceKey = ({ serial, layerIdObj, general }: LayerRecord) =>
  `${layerIdObj.screenGuid} ${layerIdObj.type} ${serial} ${general.name}`;

/** The layers that the operator can leave out, screen by screen and by number. */
export function listLayerChoices(form: PresetForm): LayerChoice[] {
  const screens = findScreens(form.screens);
  return screens.flatMap((screen) => {
    const layers = devicesOf([screen])
      .flatMap((sn) =>
        listSceneLayers(readDeviceSnapshot(sn), { ...form, screens: [screen.guid] }).map((layer) => ({ ...layer, sn })),
      )
      .sort((a, b) => a.serial - b.serial);
    const prefix = screens.length > 1 ? `${screen.name}${colon()}` : '';
    return [...new Map(layers.map((layer) => [getLayerChoiceKey(layer), layer]))].map(([value, layer]) => ({
      value,
      label: `${prefix}${layer.serial || ''} ${layer.general.name}`.trim(),
      parts: layers.filter((one) => getLayerChoiceKey(one) === value).map(nameLayer),
    }));
  });
}

/**
 * Lists the layers that a preset goes without. One that has since been moved onto another device goes as a whole. Where a
 * layer is not known by its names any more, because it has been replaced, the one with its key stays out in its place.
 */
export function listOmitted(form: PresetForm): LayerChoice[] {
  const choices = listLayerChoices(form);
  const omitted = form.omittedLayers.flatMap(({ value, parts }) => {
    const known = choices.filter((choice) => choice.parts.some((part) => parts.includes(part)));
    return known.length > 0 ? known : choices.filter((choice) => choice.value === value);
  });
  return [...new Set(omitted)];
}

/** All that the devices of the chosen screens can save, as one tree. */
export function listParamChoices(form: PresetForm): ParamNode[] {
  const descriptions = new Set(devicesOf(findScreens(form.screens)).map(readDeviceXml));
  return mergeParamTrees([...descriptions].flatMap(readParamTree));
}

/** Why a preset with this content cannot be saved. An absolute preset may be empty: it clears its screens. */
export function findContentFlaw(form: PresetForm): MessageId | undefined {
  if (findScreens(form.screens).length === 0) return 'editor-please-select-the-screen-first';
  // Whether nothing is left to save on a device. To the device, a preset without any parameter holds all of them.
  const holdsNothing = (sn: string) =>
    listPresetParams(readDeviceXml(sn)).length > 0 && listHeldParams(form, readDeviceXml(sn)).params.length === 0;
  if (devicesOf(findScreens(form.screens)).some(holdsNothing)) return 'preset-save-noData';
  const isEmpty =
    form.loadType === PresetLoadType.relative && listOmitted(form).length === listLayerChoices(form).length;
  return isEmpty ? 'preset-save-noData' : undefined;
}
