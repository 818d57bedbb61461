import { ModelId } from '../../web/veskos/foundation/enums/device';
import type { SubcardRecord } from '../../web/veskos/foundation/types/device';
import type { DeviceState } from './state';

/** What all devices of one model have in common. */
export interface DeviceModel {
  baseInfo: Pick<DeviceState['baseInfo'], 'modelId' | 'seriesType' | 'type' | 'sort' | 'mode' | 'version'>;
  subcardList: SubcardRecord[];
}

export const MAIN_SLOT = 100;

const CARD_TYPE = { mix: 0, input: 2, output: 4, aux: 8, mvr: 16, main: 64 };

const card = (slotId: number, modelId: number, cardType: number, name: string) => ({
  slotId,
  modelId,
  name,
  cardType,
  online: 1,
});

export const LARGE_PROCESSOR: DeviceModel = {
  baseInfo: { modelId: ModelId.Fyrn3, seriesType: 9, type: 1, sort: 1, mode: { workMode: 1 }, version: 'V1.5.0' },
  subcardList: [
    ...[0, 1, 2, 3, 4, 5].map((slot) => card(slot, 30976, CARD_TYPE.input, `In-${slot + 1}`)),
    ...[6, 7, 8, 9].map((slot) => card(slot, 31040, CARD_TYPE.output, `Out-${slot - 5}`)),
    card(10, 31559, CARD_TYPE.mvr, 'MVR'),
    card(11, 31044, CARD_TYPE.aux, 'AUX'),
    card(MAIN_SLOT, ModelId.Fyrn3, CARD_TYPE.main, 'Main'),
  ],
};

export const ALL_IN_ONE_BOX: DeviceModel = {
  baseInfo: { modelId: ModelId.Yorv2, seriesType: 2, type: 4, sort: 4, mode: { workMode: 4 }, version: 'V1.3.2' },
  subcardList: [card(MAIN_SLOT, ModelId.Yorv2, CARD_TYPE.mix, 'Main')],
};

export const SMALL_DEVICE: DeviceModel = {
  baseInfo: { modelId: ModelId.OrlanMini, seriesType: 11, version: 'V1.1.0' },
  subcardList: [],
};
