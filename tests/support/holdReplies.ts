import { vi } from 'vitest';
import type { SimulatedService } from '../../simulator/SimulatedService';

/**
 * Holds the first replies to a command back until `open` is called, as a slow device does. A reply that is held back
 * contains the old state.
 */
export function holdReplies(service: SimulatedService, name: string, most = Number.POSITIVE_INFINITY) {
  const answer = service.answer.bind(service);
  const gate = { held: 0, open: () => {} };
  const opened = new Promise<void>((resolve) => Object.assign(gate, { open: resolve }));
  vi.spyOn(service, 'answer').mockImplementation(async (command) => {
    const reply = await answer(command);
    if (command.name !== name || gate.held >= most) return reply;
    gate.held++;
    await opened;
    return reply;
  });
  return gate;
}
