/** Gives a whole number from 0 to `limit` - 1. */
export function randomInt(limit: number): number {
  const [random] = globalThis.crypto?.getRandomValues(new Uint32Array(1)) ?? [];
  return random === undefined ? Math.floor(Math.random() * limit) : random % limit;
}

/** Gives a random UUID, also on a page that a device serves over plain HTTP, where `crypto.randomUUID` is missing. */
export function randomUuid(): string {
  return (
    globalThis.crypto?.randomUUID?.() ??
    'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, (place) =>
      (place === 'x' ? randomInt(16) : 8 + randomInt(4)).toString(16),
    )
  );
}
