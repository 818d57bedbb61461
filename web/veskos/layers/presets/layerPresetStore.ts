import { create } from 'zustand';
import type { Failure } from '../../api/client/serviceReply';
import { ownedBy } from '../../api/stores/owners';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { LayerPresetContent, LayerPresetRecord } from '../../foundation/types/layerPreset';
import type { LayerPresetItemName } from './layerPresetItems';

export type LayerPreset = OnDevice<LayerPresetRecord>;
export type LabelColor = LayerPresetContent['general']['labelColor'];

/** Why a preset was not applied. */
export interface ApplyFailure {
  presetName: string;
  /** The reasons, one for each refused layer, in the operator's language. */
  reasons: readonly string[];
}

interface LayerPresetState {
  /** The presets of all devices of the project. Their ids are unique per device only. */
  layerPresetListModel: readonly LayerPreset[];
  /** The project whose presets these are. It is absent until they have been read once. */
  projectId: string | undefined;
  /** Why the last reading has failed. */
  listFailure: Failure | undefined;
  /**
   * The names of presets that were saved here and are not listed yet, the newest first. They are not proposed again.
   */
  nameList: readonly { sn: string; name: string }[];
  /** The operator's choices for the last preset. They are proposed for the next one. */
  layerPresetConfig: { option: Partial<Record<LayerPresetItemName, boolean>>; color?: LabelColor };
  /** The last preset that was not applied. It stays until the operator has acknowledged it. */
  fail: ApplyFailure | undefined;
}

export const useLayerPresetStore = ownedBy(
  'project',
  create<LayerPresetState>(() => ({
    layerPresetListModel: [],
    projectId: undefined,
    listFailure: undefined,
    nameList: [],
    layerPresetConfig: { option: {} },
    fail: undefined,
  })),
);

export const findLayerPreset = (sn: string, layerPresetId: number) =>
  useLayerPresetStore
    .getState()
    .layerPresetListModel.find((preset) => preset.sn === sn && preset.layerPresetId === layerPresetId);
