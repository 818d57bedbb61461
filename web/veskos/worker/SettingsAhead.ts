import type { SwitchSettings } from './modelTypes';

/**
 * The switch settings that keys have asked for, until the page has applied them. The page owns these settings and may
 * be slow, so the next key builds on the one before: five quick presses are five steps.
 */
export class SettingsAhead {
  private ahead: Partial<SwitchSettings> = {};
  private unanswered = 0;

  propose(settings: Partial<SwitchSettings>): void {
    this.ahead = { ...this.ahead, ...settings };
    this.unanswered++;
  }

  /** Counts an answer of the page, which gives one per proposal. After the last one only the page's settings count. */
  takeAnswer(): void {
    this.unanswered = Math.max(0, this.unanswered - 1);
    if (this.unanswered === 0) this.ahead = {};
  }

  layOver({ switchEffect, enableSwap, loadToState }: SwitchSettings): SwitchSettings {
    return { switchEffect, enableSwap, loadToState, ...this.ahead };
  }
}
