import type { KeyInput, Page } from 'puppeteer-core';
import { describe, expect, it } from 'vitest';
import { serveKitPage } from '../support/kitPage';

const openSection = serveKitPage();

/** Finds one control of the kit page, as an operator sees it. */
function specimen(page: Page, label: string) {
  const within = (selector: string) => `[data-specimen="${label}"] ${selector}`;
  return {
    within,
    click: (selector = 'input') => page.click(within(selector)),
    text: () => page.$eval(within('input'), (field) => (field as HTMLInputElement).value),
    reports: () => page.$eval(within('output'), (output) => output.textContent),
    /** The point at this share of an element's width. */
    pointOn: (selector: string, share = 0.5) => pointOn(page, within(selector), share),
  };
}

async function pointOn(page: Page, selector: string, share: number): Promise<[x: number, y: number]> {
  const box = (await (await page.waitForSelector(selector))?.boundingBox()) ?? expect.unreachable();
  return [box.x + box.width * share, box.y + box.height / 2];
}

async function press(page: Page, ...keys: KeyInput[]) {
  for (const key of keys) await page.keyboard.press(key);
}

async function pressWith(page: Page, modifier: KeyInput, key: KeyInput) {
  await page.keyboard.down(modifier);
  await page.keyboard.press(key);
  await page.keyboard.up(modifier);
}

const focusedName = (page: Page) => page.evaluate(() => document.activeElement?.getAttribute('aria-label'));

describe('the number field', () => {
  it('is typed over, calculates, and steps by key and by wheel only while it has the focus', async () => {
    const page = await openSection('numberInputs');
    const rate = specimen(page, 'two decimals');
    await rate.click();
    await page.keyboard.type('x29.975\n');
    expect([await rate.text(), await rate.reports()]).toEqual(['29.97', '29.97']);

    const width = specimen(page, 'expression');
    await width.click();
    await page.keyboard.type('3840/2-20');
    await press(page, 'ArrowUp');
    expect([await width.text(), await width.reports()]).toEqual(['3840/2-20', '']);
    await press(page, 'Enter');
    expect(await width.reports()).toBe('1900');

    const position = specimen(page, 'position');
    await page.mouse.move(...(await position.pointOn('input')));
    await page.evaluate(() => addEventListener('wheel', () => document.body.setAttribute('data-turned', '')));
    await page.mouse.wheel({ deltaY: -100 });
    await page.waitForSelector('[data-turned]');
    expect(await position.reports()).toBe('');
    await position.click();
    await page.mouse.wheel({ deltaY: -100 });
    await expect.poll(position.reports).toBe('241');
    await pressWith(page, 'Shift', 'ArrowDown');
    await position.click('[aria-label="Increase"]');
    expect(await position.reports()).toBe('241 · 230 · 230 · 231');
  });

  it('steps once a tap, also just outside a low button, and repeats under a resting finger', async () => {
    const page = await openSection('numberInputs', { touch: true });
    const time = specimen(page, 'tenths');
    const [x, y] = await time.pointOn('[aria-label="Increase"]');
    await page.touchscreen.tap(x, y - 20);
    await expect.poll(time.reports).toBe('2.6');
    const swiping = await page.touchscreen.touchStart(x, y);
    await swiping.move(x + 90, y);
    await swiping.end();
    expect(await time.reports()).toBe('2.6');
    await page.touchscreen.touchStart(x, y);
    await expect.poll(time.reports).toMatch(/^2.6 · 2.7 · 2.8/);
    await page.touchscreen.touchEnd();
  });
});

describe('the limited text field', () => {
  it('keeps its limit through an input method, a paste and typing', async () => {
    const page = await openSection('textInputs');
    const name = specimen(page, 'ten bytes');
    await name.click();
    await press(page, 'Home', 'ArrowRight');
    const inputMethod = await page.createCDPSession();
    for (const text of ['zhu', "zhu'wu'tai'ping"]) {
      await inputMethod.send('Input.imeSetComposition', {
        text,
        selectionStart: text.length,
        selectionEnd: text.length,
      });
    }
    expect(await name.text()).toBe("Wzhu'wu'tai'pingall");
    await inputMethod.send('Input.insertText', { text: '主舞台屏' });
    await page.keyboard.type('x');
    expect(await name.text()).toBe('W主舞台all');
    await press(page, 'Backspace');
    await page.keyboard.type('123');
    expect(await name.text()).toBe('W主舞12all');

    const source = specimen(page, 'no slashes or quotes');
    await source.click();
    await press(page, 'Home');
    await page.keyboard.type('A/B "live" ');
    expect(await source.text()).toBe('AB live Opening');
    await pressWith(page, 'Control', 'a');
    await pressWith(page, 'Control', 'c');
    await name.click();
    await pressWith(page, 'Control', 'a');
    await pressWith(page, 'Control', 'v');
    await press(page, 'Enter');
    expect(await name.reports()).toBe('W主舞12all · AB live Op');

    const required = specimen(page, 'name');
    await required.click();
    await pressWith(page, 'Control', 'a');
    await press(page, 'Backspace', 'Enter');
    const error = await page.$eval(required.within('[role=alert]'), (alert) => alert.textContent);
    expect([await required.text(), error]).toEqual(['Layer 1', 'Name cannot be empty.']);
  });
});

