export type KitSize = 'large' | 'middle' | 'small';

export interface ComponentSizeRow {
  className: string;
  style: Record<string, number>;
}
type ComponentSizeTable = Record<'InputIp', Record<KitSize, ComponentSizeRow>>;

/** The heights of controls. `base.css` has the same ones as `--control-height`, `-lg` and `-sm`. */
const CONTROL_HEIGHTS_PX: Record<KitSize, number> = { large: 40, middle: 32, small: 24 };
export const TOUCH_AREA_PX = 44;

export const COMPONENT_SIZE_TABLE: ComponentSizeTable = {
  InputIp: {
    large: { className: 'input-ip-lg-cbb-n', style: { height: CONTROL_HEIGHTS_PX.large } },
    middle: { className: 'input-ip', style: { height: CONTROL_HEIGHTS_PX.middle } },
    small: { className: 'input-ip-sm-cbb-n', style: { height: CONTROL_HEIGHTS_PX.small } },
  },
};

export const SIZE_SCALED_STYLE_KEYS: readonly string[] = ['height'];

/** An offset in pixels that makes every sized control higher. Styles read it as `--cbb-n`. */
export class ComponentSizeScale {
  N = 0;

  get compData(): ComponentSizeTable {
    const table = structuredClone(COMPONENT_SIZE_TABLE);
    for (const { style } of Object.values(table).flatMap((rows) => Object.values(rows))) {
      for (const [key, value] of Object.entries(style)) {
        if (SIZE_SCALED_STYLE_KEYS.includes(key)) style[key] = value + this.N;
      }
    }
    return table;
  }

  setN(offsetPx: number): void {
    this.N = offsetPx;
  }

  setCssN(): void {
    document.documentElement.style.setProperty('--cbb-n', `${this.N}px`);
  }

  getCompdata({ key, size }: { key: keyof ComponentSizeTable; size: KitSize }): ComponentSizeRow | undefined {
    return this.compData[key]?.[size];
  }
}

export const componentSizeScale = new ComponentSizeScale();

/** The height of a control. Under a finger none is lower than a touch area, whatever its size. */
export const getControlHeightPx = (size: KitSize, isTouch: boolean) =>
  Math.max(CONTROL_HEIGHTS_PX[size] + componentSizeScale.N, isTouch ? TOUCH_AREA_PX : 0);
