// @vitest-environment happy-dom
import { expect, onTestFinished, test } from 'vitest';
import { hostTaps } from './hostTaps';

/**
 * The place names the element that gets the event, not what lies under the finger. A touch keeps
 * reporting to the element where it came down, so a finger at 140 still sends to the key.
 */
type Step = [type: 'down' | 'move' | 'up' | 'cancel', finger: number, place: 'key' | 'beside', xPx: number];

// Each number is the `detail` of a click that `hostTaps` dispatches itself. The steady finger goes
// 10 pixels, within the 15 allowed, so its click is left to the browser, which these made-up
// events never rouse. The rolling one goes 30 and counts as rolled, though it lifts 2 pixels from
// its start.
test.each<[what: string, steps: Step[], details: number[]]>([
  [
    'a steady finger, as the browser does that',
    [
      ['down', 1, 'key', 10],
      ['up', 1, 'key', 20],
    ],
    [],
  ],
  [
    'a finger that rolls on the key',
    [
      ['down', 1, 'key', 10],
      ['move', 1, 'key', 40],
      ['up', 1, 'key', 12],
    ],
    [1],
  ],
  [
    'the second half of a double tap',
    [
      ['down', 1, 'key', 10],
      ['up', 1, 'key', 10],
      ['down', 1, 'key', 10],
      ['move', 1, 'key', 40],
      ['up', 1, 'key', 40],
    ],
    [2],
  ],
  [
    'a finger that leaves the key',
    [
      ['down', 1, 'key', 10],
      ['move', 1, 'key', 140],
      ['up', 1, 'key', 140],
    ],
    [],
  ],
  [
    'a finger that scrolls',
    [
      ['down', 1, 'key', 10],
      ['cancel', 1, 'key', 40],
      ['up', 1, 'key', 40],
    ],
    [],
  ],
  [
    'a finger beside a palm',
    [
      ['down', 1, 'beside', 300],
      ['down', 2, 'key', 10],
      ['up', 2, 'key', 10],
    ],
    [1],
  ],
  [
    'a palm beside a finger',
    [
      ['down', 1, 'key', 10],
      ['down', 2, 'beside', 300],
      ['up', 2, 'beside', 300],
    ],
    [],
  ],
  [
    'a double tap beside a palm',
    [
      ['down', 1, 'beside', 300],
      ['down', 2, 'key', 10],
      ['up', 2, 'key', 10],
      ['down', 3, 'key', 10],
      ['up', 3, 'key', 10],
    ],
    [1, 2],
  ],
])('what is clicked for %s', (_, steps, details) => {
  document.body.innerHTML = '<main><button></button></main><aside></aside>';
  const [area, key, beside] = ['main', 'button', 'aside'].map((name) => document.querySelector<HTMLElement>(name));
  if (!area || !key || !beside) throw new Error('The page lacks an element.');
  // Nothing is laid out here, so the key gets its box by hand: 40 lies over it, 140 does not.
  key.getBoundingClientRect = () => new DOMRect(0, 0, 100, 64);
  onTestFinished(hostTaps(area));
  const heard: number[] = [];
  key.addEventListener('click', ({ detail }) => heard.push(detail));
  for (const [type, pointerId, place, clientX] of steps) {
    // Only finger 1 is primary, because a primary press clears the fingers known so far. Fingers 2
    // and 3 thus join a palm that still rests.
    const init = { pointerId, isPrimary: pointerId === 1, pointerType: 'touch', clientX, clientY: 10, bubbles: true };
    (place === 'key' ? key : beside).dispatchEvent(new PointerEvent(`pointer${type}`, init));
  }
  expect(heard).toEqual(details);
});