describe('the address field', () => {
  it('behaves as one field', async () => {
    const page = await openSection('ipInputs');
    const address = specimen(page, 'address');
    await page.focus(address.within('input'));
    await pressWith(page, 'Control', 'a');
    await page.keyboard.type('172.16.300.a9');
    expect(await address.reports()).toBe('172.16.255.9');

    await press(page, 'Backspace', 'Backspace', 'Backspace');
    expect(await address.reports()).toBe('172.16.25.');
    await press(page, 'ArrowLeft', 'ArrowLeft', 'ArrowLeft', '0');
    expect(await address.reports()).toBe('172.160.25.');
    expect(await focusedName(page)).toBe('Part 3 of 4');

    await press(page, 'Tab');
    expect(await page.$(specimen(page, 'mask').within('input:first-child:focus'))).not.toBeNull();
  });
});

describe('the slider', () => {
  it('snaps under the mouse but not under the keys, stops at its limits and leaves a mixed value alone', async () => {
    const page = await openSection('sliders');
    async function drag(control: ReturnType<typeof specimen>, share: number) {
      await page.mouse.move(...(await control.pointOn('[role=slider]')));
      await page.mouse.down();
      await page.mouse.move(...(await control.pointOn('.ant-slider', share)), { steps: 3 });
      await page.mouse.up();
    }

    const contrast = specimen(page, 'snapping marks');
    await drag(contrast, 0.47);
    await expect.poll(contrast.reports).toBe('50');
    await press(page, 'ArrowRight');
    await expect.poll(contrast.reports).toBe('50 · 51');

    const brightness = specimen(page, 'blocked ends');
    await brightness.click();
    await page.keyboard.type('70');
    await drag(brightness, -0.1);
    await expect.poll(brightness.reports).toBe('70 · 20');

    const mixed = specimen(page, 'mixed slider');
    await mixed.click('[role=slider]');
    expect([await mixed.text(), await mixed.reports()]).toEqual(['Mixed', '']);
    await drag(mixed, 1.1);
    await expect.poll(mixed.reports).toBe('100');
    expect(await mixed.text()).toBe('100');
  });

  it('follows a finger that goes along it from near the handle, and not one that scrolls or taps', async () => {
    const page = await openSection('sliders', { touch: true });
    const opacity = specimen(page, 'with reset');
    async function swipe([x, y]: [number, number], byX: number, byY: number) {
      await page.touchscreen.touchStart(x, y);
      for (const share of [0.5, 1]) await page.touchscreen.touchMove(x + byX * share, y + byY * share);
      await page.touchscreen.touchEnd();
    }

    await swipe(await opacity.pointOn('.ant-slider', 0.2), 0, 80);
    const [x, y] = await opacity.pointOn('[role=slider]');
    const value = await opacity.text();
    await swipe([x, y], 20, 80);
    await swipe([x, y], -9, 4);
    expect(await opacity.text()).toBe(value);
    await swipe([x, y + 18], 100, 0);
    await expect.poll(opacity.reports).toMatch(/100$/);
  });
});

describe('the colour picker', () => {
  it('works by keyboard and by mouse, and remembers its colours', async () => {
    const page = await openSection('colorPickers');
    const picker = specimen(page, 'colour');
    await page.focus(picker.within('button'));
    await press(page, 'Enter');
    await expect.poll(() => focusedName(page)).toBe('Color');
    await press(page, 'Tab', 'Tab', 'ArrowRight', 'ArrowUp', 'Enter', 'Escape');
    await expect.poll(picker.reports).toBe('#85A5FF');
    expect(await focusedName(page)).toBe('Color: #85A5FF');

    await page.reload();
    const empty = specimen(page, 'no fill');
    await page.locator(empty.within('button')).click();
    await page.waitForSelector('.recent [aria-label="#85A5FF"]');
    await page.waitForFunction(() => document.getAnimations().length === 0);
    await page.locator('.picker-wrap-content .ant-collapse-header').click();
    await page.waitForSelector('.ant-color-picker-saturation');
    await page.waitForFunction(() => !document.querySelector('.ant-motion-collapse'));
    await page.locator('.ant-color-picker-select').click();
    await expect.poll(empty.reports).toMatch(/^#[\dA-F]{6}$/);
  });
});
