// A plug-in that starts well and then fails whenever it is asked. It shows what the console does then.
import { register } from './assess';

export function start(): void {
  register('initAssessParam', 1);
  register('assessLayersResource', 2);
  register('updateResourceCache', 3);
  register('getSlotResource', 4);
}

export function call(id: number): void {
  throw new Error(`no function ${id}`);
}
