import type { SwitchSettings } from './modelTypes';

/**
 * The page owns the switch settings, and may be slow to take over what a key has asked for. Until it has, the next
 * key builds on the one before, so that five quick presses are five steps.
 */
export class SettingsAhead {
  private ahead: Partial<SwitchSettings> = {};
  private unanswered = 0;

  propose(settings: Partial<SwitchSettings>): void {
    this.ahead = { ...this.ahead, ...settings };
    this.unanswered++;
  }

  /** The page answers each proposal once. After the last answer only its word counts. */
  takeAnswer(): void {
    this.unanswered = Math.max(0, this.unanswered - 1);
    if (this.unanswered === 0) this.ahead = {};
  }

  layOver({ switchEffect, enableSwap, loadToState }: SwitchSettings): SwitchSettings {
    return { switchEffect, enableSwap, loadToState, ...this.ahead };
  }
}
