/** The models whose devices offer the scene menu: the Ketla Pro. */
export const preset: readonly number[] = [5141];
