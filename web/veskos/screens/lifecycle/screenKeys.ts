type FreeKeys = (guids: readonly string[]) => void;

let freeKeys: FreeKeys | undefined;

/** The desk says how its keys are freed of screens that are gone. Gives the function that ends it. */
export function registerScreenKeys(free: FreeKeys): () => void {
  freeKeys = free;
  return () => {
    freeKeys = undefined;
  };
}

export const sendDeleteScreenCommand: FreeKeys = (guids) => freeKeys?.(guids);
