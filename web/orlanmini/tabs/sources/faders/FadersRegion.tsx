import { useRef, useState } from 'react';
import { clamp } from '../../../../common/clamp';
import { isEqual } from '../../../../common/isEqual';
import { PanelRadio } from '../../../../kit/controls/smallControls';
import { useTrailingCall } from '../../../../kit/controls/useTrailingCall';
import { STEP_REST_MS } from '../../../../kit/form/useHand';
import { ControlKind } from '../../../../veskos/foundation/enums/desk';
import type { FaderColor } from '../../../attributes/fader/FaderTrackGraphic';
import { toFaderPercent } from '../../../attributes/fader/faderMotion';
import { type FaderMovement, VirtualFader } from '../../../attributes/fader/VirtualFader';
import { type PageMessageId, useFormatMessage } from '../../../messages/lookup';
import { DeskUseType } from '../../../model/enums';
import { type FunctionState, type LayerFunction, useLayerFunctions } from '../attributes/useLayerFunctions';
import type { RegionProps } from '../regionProps';
import { type DraggedFunction, useFunctionDrag, useFunctionName } from './FunctionSource';
import { bindFader, FADERS, type FaderIndex, faderPositions, isLayerFunction, useFaderBindings } from './faderBindings';
import './fadersRegion.css';

const USE_TYPES = ['mini-faders-operate', 'mini-faders-configure'] as const;

const LABELS: Readonly<Record<FaderIndex, PageMessageId>> = {
  4: 'common-check-Sider-1',
  5: 'common-check-Sider-2',
  6: 'common-check-Sider-3',
  7: 'common-check-Sider-4',
};

const COLORS: Readonly<Record<FaderIndex, FaderColor>> = { 4: 'blue', 5: 'green', 6: 'orange', 7: 'purple' };

const setDragBoxStyle = ({ borderColor }: { borderColor: string }) => useFunctionDrag.setState({ borderColor });

const select = ({ index }: { index: number }) => useFaderBindings.setState({ selected: index as FaderIndex });

/** Shows the faders, which move what the operator has bound to them. */
export function FadersRegion({ obstacle }: RegionProps) {
  const formatMessage = useFormatMessage();
  const nameFunction = useFunctionName();
  const { useType, bindings, selected } = useFaderBindings();
  const functions = useLayerFunctions();
  /** Where each fader was, and the number that came of it. With few steps, that would else pull the knob back. */
  const pushed = useRef(new Map<LayerFunction, { percent: number; value: number; reach: FunctionState['reach'] }>());
  const isOperating = useType === DeskUseType.useModel;
  const [positions] = useState(() => new Map(faderPositions));
  const rested = useTrailingCall(STEP_REST_MS);

  function readPercent(key: LayerFunction | undefined): number {
    const state = key && functions?.states[key];
    if (!state) return 0;
    const { value, reach } = state;
    const last = pushed.current.get(key);
    if (last?.value === value && isEqual(last.reach, reach)) return last.percent;
    return reach.max > reach.min ? clamp(((value - reach.min) / (reach.max - reach.min)) * 100, 0, 100) : 0;
  }

  function findObstacle(key: LayerFunction | undefined): PageMessageId | undefined {
    return functions ? key && functions.states[key].obstacle : 'mini-faders-no-layer';
  }

  function push({ unique, index, value, isPickedUp }: FaderMovement): void {
    faderPositions.set(index as FaderIndex, toFaderPercent(value));
    // A knob that has not reached the value yet does not move it, or the value would jump.
    if (!isPickedUp || !functions || !isLayerFunction(unique)) return;
    const { reach } = functions.states[unique];
    const percent = toFaderPercent(value);
    const next = Math.round(reach.min + ((reach.max - reach.min) * percent) / 100);
    pushed.current.set(unique, { percent, value: next, reach });
    functions.move(unique, next);
    functions.release(true);
    useFaderBindings.setState({ moved: unique });
    rested.schedule(() => useFaderBindings.setState({ moved: undefined }));
  }

  return (
    <section className="faders-region">
      <PanelRadio
        tabArray={USE_TYPES}
        clickedIndex={useType}
        onClick={(index) => useFaderBindings.setState({ useType: index, selected: undefined })}
      />
      <div className="faders">
        {FADERS.map((index) => {
          const key = bindings[index];
          const reason = obstacle ?? findObstacle(key);
          const name = key && nameFunction(key);
          return (
            <div
              key={index}
              className="fader-place"
              title={isOperating && reason ? formatMessage({ id: reason }) : name}
            >
              <VirtualFader<DraggedFunction>
                index={index}
                useType={useType}
                setDragBoxStyle={setDragBoxStyle}
                type={ControlKind.pushRod}
                unique={key ?? ''}
                label={[formatMessage({ id: LABELS[index] }), name].filter(Boolean).join(', ')}
                isSend={isOperating}
                isDisabled={!isOperating || reason !== undefined}
                isShowOrder
                isSelected={!isOperating && selected === index}
                hasBindEvent={key !== undefined}
                percentage={positions.get(index)}
                value={readPercent(key)}
                color={COLORS[index]}
                onSliderChange={push}
                onDrop={({ unique }) => bindFader(index, unique)}
                onSelect={isOperating ? undefined : select}
              />
              <span className="ellipsis">{name}</span>
            </div>
          );
        })}
      </div>
    </section>
  );
}
