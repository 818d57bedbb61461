import type { LayerEdit } from './layerHistory';

/** Several edits of one device as one. Each runs only when the one before it is done. */
export const inTurn =
  (...edits: LayerEdit[]): LayerEdit =>
  async () => {
    const reversals: LayerEdit[] = [];
    let isDone = true;
    for (const edit of edits) {
      const result = await edit();
      if (result.reversal) reversals.unshift(result.reversal);
      isDone = result.isDone;
      if (!isDone) break;
    }
    return { isDone, reversal: reversals.length > 0 ? inTurn(...reversals) : undefined };
  };
