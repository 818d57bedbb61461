// @ts-check
/** @import { DeskAction } from '../DeskSockets' */
/** @import { DeskView, KeyArea, KeyFace } from '../deskView' */
import { create, find } from './elements.js';

/** How long a key must be down to count as held. */
const HOLD_MS = 600;

/**
 * Makes an area of keys, and gives the function that draws it. The area is one stop of the Tab key; arrows move within
 * it.
 * @param {KeyArea} area
 * @param {(action: DeskAction) => void} act
 * @returns {(view: DeskView) => void}
 */
export function createKeyArea(area, act) {
  const grid = find(`#${area} .keys`);
  /** @type {HTMLButtonElement[]} */
  const buttons = [];

  function addButton() {
    const button = create('button', { className: 'key', tabIndex: -1 });
    let downAt = Number.POSITIVE_INFINITY;
    button.onpointerdown = () => {
      downAt = performance.now();
    };
    button.onclick = () => {
      const kind = performance.now() - downAt > HOLD_MS ? 'hold' : 'press';
      downAt = Number.POSITIVE_INFINITY;
      act({ kind, area, position: Number(button.value) });
    };
    // The space bar presses a key when it is let go.
    button.onkeydown = ({ key, repeat }) => {
      if (key === ' ' && !repeat) downAt = performance.now();
    };
    button.onfocus = () => {
      for (const other of buttons) other.tabIndex = other === button ? 0 : -1;
    };
    buttons.push(button);
    return grid.appendChild(button);
  }

  grid.onkeydown = (event) => {
    // A key that is held must not switch on and off, or take again and again.
    if (event.key === 'Enter' && event.repeat) event.preventDefault();
    const columns = getComputedStyle(grid).gridTemplateColumns.split(' ').length;
    const step = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -columns, ArrowDown: columns }[event.key];
    if (!step) return;
    event.preventDefault();
    buttons[buttons.findIndex(({ tabIndex }) => tabIndex === 0) + step]?.focus();
  };

  return ({ keys, captions }) => {
    find(`#${area} .caption`).textContent = captions[area] ?? '';
    for (const button of buttons.splice(keys[area].length)) button.remove();
    for (const [place, key] of keys[area].entries()) drawKey(buttons[place] ?? addButton(), key);
    if (buttons[0] && buttons.every(({ tabIndex }) => tabIndex < 0)) buttons[0].tabIndex = 0;
  };
}

/**
 * @param {HTMLButtonElement} button
 * @param {KeyFace} key
 */
function drawKey(button, { position, label, light, notes, isUnplaced }) {
  button.value = String(position);
  button.dataset.light = light;
  button.ariaPressed = light === 'mixed' ? 'mixed' : String(light !== 'off');
  button.ariaLabel = [label ?? `Free key ${position}`, ...notes].join(', ');
  button.title = isUnplaced ? `${label} (the snapshot gives it no key)` : (label ?? '');
  button.classList.toggle('free', label === undefined);
  button.classList.toggle('unplaced', Boolean(isUnplaced));
  button.replaceChildren(
    create('span', { className: 'position' }, isUnplaced ? '' : String(position)),
    create('span', { className: 'label' }, label ?? ''),
    create('span', { className: 'notes' }, ...notes.map((note) => create('span', { title: note }, note))),
  );
}
