// The icons that the icon library lacks, on its grid of 24 and with its stroke.
import { createLucideIcon } from 'lucide-react';

const draw = (name: string, ...paths: string[]) =>
  createLucideIcon(
    name,
    paths.map((d) => ['path', { d, key: d }]),
  );

export const HdmiPort = draw('hdmi', 'M3 7h18a1 1 0 0 1 1 1v5l-4 4H6l-4-4V8a1 1 0 0 1 1-1z', 'M7 11.5h10');
export const DisplayPort = draw('dp', 'M3 7h18a1 1 0 0 1 1 1v8a1 1 0 0 1-1 1H6l-4-4V8a1 1 0 0 1 1-1z', 'M7 13v-2h11v2');
export const SdiPort = draw(
  'sdi',
  'M4 12a8 8 0 1 0 16 0 8 8 0 1 0-16 0',
  'M10 12a2 2 0 1 0 4 0 2 2 0 1 0-4 0',
  'M2 12h2M20 12h2',
);
export const FibrePort = draw(
  'fibre',
  'M4 6h16a2 2 0 0 1 2 2v8a2 2 0 0 1-2 2H4a2 2 0 0 1-2-2V8a2 2 0 0 1 2-2z',
  'M12 6v12',
  'M6 12a1 1 0 1 0 2 0 1 1 0 1 0-2 0M16 12a1 1 0 1 0 2 0 1 1 0 1 0-2 0',
);

/** The layer in the icons of borders. */
const INSET = 'M7 8h10v8H7z';
const FULL = 'M3 4h18v16H3z';
export const BorderHardOut = draw('border-hard-out', INSET, FULL);
export const BorderHardIn = draw('border-hard-in', FULL, 'M6 7h12v10H6z');
export const BorderSoft = draw('border-soft', INSET, 'M3 8V4h4M17 4h4v4M21 16v4h-4M7 20H3v-4');
export const BorderHalo = draw('border-halo', 'M5 6h14v12H5z', 'M12 3v6M12 15v6M2 12h6M16 12h6');
export const BorderHaloIn = draw(
  'border-halo-in',
  FULL,
  'M12 7v2M12 15v2M6 12h3M15 12h3M6 7l2 1.5M18 7l-2 1.5M6 17l2-1.5M18 17l-2-1.5',
);
export const BorderHaloOut = draw(
  'border-halo-out',
  INSET,
  'M12 3v2M12 19v2M2 12h2M20 12h2M3 4l1.5 1.5M21 4l-1.5 1.5M3 20l1.5-1.5M21 20l-1.5-1.5',
);

const KNOB = 'M12 22a10 10 0 1 1 .01 0M12 2v2';
const FADER = 'M7 2h10a3 3 0 0 1 3 3v14a3 3 0 0 1-3 3H7a3 3 0 0 1-3-3V5a3 3 0 0 1 3-3zM1 12h3M20 12h3';
const DIGITS = {
  1: 'm10.5 9.5 2-1.5v8',
  2: 'M9.5 10a2.5 2.3 0 1 1 4.3 1.8L9.5 16h5',
  3: 'M9.7 8h4.6L12 11.2a2.4 2.4 0 1 1-2.3 3.6',
  4: 'M13.5 16V8L9 14h6',
  5: 'M14.3 8h-4l-.5 3.5c2-1 4.7-.3 4.7 2.1 0 2.7-3.6 3-5 1.4',
  6: 'M13.5 8c-2.5.5-4 2.7-4 5.5a2.5 2.5 0 1 0 .1-.7',
  7: 'M9.5 8h5L11 16',
  8: 'M12 11.6a1.9 1.9 0 1 1 .01 0M12 11.6a2.3 2.3 0 1 0 .01 0',
};

/** The marks of a value that is bound to one of the desk's knobs or faders. */
export const drawKnob = (number: keyof typeof DIGITS) => draw(`knob-${number}`, KNOB, DIGITS[number]);
export const drawFader = (number: keyof typeof DIGITS) => draw(`fader-${number}`, FADER, DIGITS[number]);
