import type { Hands } from './hands';
import { DIALOG } from './screenVerbs';

export const PRESET_PANEL = '.preset-list-panel';
export const presetItem = (serial: number) => `${PRESET_PANEL} [data-serial="${serial}"]`;
export const presetTool = (label: string) => `${PRESET_PANEL} [aria-label="${label}"]`;

/** What an operator does with presets on the operating page. */
export function presetVerbs({ page, click, answer, untilGone, scrollTo }: Hands) {
  const untilPresetsIdle = () => untilGone(`${PRESET_PANEL} [aria-busy=true]`);

  /** Presses a preset, without waiting until it is loaded. */
  async function pressPreset(serial: number): Promise<void> {
    await scrollTo(PRESET_PANEL, presetItem(serial));
    await click(`${presetItem(serial)} .load`);
  }

  return {
    untilPresetsIdle,
    pressPreset,
    loadPreset: (serial: number) => pressPreset(serial).then(untilPresetsIdle),

    /** Saves the preview of the chosen screens as a preset, and gives its serial. */
    async savePreset(name: string): Promise<number> {
      await click(presetTool('Save preset'));
      await answer('#preset-name', name);
      await untilGone(DIALOG);
      const item = `${PRESET_PANEL} [data-serial][data-name="${name}"]`;
      await scrollTo(PRESET_PANEL, item);
      return page.$eval(item, (element) => Number(element.getAttribute('data-serial')));
    },
  };
}
