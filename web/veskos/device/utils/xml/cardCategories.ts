/**
 * Sorts the model ids of cards into categories and inverts that table, so that `kinds.ts` can find
 * the folder of a card from its model. `through` includes both ends: 31488 to 31492 gives five
 * ids.
 */
const through = (first: number, last: number) => Array.from({ length: last - first + 1 }, (_, at) => first + at);

/**
 * The keys are also folder names, so `inputcard` leads to `subcard/inputcard`. List each id once,
 * because the map keeps only the last category given for it.
 */
const MODELS_BY_CATEGORY = {
  maincontrolcard: [29963, 29965, 29966, 29968, 29974, 29975, 29982, 30006, 15728931, 15728932],
  inputcard: [
    [30470, ...through(30976, 30984), 31106, ...through(31488, 31492), 31495, 31497, 31502, 32512, 41475, 41477],
    [41537, 15728896, ...through(15728901, 15728929), 15729024, 15729025, 15729026, 15729040],
  ].flat(),
  outputcard: [
    [30541, 31040, 31041, 31042, 31043, 31045, 31552, 31553, 31558, 31560, 31561, 31562, 31618, 32576, 41604],
    [15728897, 15728899, ...through(15729029, 15729039), 15729041],
  ].flat(),
  auxcard: [30537, 31044],
  backboard: [31104, 31105, 31617],
  mixcard: [
    [5141, 25115, 25116, 25117, ...through(25119, 25132), 25142, 25162, 25163, ...through(28942, 28945)],
    [15728898, 15728900, 15728933],
  ].flat(),
  mvrcard: [31559],
};

/** The folder that contains the document of each card, by the card's model id. */
export const subcardCategoryByModel: ReadonlyMap<number, string> = new Map(
  Object.entries(MODELS_BY_CATEGORY).flatMap(([category, models]) => models.map((model) => [model, category] as const)),
);
