import { type LayerEdit, NOT_DONE } from './layerHistory';

/** Joins several edits of one device into one. Each runs only if the one before it was done. */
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

/** Joins edits that make sense only together. Where one fails, those before it are taken back. */
export const allOrNone =
  (...edits: LayerEdit[]): LayerEdit =>
  async () => {
    const result = await inTurn(...edits)();
    if (result.isDone || !result.reversal) return result;
    return (await result.reversal()).isDone ? NOT_DONE : result;
  };
