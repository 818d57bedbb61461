import { useLayoutEffect, useState } from 'react';
import { useTrailingCall } from '../useTrailingCall';
import { COLOR_HISTORY_KEY, ColorHistory, SolidColorHistory } from './colorHistory';
import {
  type ColorResult,
  type GivenColor,
  NO_FILL,
  OPAQUE_BLACK,
  type Rgba,
  type RgbaValue,
  readColor,
  toHex,
  toRgbaValue,
} from './colorValue';

export const NO_FILL_DETAIL = 'TRANSPARENT';

interface ColorCallbacks<Value> {
  onChange?: (value: Value, detail: ColorResult | typeof NO_FILL_DETAIL) => void;
  onChangeComplete?: (value: Value, detail: ColorResult) => void;
}

export type PickedColorProps = {
  /** The id of the control. It also selects the history, once, when the picker appears. */
  id?: string;
  /** Whether the colour is for a solid background. These have a history of their own. */
  isOfBackground?: boolean;
  value?: GivenColor | null;
} & (({ valueType?: 'rgb' } & ColorCallbacks<RgbaValue>) | ({ valueType: 'hex' } & ColorCallbacks<string>));

const CHANGE_WAIT_MS = 200;
const COMPLETE_WAIT_MS = 100;

/** Gives a picker its colour and its history, and reports changes: of a burst, only the last one. */
export function usePickedColor(props: PickedColorProps) {
  const { r, g, b, a } = readColor(props.value) ?? {};
  const [color, setColor] = useState(OPAQUE_BLACK);
  const [history] = useState(() =>
    props.isOfBackground
      ? new SolidColorHistory()
      : new ColorHistory(props.id ? `${COLOR_HISTORY_KEY}_${props.id}` : undefined),
  );
  const [recent, setRecent] = useState(history.colors);
  const changes = useTrailingCall(CHANGE_WAIT_MS);
  const completions = useTrailingCall(COMPLETE_WAIT_MS);

  // The colours are compared by channel, because an owner may build an equal record at every rendering.
  useLayoutEffect(() => {
    if (r !== undefined && g !== undefined && b !== undefined && a !== undefined) setColor({ r, g, b, a });
  }, [r, g, b, a]);

  function change(rgb: Rgba, detail: ColorResult | typeof NO_FILL_DETAIL = { hex: toHex(rgb), rgb }) {
    setColor(rgb);
    changes.schedule(() =>
      props.valueType === 'hex' ? props.onChange?.(toHex(rgb), detail) : props.onChange?.(toRgbaValue(rgb), detail),
    );
  }

  function complete(rgb: Rgba) {
    const detail = { hex: toHex(rgb), rgb };
    history.setColors(detail.hex);
    setRecent(history.colors);
    setColor(rgb);
    completions.schedule(() => {
      // The last change is reported before its end is.
      changes.flush();
      if (props.valueType === 'hex') props.onChangeComplete?.(detail.hex, detail);
      else props.onChangeComplete?.(toRgbaValue(rgb), detail);
    });
  }

  return {
    color,
    recent,
    recentLength: history.colorsLength,
    change,
    complete,
    clear: () => change(NO_FILL, NO_FILL_DETAIL),
  };
}
