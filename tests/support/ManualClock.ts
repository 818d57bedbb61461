import { setImmediate as nextTurn } from 'node:timers/promises';
import type { Clock } from '../../platform/clock';

/** Time that passes only when the test says so. */
export class ManualClock implements Clock {
  private time = Date.UTC(2030, 0, 1);
  private readonly timers = new Set<{ due: number; action(): void }>();

  now = () => this.time;

  after(delayMs: number, action: () => void) {
    const timer = { due: this.time + delayMs, action };
    this.timers.add(timer);
    return () => void this.timers.delete(timer);
  }

  /** Moves the time on and fires the timers in their order. What each one has started runs before the next. */
  async advance(ms: number): Promise<void> {
    const end = this.time + ms;
    for (;;) {
      await nextTurn();
      const [next] = [...this.timers].filter(({ due }) => due <= end).sort((a, b) => a.due - b.due);
      if (!next) break;
      this.timers.delete(next);
      this.time = next.due;
      next.action();
    }
    this.time = end;
  }
}
