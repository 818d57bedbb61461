import { OnOff, ScreenType } from '../../../web/veskos/foundation/enums/screen';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import type { PresetDetail, PresetRecord, PresetScreen } from '../../../web/veskos/foundation/types/preset';
import { listLayers } from '../layers/findLayers';
import { refuse } from '../Refusal';
import { findScreen } from '../screens/lookups';
import type { DeviceState } from '../state';
import type { StoredPreset } from './presetParams';
import type { PresetSections } from './sections';

/** Finds a preset by its guid or its serial. */
export const getPreset = ({ presetList }: PresetSections, name: string | number) =>
  presetList.find(({ guid, serial }) => guid === name || serial === name) ?? refuse(`no preset ${name}`);

export const listPresetLayers = ({ layers }: PresetDetail, screenId: number) =>
  listLayers({ layerList: layers }, screenId);

/** The short form of a preset, with the screens as they are today. */
export function toPresetRecord(device: DeviceState, preset: StoredPreset): PresetRecord {
  const { layers: _layers, params: _params, settings: _settings, screens, ...head } = preset;
  return {
    ...head,
    screens: screens.map(({ screenId, screenName, window }): PresetScreen => {
      const screen = findScreen(device, screenId);
      const type = screen?.type ?? ScreenType.normal;
      return {
        guid: screen?.guid ?? `${device.baseInfo.sn}-${screenId}`,
        name: screen?.name ?? screenName,
        type,
        exist: screen ? OnOff.on : OnOff.off,
        screenIdObj: { id: screenId, type },
        window,
        layers: listPresetLayers(preset, screenId)
          .map(toOutline)
          .sort((a, b) => a.type - b.type || a.serial - b.serial),
      };
    }),
  };
}

const toOutline = ({ serial, layerIdObj, window, enable, osd }: LayerRecord) => ({
  serial,
  type: layerIdObj.type,
  window,
  enable,
  ...(osd && { osd: { type: osd.osdType, id: osd.preset?.id ?? 0 } }),
});
