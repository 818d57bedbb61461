import { logger } from '../logging/logger';
import { DBManager } from './dbManager';

interface KeptState<State> {
  get(): State;
  set(state: State): void;
  subscribe(onChange: () => void): unknown;
}

/**
 * Keeps a state of the page in its database, so that it outlasts a reload. Gives the function that reads it back, once
 * for a page. `join` adds what was stored to what the page knows by then.
 */
export function keepOverReload<State>(
  key: string,
  { get, set, subscribe }: KeptState<State>,
  join: (stored: State, now: State) => State,
): () => Promise<void> {
  let reading: Promise<void> | undefined;

  async function readBack(): Promise<void> {
    const stored = await DBManager.getInstance().getItem<State>(key);
    if (stored !== undefined) set(join(stored, get()));
  }
  const read = () => {
    reading ??= readBack();
    return reading;
  };
  subscribe(async () => {
    // Nothing is written over that was not read yet.
    await read();
    await DBManager.getInstance()
      .setItem(key, get())
      .catch((error) => logger.error('[keepOverReload] a state could not be stored', key, error));
  });
  return read;
}
