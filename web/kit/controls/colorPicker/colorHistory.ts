import { readColor } from './colorValue';

/** An entry of a history: a hex text, or nothing for an empty slot. */
export type ColorEntry = [hex: string] | [];

export const COLOR_HISTORY_KEY = 'color_picker_history';

/** Keeps the colours that were chosen last, newest first. They survive a reload wherever storage allows. */
abstract class StoredColors {
  abstract readonly version?: string;
  colors: ColorEntry[];

  constructor(
    readonly name: string,
    readonly colorsLength: number,
  ) {
    this.colors = this.load();
  }

  setColors(hex: string): void {
    // The colours are read again, because another picker may have stored one since.
    const stored = this.load();
    const known = stored.some(([one]) => one) ? stored : this.colors;
    const others = known.filter(([one]) => one?.toUpperCase() !== hex.toUpperCase());
    this.colors = [[hex], ...others.slice(0, this.colorsLength - 1)];
    try {
      localStorage.setItem(this.name, JSON.stringify({ name: this.name, version: this.version, data: this.colors }));
    } catch (error) {
      console.warn(`The colours of "${this.name}" could not be stored.`, error);
    }
  }

  protected load(): ColorEntry[] {
    return readEntries(this.name).slice(0, this.colorsLength);
  }
}

export class ColorHistory extends StoredColors {
  readonly version = '1.0.0';

  constructor(name = COLOR_HISTORY_KEY) {
    super(name, 10);
  }
}

/** Keeps the recent colours of solid backgrounds, always in eight slots. */
export class SolidColorHistory extends StoredColors {
  readonly version = undefined;

  constructor() {
    super('solid_bkg_history', 8);
  }

  protected override load(): ColorEntry[] {
    const stored = super.load();
    return Array.from({ length: this.colorsLength }, (_, slot) => stored[slot] ?? []);
  }
}

function readEntries(name: string): ColorEntry[] {
  try {
    const { data } = JSON.parse(localStorage.getItem(name) ?? '{}');
    return Array.isArray(data) ? data.filter(holdsColor) : [];
  } catch {
    return [];
  }
}

function holdsColor(entry: unknown): entry is [string] {
  return Array.isArray(entry) && typeof entry[0] === 'string' && readColor(entry[0]) !== undefined;
}
