import { useState } from 'react';

/** Keeps one controller for the life of the calling view: the first one that was given, or else a new one. */
export function useController<Controller>(Kind: new () => Controller, given?: Controller): Controller {
  const [controller] = useState(() => given ?? new Kind());
  return controller;
}
