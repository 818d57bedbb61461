import { ActiveRegion, AdditionInfoSign, FuncKeyState } from '../../web/veskos/foundation/enums/businessSnapshot';
import { ConsoleKeyCode } from '../../web/veskos/foundation/enums/desk';
import { LayerTypeBit, RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { RegionUsage } from '../../web/veskos/foundation/enums/keyArea';
import { ScreenType } from '../../web/veskos/foundation/enums/screen';
import { LayerSourceType } from '../../web/veskos/foundation/enums/source';
import type {
  DataChangePayload,
  PanelInputRecord,
  PanelLayerRecord,
  PanelScreenRecord,
} from '../../web/veskos/foundation/types/businessSnapshot';

const screen: Omit<PanelScreenRecord, 'uid' | 'name' | 'index'> = {
  type: ScreenType.normal,
  selected: 0,
  activeRegion: ActiveRegion.INACTIVATED,
  lockedPgm: 1,
  originId: '1',
};
const layer: Omit<PanelLayerRecord, 'id' | 'name' | 'index'> = {
  attachScreenId: 1,
  attachScreenUid: 'main',
  type: LayerTypeBit.normal,
  region: RegionFlag.PVW,
  sourceType: LayerSourceType.input,
  sourceId: 1,
  selected: 0,
  serial: 1,
  enable: 1,
  deviceSn: 'A',
  originId: 'A',
};
const input: Omit<PanelInputRecord, 'id' | 'name' | 'index'> = {
  type: LayerSourceType.input,
  signal: 1,
  overload: 0,
  deviceSn: 'A',
};

/** A small show for the desk's keys. Ids and positions repeat where a real show repeats them. */
export const DESK_SNAPSHOT = {
  screens: [
    { ...screen, uid: 'main', name: 'Main', index: [1], selected: 1, activeRegion: ActiveRegion.PVW },
    { ...screen, uid: 'side', name: 'Side', index: [3] },
  ],
  layers: [
    { ...layer, id: 7, name: 'On air', index: [1], region: RegionFlag.PGM },
    { ...layer, id: 8, name: 'Elsewhere', index: [1], attachScreenUid: 'side' },
    { ...layer, id: 9, name: 'Speaker', index: [1], selected: 1, sourceId: 2 },
  ],
  inputs: [
    { ...input, id: 1, name: 'Slides', index: [1], signal: 0 },
    { ...input, id: 2, name: 'Camera', index: [2] },
    { ...input, id: 2, name: 'Close-up', index: [3], type: LayerSourceType.crop, parentId: 1 },
    { ...input, id: 2, name: 'Far camera', index: [4], deviceSn: 'B' },
  ],
  presets: [
    { id: 11, name: 'Opening', index: [1], load: RegionUsage.both, originId: '1' },
    { id: 12, name: 'Keynote', index: [2], load: RegionUsage.pvw, originId: '1' },
    { id: 13, name: 'Break', index: [3], load: RegionUsage.none, originId: '1' },
  ],
  funcs: [
    { funcId: ConsoleKeyCode.swap, funcName: 'swap', state: FuncKeyState.on },
    { funcId: ConsoleKeyCode.frz, funcName: 'frz', state: FuncKeyState.mixed },
    { funcId: ConsoleKeyCode.ftb, funcName: 'ftb', state: FuncKeyState.off },
  ],
  additionInfos: [
    { infoSign: AdditionInfoSign.takeCutEffect, content: '{"switchEffect":{"type":1,"time":500}}' },
    { infoSign: AdditionInfoSign.signalType, content: '3' },
    { infoSign: AdditionInfoSign.deviceName, content: 'Stage left' },
  ],
} satisfies Partial<DataChangePayload>;
