// The settings of what lies behind all layers of a screen: whether it is on, and its colour. Its picture is a source
// like any other.

import { isTaken } from '../../api/changes/confirmChange';
import { putLayersSource, putLayersSwitch } from '../../api/endpoints/layers';
import { deviceManager } from '../../device/core/DeviceManager';
import { isBackgroundLayer } from '../../device/layerRules/layerLookup';
import { section } from '../../device/settings/section';
import { findStandInPicture } from '../../device/sources/findStandInPicture';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDevicePictureList } from '../../foundation/stores/readDeviceSections';
import type { KeyColour } from '../../foundation/types/inputPicture';
import type { LayerSource } from '../../foundation/types/layer';
import { repeatLayerChange, tellFailure } from '../actions/editRequests';
import { findReferredLayer, isLiving, type LayerRef, refTo } from '../actions/layerRefs';
import { selectWhenMade } from '../actions/selectWhenMade';
import { changeLayerModel } from '../changeLayers';
import type { EditorLayer } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';
import { findBarOfBackground, findDeletionBar, type LayerBarFinder } from '../lookups/editBars';
import { findActiveBackground } from '../lookups/findActiveBackground';
import { withSource } from '../withSource';
import { layerSetting } from './layerSetting';

/** How often a colour is sent while the operator drags in the picker. */
const SOLID_BKG_CHANGE_WAIT = 100;

const SOLID_COLOUR = { sourceId: 0, sourceType: LayerSourceType.solidColorBKG };
const BLACK: KeyColour = { R: 0, G: 0, B: 0 };

const backgroundSwitchSetting = layerSetting('enable', {
  pace: 'end',
  findBar: (layer) => (isBackgroundLayer(layer) ? findBarOfBackground : findDeletionBar)(layer),
  async send(entries, device) {
    const shown = entries.filter(({ enable }) => enable === OnOff.on);
    const refs = shown.map(({ layerId }) => refTo({ ...device, layerId }));
    const request = putLayersSwitch(entries, device);
    if (await isTaken(request)) for (const ref of refs) await replaceLostPicture(ref);
    return request;
  },
});

/**
 * Selects a background that such an action switches on, since whoever does that wants to work on it next. What the
 * operator has selected meanwhile stays.
 */
export async function selectWhenOn(act: () => Promise<boolean>): Promise<boolean> {
  const selectShown = selectWhenMade();
  const isDone = await act();
  const layer = findActiveBackground(useEditorStore.getState());
  if (isDone && layer?.enable === OnOff.on) selectShown([{ sn: layer.sn, id: layer.layerId }]);
  return isDone;
}

/** Switches a background on or off, as a part of a larger edit. A key of the desk switches other layers too. */
export const switchLayer = (layer: EditorLayer, change: () => OnOff) => backgroundSwitchSetting.toEdit([layer], change);

/** Gives a background whose picture has gone the newest picture of its device, as it would stay dark otherwise. */
async function replaceLostPicture(ref: LayerRef): Promise<void> {
  const { sn, layerId } = ref;
  const layer = findReferredLayer(ref);
  const liveBkgs = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.liveBkgSourceList);
  const general =
    layer && isBackgroundLayer(layer) && findStandInPicture(layer, { pictures: readDevicePictureList(sn), liveBkgs });
  if (!general) return;
  const source = { general };
  const seq = tagSequence.next(DeviceReportTag.layerSourceTag);
  const send = () => putLayersSource([{ layerId, source }], { sn, seq });
  const failure = await repeatLayerChange([ref], send, findBarOfBackground);
  if (failure) tellFailure(sn, failure);
  else if (isLiving(ref)) changeLayerModel([{ sn, layerId, source: withSource(layer, source, sn).source }]);
}

export const backgroundSwitchSection = section({
  titleId: 'layer-source-tab-text-bkg',
  setting: {
    ...backgroundSwitchSetting,
    set: (layers, change) => selectWhenOn(() => backgroundSwitchSetting.set(layers, change)),
  },
  fields: [{ kind: 'switch', path: '', labelId: 'layer-source-tab-text-bkg' }],
});

const toSolidColour = ({ R, G, B }: KeyColour): LayerSource => ({
  general: { ...SOLID_COLOUR, sourceName: '' },
  primary: SOLID_COLOUR,
  colorInfo: { R, G, B },
});

/**
 * Finds what bars another colour. A background whose picture lacks resources can have one, since a colour needs none.
 */
const findBarOfColour: LayerBarFinder = (layer) =>
  findBarOfBackground(layer) ?? (layer.enable === OnOff.off ? 'layer-edit-background-off' : undefined);

const backgroundSourceSetting = layerSetting('source', {
  findBar: findBarOfColour,
  tag: DeviceReportTag.layerSourceTag,
  pace: { everyMs: SOLID_BKG_CHANGE_WAIT },
  send: (entries, device) =>
    putLayersSource(
      entries.map(({ layerId, source: { general, colorInfo } }) => {
        const { sourceId, sourceType } = general;
        return { layerId, ...device, source: { general: { sourceId, sourceType }, colorInfo } };
      }),
      device,
    ),
});

/** A background that is off has no colour to change. */
export const backgroundColourSection = section({
  titleId: 'layer-source-tab-solid-color-bkg',
  setting: backgroundSourceSetting,
  fields: [
    {
      kind: 'colour',
      path: 'colorInfo',
      labelId: 'layer-attr-color-select',
      isOfBackground: true,
      standIn: ({ colorInfo }) => colorInfo ?? BLACK,
      complete: ({ colorInfo }) => toSolidColour(colorInfo ?? BLACK),
    },
  ],
});
