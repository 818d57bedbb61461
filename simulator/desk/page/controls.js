// @ts-check
/** @import { DeskAction } from '../DeskSockets' */
/** @import { ControlFace, DeskView } from '../deskView' */
import { create, find } from './elements.js';

const DEGREES_PER_STEP = 15;

/**
 * Knobs, faders and the T-bar. Gives the function that draws them.
 * @param {DeskView} first
 * @param {(action: DeskAction) => void} act
 * @returns {(view: DeskView, isUpToDate: boolean) => void}
 */
export function createControls(first, act) {
  const knobs = first.knobs.map((_, place) =>
    addKnob(`Knob ${place + 1}`, (steps) => act({ kind: 'turnKnob', knob: place + 1, steps })),
  );
  const faders = first.faders.map((_, place) =>
    addLever('#faders', `Fader ${place + 1}`, (percent) => act({ kind: 'pushFader', fader: place + 1, percent })),
  );
  const tbar = addLever('#tbar', 'T-bar', (percent) => act({ kind: 'moveTbar', percent }));

  return (view, isUpToDate) => {
    for (const [place, knob] of view.knobs.entries()) showBinding(knobs[place]?.caption, knob);
    for (const [place, fader] of view.faders.entries()) showBinding(faders[place]?.caption, fader);
    // A view from before the last move would pull the lever back under the hand.
    if (!isUpToDate) return;
    for (const [place, { percent }] of view.faders.entries()) faders[place]?.moveTo(percent);
    tbar.moveTo(view.tbarPercent);
    tbar.caption.textContent = `${Math.round(view.tbarPercent)} %`;
  };
}

/**
 * @param {string} name
 * @param {(steps: number) => void} onTurn
 */
function addKnob(name, onTurn) {
  const dial = create('div', { className: 'dial' });
  const caption = create('span', { className: 'caption' });
  let degrees = 0;

  /** @param {number} steps */
  function turn(steps) {
    degrees += steps * DEGREES_PER_STEP;
    dial.style.rotate = `${degrees}deg`;
    onTurn(steps);
  }

  const left = create('button', { ariaLabel: `${name} left`, onclick: () => turn(-1) }, '−');
  const right = create('button', { ariaLabel: `${name} right`, onclick: () => turn(1) }, '+');
  find('#knobs').append(create('div', { className: 'control' }, dial, create('div', {}, left, right), caption));
  return { caption };
}

/**
 * @param {string} parent
 * @param {string} name
 * @param {(percent: number) => void} onMove
 */
function addLever(parent, name, onMove) {
  const lever = create('input', { type: 'range', ariaLabel: name, oninput: () => onMove(lever.valueAsNumber) });
  const caption = create('span', { className: 'caption' });
  find(parent).append(create('div', { className: 'control' }, lever, caption));
  return {
    caption,
    /** @param {number} percent */
    moveTo(percent) {
      lever.valueAsNumber = percent;
    },
  };
}

/**
 * @param {HTMLElement | undefined} caption
 * @param {ControlFace} control
 */
function showBinding(caption, { boundTo }) {
  if (!caption) return;
  caption.textContent = boundTo ?? 'free';
  caption.title = boundTo ?? 'The console has bound nothing to it, so its moves are not reported';
  caption.classList.toggle('bound', boundTo !== undefined);
}
