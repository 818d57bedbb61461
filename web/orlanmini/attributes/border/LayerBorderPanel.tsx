import { ConfigProvider } from 'antd';
import { memo, useEffect, useEffectEvent, useState } from 'react';
import { KitComponentConfigProvider } from '../../../kit/config/providers/KitComponentConfigProvider';
import type { BindingMarks } from '../../../kit/controls/faderKnobBadge';
import { BindingMarksContext } from '../../../kit/form/knobBoard';
import { SettingSection } from '../../../kit/form/SettingSection';
import { usePageRuntime } from '../../locale/PageRuntime';
import type { ModelId } from '../../model/enums';
import { usePanelForm } from '../panelForm';
import { type LayerBorderController, useLayerBorderController } from './LayerBorderController';
import {
  BORDER_TABLE,
  type BorderSide,
  CLEARED_BORDER,
  type InitialBorder,
  type LayerBorderValue,
  type MixedBorder,
  toBorderValue,
} from './layerBorder';
import './layerBorderPanel.css';

interface LayerBorderPanelProps {
  controller?: LayerBorderController;
  initialValues: InitialBorder;
  /** Called on each change, also of values that the owner writes, with the changed fields and the whole border. */
  onLayerBorderChange?(changed: Partial<LayerBorderValue>, all: LayerBorderValue): void;
  /** Called when a drag of a width or a choice of colour is over. */
  onLayerBorderStopChange?(border: LayerBorderValue): void;
  isBorderDisabled?: boolean;
  /** The message that says why the panel is disabled. */
  obstacle?: string;
  /** The mark of the sliders for the widths. */
  borderTag?: string | number;
  deviceType?: ModelId;
  showReset?: boolean;
  onResetItem?(side: BorderSide, apply: (fields: Partial<LayerBorderValue>) => void): void;
  /** The knobs and faders that move the widths. */
  fadersKnobsConfig?: BindingMarks;
  mixed?: MixedBorder;
}

const NO_MARKS: BindingMarks = {};
const NO_REASON = 'mini-attributes-fixed';

/** How much room the colour picker needs beside its row. */
const PICKER_WIDTH_PX = 260;

/** Finds the element for pop-ups. They move with their row, unless the panel is too narrow and would cut them off. */
function findRow(control?: HTMLElement): HTMLElement {
  const isWide = (control?.closest('.layer-border-panel')?.clientWidth ?? 0) >= PICKER_WIDTH_PX;
  return (isWide && control?.closest<HTMLElement>('.fenn-field-row')) || document.body;
}

/** The panel for the border of layers. It tells its owner of each change, and sends nothing itself. */
export const LayerBorderPanel = memo(function LayerBorderPanel(props: LayerBorderPanelProps) {
  const { initialValues, mixed, deviceType, showReset, fadersKnobsConfig = NO_MARKS } = props;
  const obstacle = props.isBorderDisabled ? (props.obstacle ?? NO_REASON) : undefined;
  const controller = useLayerBorderController(props.controller);
  const runtime = usePageRuntime();

  const { value, things, store, write, setting } = usePanelForm(
    () => toBorderValue(initialValues),
    { widths: initialValues.size, mixed, deviceType, obstacle, showReset, reset: resetWidth },
    { onChange: props.onLayerBorderChange, onStop: props.onLayerBorderStopChange },
  );
  const [section] = useState({ ...BORDER_TABLE, setting });

  /** Resets a width. The owner may apply the new one at once or later. */
  function resetWidth(side: BorderSide, border: LayerBorderValue): LayerBorderValue {
    let now = border;
    let isAsking = true;
    props.onResetItem?.(side, (fields) => {
      if (isAsking) now = { ...now, ...fields };
      else write(fields);
    });
    isAsking = false;
    return now;
  }

  const install = useEffectEvent(() =>
    controller.__setProxy({
      setBorder: write,
      getBorder: store.getState,
      resetBorder: () => write(toBorderValue(initialValues)),
      clearBorder: () => write(CLEARED_BORDER),
    }),
  );
  useEffect(() => install());

  return (
    <div
      className="layer-border-panel"
      data-runtime={runtime}
      data-off={!value.enable || obstacle !== undefined}
      data-tag={props.borderTag}
    >
      <KitComponentConfigProvider size={runtime === 'pc' ? 'small' : 'middle'}>
        <ConfigProvider getPopupContainer={findRow}>
          <BindingMarksContext value={fadersKnobsConfig}>
            <SettingSection section={section} things={things} />
          </BindingMarksContext>
        </ConfigProvider>
      </KitComponentConfigProvider>
    </div>
  );
});
