import { useContext } from 'react';
import { clamp } from '../../../common/clamp';
import { FaderKnobBadge } from '../../../kit/controls/faderKnobBadge';
import { KitInputNumber } from '../../../kit/controls/numberInput';
import { BindingMarksContext } from '../../../kit/form/knobBoard';
import {
  buildLayerWindowChange,
  getFixedWindowRange,
  getLayerPositionFields,
  type PositionField,
} from '../../device/geometry/positionFields';
import { logger } from '../../foundation/logging/logger';
import type { MessageId } from '../../foundation/messages/lookup';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { findReferredLayer, refTo } from '../../layers/actions/layerRefs';
import { commitLayerWindows } from '../../layers/actions/layerWindows';
import { toFormLayer } from '../../layers/attributes/formLayers';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findFixedPlace, findFixedSize } from '../../layers/lookups/fixedLayers';
import { findPlacingObstacle, type ToolObstacles } from '../../layers/placement/toolbarState';
import { type FindValue, usePositionKnobs } from './usePositionKnobs';
import { useSelectedLayers } from './useSelectedLayers';
import { useWindowSteps } from './useWindowSteps';

const FIELDS: readonly { field: PositionField; letter: string; labelId?: MessageId; tool: keyof ToolObstacles }[] = [
  { field: 'x', letter: 'X', tool: 'move' },
  { field: 'y', letter: 'Y', tool: 'move' },
  { field: 'width', letter: 'W', labelId: 'edit-layer-attr-layer-width', tool: 'resize' },
  { field: 'height', letter: 'H', labelId: 'edit-layer-attr-layer-height', tool: 'resize' },
];

const SHIFT_STEP = 10;

const READ_FIELDS = ['sn', 'layerId', 'layerIdObj', 'window', 'aspectRatio', 'source', 'crop'] as const;

/**
 * The fields for the place and size of the selected layers. The selection has to be their `key`, so that nothing typed
 * for one layer reaches the next.
 */
export function PositionFields({ screen, obstacles }: { screen: ScreenRecord; obstacles: ToolObstacles }) {
  const formatMessage = useFormatMessage();
  const steps = useWindowSteps();
  const selected = useSelectedLayers(READ_FIELDS);
  const marks = useContext(BindingMarksContext);
  const refs = selected.map(refTo);
  const shown = selected.map((layer) => toFormLayer(layer, screen));
  const ranges = getLayerPositionFields(shown, screen);
  const fields = obstacles.move ? getFixedWindowRange(shown, screen) : ranges;
  const isFixed = { place: selected.some(findFixedPlace), size: selected.some(findFixedSize) };
  usePositionKnobs({ layers: shown, fields: ranges, screen, isFixed, turn: handleLayerWindowMidiValue });

  /** Reads the layers from the store, which may be ahead of the view, and may hold another selection already. */
  const readLayers = () =>
    useEditorStore
      .getState()
      .selectedLayerData.filter(({ sn, layerId }) =>
        selected.some((shown) => shown.sn === sn && shown.layerId === layerId),
      )
      .map((layer) => toFormLayer(layer, screen));

  /** Changes the layers to a typed number. Gives the number for the field to show, since not every one can be had. */
  function commit(field: PositionField, typed: number): number {
    steps.end();
    const layers = readLayers();
    if (layers.length !== selected.length) return typed;
    const { value, mixed } = getLayerPositionFields(layers, screen)[field];
    if (typed !== value || mixed) void commitLayerWindows(buildLayerWindowChange(layers, screen, field, typed));
    return getLayerPositionFields(readLayers(), screen)[field].value;
  }

  /**
   * Moves or sizes layers by a knob, in the way of a drag. Logos among the layers keep them all at their size, and may
   * be moved. By the time that a movement arrives, a click may have selected others.
   */
  function handleLayerWindowMidiValue(field: PositionField, findValue: FindValue): boolean {
    const moved = refs.flatMap((ref) => findReferredLayer(ref) ?? []);
    const isSize = field === 'width' || field === 'height';
    if (moved.length !== refs.length || findPlacingObstacle(moved, isSize)) return false;
    const layers = moved.map((layer) => toFormLayer(layer, screen));
    logger.debug('图层位置大小-响应MIDI推送业务值', { field, values: layers.map(findValue) });
    steps.step(layers, field, (before) =>
      (isSize ? before.map((layer) => [layer]) : [before]).flatMap((together) => {
        const [first] = together;
        if (!first) return [];
        // The limits are applied here, because the desk may not know yet how far the last turn has moved them.
        const { min, max } = getLayerPositionFields(together, screen)[field];
        return buildLayerWindowChange(together, screen, field, clamp(findValue(first), min, max));
      }),
    );
    return true;
  }

  return (
    <div className="position-fields narrow-fields">
      {FIELDS.map(({ field, letter, labelId, tool }) => (
        <KitInputNumber
          key={field}
          {...fields[field]}
          id={`layer-${field}`}
          aria-label={labelId ? formatMessage({ id: labelId }) : letter}
          prefix={
            <>
              {marks[field] && <FaderKnobBadge {...marks[field]} />}
              {letter}
            </>
          }
          // With the badge of a knob in the field, there is no room for the unit.
          suffix={marks[field] || screen.physicalSize?.enable ? undefined : 'px'}
          style={{ width: '100%' }}
          shiftStep={SHIFT_STEP}
          isExpression
          useBlur
          disabled={Boolean(obstacles[tool])}
          title={obstacles[tool] && formatMessage({ id: obstacles[tool] })}
          onStep={(value) =>
            steps.step(readLayers(), field, (before) => buildLayerWindowChange(before, screen, field, value))
          }
          onBlur={(typed, setText) => {
            // Nothing was typed: a step button was let go, and its steps are done.
            if (typed === undefined || !setText) steps.end();
            else setText(commit(field, typed));
          }}
        />
      ))}
    </div>
  );
}
