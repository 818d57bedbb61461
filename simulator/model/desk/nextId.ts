/**
 * One above the highest id taken: [1, 4] gives 5, [] gives 1.
 */
export const nextId = (takenIds: number[]) => Math.max(0, ...takenIds) + 1;
