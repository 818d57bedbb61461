import { ScreenLoadingType } from '../../foundation/enums/screen';
import { useEditorStore } from '../../layers/layerEditorStore';
import type { SwitchKind } from './SwitchRun';

type CutTakeBlockReason = 'pgm-scene-loading' | 'take-in-progress' | 'cut-in-progress';

const { cut, take } = ScreenLoadingType;

export const isHeldAs = (guids: readonly string[], ...types: readonly ScreenLoadingType[]) =>
  useEditorStore
    .getState()
    .screenBlockList.some(({ guid, loadingType }) => types.includes(loadingType) && guids.includes(guid));

/**
 * Why screens cannot be switched, as far as running switches and loads are the reason. A cut may be asked for while
 * another one is under way, and follows it.
 */
export function getCutTakeBlockReason(guids: readonly string[], operation: SwitchKind): CutTakeBlockReason | undefined {
  if (useEditorStore.getState().isPgmSceneLoading) return 'pgm-scene-loading';
  if (operation === cut) return isHeldAs(guids, take) ? 'take-in-progress' : undefined;
  return isHeldAs(guids, cut) ? 'cut-in-progress' : undefined;
}
