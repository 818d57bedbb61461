import { ConsoleKeyCode } from '../../foundation/enums/desk';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { OnOff } from '../../foundation/enums/screen';
import type {
  DataChangePayload,
  PanelFuncRecord,
  PanelLayerRecord,
  PanelScreenRecord,
} from '../../foundation/types/businessSnapshot';
import type { KeyPositionBinding } from '../../foundation/types/deskConfig';
import { sortByPlaceIn } from './sortByPlaceIn';

/** What a small console is told. Without screens or layers the field is left out. */
export type MiniPayload = Partial<Pick<DataChangePayload, 'screens' | 'layers'>> &
  Pick<DataChangePayload, 'funcs' | 'newProtocol'>;

export interface MiniFacts {
  /** The layers of its switcher, also while no screen is active. */
  layers: readonly PanelLayerRecord[];
  switcherSn: string;
  projectId: string;
  /** The keys of the objects by the small console's own habit. */
  keyPositions: readonly KeyPositionBinding[];
  /** All screens in the order of their devices. */
  screenUids: readonly string[];
  swapEnable: OnOff;
  loadToPgm: OnOff;
  /** Whether the console can save presets. It is absent where the model cannot. */
  saveEnable: OnOff | undefined;
}

/**
 * Cuts the desk's snapshot down to what a small console shows: its switcher's screens and layers, and few functions.
 */
export function buildMiniPayload(screens: readonly PanelScreenRecord[], facts: MiniFacts): MiniPayload {
  const own = filterScreens(screens, facts);
  const layers = facts.layers
    .toSorted((a, b) => rankOf(a) - rankOf(b) || (a.serial ?? 0) - (b.serial ?? 0))
    .map((layer) => ({ ...layer, index: [] }));
  const { swapEnable, loadToPgm, saveEnable } = facts;
  const funcs: PanelFuncRecord[] = [
    { state: swapEnable, funcId: ConsoleKeyCode.swap, funcName: 'SWAP' },
    { state: loadToPgm, funcId: ConsoleKeyCode.loadToPgm, funcName: 'LOAD PGM' },
  ];
  if (saveEnable !== undefined) funcs.push({ state: saveEnable, funcId: ConsoleKeyCode.save, funcName: 'SAVE TO' });
  return {
    ...(own.length > 0 && { screens: own }),
    ...(layers.length > 0 && { layers }),
    funcs,
    newProtocol: 1,
  };
}

function filterScreens(screens: readonly PanelScreenRecord[], facts: MiniFacts): PanelScreenRecord[] {
  const origins = [facts.switcherSn, facts.projectId];
  const findKeys = (uid: string) =>
    facts.keyPositions.find(
      ({ businessType, businessId, originId }) =>
        businessType === CommandCategory.screen && businessId === uid && origins.includes(originId),
    )?.positions;
  const own = screens
    .filter(({ deviceSn }) => deviceSn?.includes(facts.switcherSn))
    .map(({ deviceSn: _, ...screen }) => ({ ...screen, index: findKeys(screen.uid) ?? [] }));
  return sortByPlaceIn(facts.screenUids, own, ({ uid }) => uid);
}

/** Backgrounds come behind the layers, and logos last. */
function rankOf({ type }: PanelLayerRecord): number {
  if (type === LayerTypeBit.bkg) return 1;
  return type === LayerTypeBit.logo ? 2 : 0;
}
