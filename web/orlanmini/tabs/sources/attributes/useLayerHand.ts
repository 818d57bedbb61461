import { useMemo } from 'react';
import type { Setting } from '../../../../kit/form/setting';
import { type Hand, useHand } from '../../../../kit/form/useHand';
import type { LayerRecord } from '../../../../veskos/foundation/types/layer';
import { useSwitcherStore } from '../switcher/switcherStore';

type LayerHand<Value> = Pick<Hand<LayerRecord, Value>, 'move' | 'release' | 'set'>;

/**
 * Gives the operator's hand on these layers. After a take other layers have their ids, so what a field hands in late is
 * dropped.
 */
export function useLayerHand<Value>(
  setting: Setting<LayerRecord, Value>,
  layers: readonly LayerRecord[],
): LayerHand<Value> {
  const hand = useHand(setting, layers);
  const guid = layers[0]?.layerIdObj.screenGuid ?? '';
  const exchangeCount = useSwitcherStore(({ exchanges }) => exchanges[guid]);
  return useMemo(() => {
    const isCurrent = () => useSwitcherStore.getState().exchanges[guid] === exchangeCount;
    return {
      move: (change) => isCurrent() && hand.move(change),
      release: hand.release,
      set: async (change) => isCurrent() && hand.set(change),
    };
  }, [hand, guid, exchangeCount]);
}
