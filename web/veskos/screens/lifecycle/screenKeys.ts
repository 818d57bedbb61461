type FreeKeys = (guids: readonly string[]) => void;

let freeKeys: FreeKeys | undefined; // @owner page

/** Takes the desk's way to free keys of screens that are gone. Gives the function that takes it back. */
export function registerScreenKeys(free: FreeKeys): () => void {
  freeKeys = free;
  return () => {
    freeKeys = undefined;
  };
}

export const sendDeleteScreenCommand: FreeKeys = (guids) => freeKeys?.(guids);
