// @ts-check
/** @import { DeskAction } from '../DeskSockets' */
/** @import { ControlFace, DeskView } from '../deskView' */
import { create, find } from './elements.js';

const DEGREES_PER_STEP = 15;
const FULL_TURN = 360;

/**
 * Makes the knobs, faders and the T-bar, and gives the function that draws them.
 * @param {DeskView} first
 * @param {(action: DeskAction) => void} act
 * @returns {(view: DeskView, isUpToDate: boolean) => void}
 */
export function createControls(first, act) {
  const knobs = first.knobs.map((_, place) =>
    addKnob(`Knob ${place + 1}`, (turn, frameValue) => act({ kind: 'turnKnob', knob: place + 1, turn, frameValue })),
  );
  const faders = first.faders.map((_, place) =>
    addLever('#faders', `Fader ${place + 1}`, (percent) => act({ kind: 'pushFader', fader: place + 1, percent })),
  );
  find('#controls').hidden = knobs.length + faders.length === 0;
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
 * Adds a knob. Its buttons turn it by steps, and a drag around its middle reports fractions of a turn, once a frame.
 * @param {string} name
 * @param {(turn: number, frameValue?: number) => void} onTurn
 */
function addKnob(name, onTurn) {
  const dial = create('div', { className: 'dial', title: `${name}: drag around it` });
  const caption = create('span', { className: 'caption' });
  let degrees = 0;

  /** @param {number} change */
  function rotate(change) {
    degrees += change;
    dial.style.rotate = `${degrees}deg`;
  }

  /** @param {number} steps */
  function turn(steps) {
    rotate(steps * DEGREES_PER_STEP);
    onTurn(steps);
  }

  followDrag(dial, (change) => {
    rotate(change);
    onTurn(change / FULL_TURN, change / DEGREES_PER_STEP);
  });

  const left = create('button', { ariaLabel: `${name} left`, onclick: () => turn(-1) }, '−');
  const right = create('button', { ariaLabel: `${name} right`, onclick: () => turn(1) }, '+');
  find('#knobs').append(create('div', { className: 'control' }, dial, create('div', {}, left, right), caption));
  return { caption };
}

/**
 * @param {HTMLElement} dial
 * @param {(degrees: number) => void} onTurn
 */
function followDrag(dial, onTurn) {
  let last = 0;
  let turned = 0;

  /** @param {PointerEvent} event */
  function readAngle({ clientX, clientY }) {
    const { left, top, width, height } = dial.getBoundingClientRect();
    return (Math.atan2(clientY - top - height / 2, clientX - left - width / 2) / Math.PI) * (FULL_TURN / 2);
  }

  function report() {
    if (turned !== 0) onTurn(turned);
    turned = 0;
  }

  dial.onpointerdown = (event) => {
    dial.setPointerCapture(event.pointerId);
    last = readAngle(event);
  };
  dial.onpointermove = (event) => {
    if (!dial.hasPointerCapture(event.pointerId)) return;
    const angle = readAngle(event);
    if (turned === 0) requestAnimationFrame(report);
    // A step across the upper end counts as the shorter way round.
    turned += ((angle - last + FULL_TURN * 1.5) % FULL_TURN) - FULL_TURN / 2;
    last = angle;
  };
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
