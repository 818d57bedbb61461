import type { Hands, Spot } from './hands';

export const switchKey = (label: string) => `.switching-block [aria-label="${label}"]`;
export const SWITCH_STATUS = '.switching-block [role=status]';
export const T_BAR = switchKey('T-Bar');

/** What an operator does to switch the chosen screens on the operating page. None of it waits for the devices. */
export function switchingVerbs({ page, click, until, hold, measure, pointAt }: Hands) {
  const freeKey = (label: string) => `${switchKey(label)}[aria-disabled=false]`;

  /** Moves the T-bar to this percentage of its travel. The button stays down. */
  async function holdTBar(percent: number): Promise<void> {
    await until(`${T_BAR}[aria-disabled=false]`);
    const { height: travelPx } = await measure('.switching-block .track');
    const { now, sign } = await page.$eval(T_BAR, (handle) => ({
      now: Number(handle.getAttribute('aria-valuenow')),
      sign: handle.closest('[data-direction=up]') ? -1 : 1,
    }));
    // At an end the mouse goes a little too far, so that no rounding stops short of it.
    const aim = percent + (percent === 100 ? 3 : percent === 0 ? -3 : 0);
    const grip = await pointAt(T_BAR);
    const to: Spot = [grip[0], grip[1] + (sign * (aim - now) * travelPx) / 100];
    await hold(grip, to);
  }

  return {
    holdTBar,
    moveTBar: (percent: number) => holdTBar(percent).then(() => page.mouse.up()),
    // The next functions each wait until their key can be used.
    cut: () => click(freeKey('CUT')),
    take: () => click(freeKey('TAKE')),
    toggleFreeze: () => click(freeKey('FREEZE')),
    toggleBlack: () => click(freeKey('BLACK')),
    untilSwitchable: () => until(freeKey('TAKE')),

    async setTakeDuration(seconds: number): Promise<void> {
      await page.locator(switchKey('Transition duration')).fill(String(seconds));
      await page.keyboard.press('Enter');
    },
  };
}
