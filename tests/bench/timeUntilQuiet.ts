import { vi } from 'vitest';
import type { Simulator } from '../../simulator/startSimulator';

/** The time from the start to the last request of a new kind. The page goes on repeating some. */
export async function timeUntilQuiet({ service }: Simulator, start: () => Promise<unknown>): Promise<number> {
  const answer = service.answer.bind(service);
  const startedAt = performance.now();
  let askedAt = startedAt;
  const asked = new Set<string>();
  service.answer = (command) => {
    const request = `${command.name} ${command.headers.ip}`;
    if (!asked.has(request)) askedAt = performance.now();
    asked.add(request);
    return answer(command);
  };
  await start();
  await vi.waitUntil(() => performance.now() - askedAt > 3000, 300_000);
  return askedAt - startedAt;
}
