/** Waits for a while that nothing needs to cut short. */
export const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));
